// The road over a socket that stays open.
#include <google/protobuf/message.h>

#include "engine/base/cipher.h"
#include "engine/base/log.h"
#include "game/sdk/base/configuration_controller.h"
#include "game/sdk/base/service_events.h"
#include "game/server/api_manager.h"

namespace Vantrel {

constexpr float kConnectAgain = 10;  // seconds

void APIManager::InitWebsocket() {
  wantsSocket_ = true;
  sinceConnect_ = 0;
  if (!HasLogin() || !ConfigurationController::Instance().SocketIOEnabled || WebsocketConnted()) return;
  HttpHeaders query = {
      {"x-token", TheServerNeighbours().token()}, {"x-type", "protobuf"}, {"x-encrypted", "true"}, {"x-accept-gzip", "1"}};
  for (auto& fact : TheServerNeighbours().deviceHeaders()) query.push_back(std::move(fact));
  EventManager& events = EventManager::Instance();
  socket_ = TheServerNeighbours().openSocket(
      host_ + "/socket.io/", query,
      {.connected = [&] { events.Trigger<SocketIOConnected>().Trigger(); },
       .disconnected = [&] { events.Trigger<SocketIODisconnected>().Trigger(); },
       .failed = [&] { events.Trigger<SocketIOError>().Trigger(); },
       .pushed = [this](const std::string& name, const std::string& body) { TakePush(name, body); }});
}

void APIManager::CloseWebsocket() { socket_ = nullptr; }

void APIManager::KeepSocket(float seconds) {
  if (!wantsSocket_ || WebsocketConnted()) return;
  sinceConnect_ += seconds;
  if (sinceConnect_ > kConnectAgain) InitWebsocket();
}

void APIManager::OnPushAny(const std::string& name, AnyReply handler) { pushCallbacks_[name] = std::move(handler); }

void APIManager::TakePush(const std::string& name, const std::string& body) {
  auto handler = pushCallbacks_.find(name);
  if (handler == pushCallbacks_.end()) return LogError("websocket push ", name, " no callbacks");
  std::shared_ptr<Protocol::Message> push = Protocol::NewMessage(name);
  if (!push || !push->ParseFromString(body.empty() ? body : Rc4(body, secret_)))
    return LogError("the push ", name, " can't be read");
  pushes_.push_back({name, [=, call = handler->second] { call(*push); }});
}

}  // namespace Vantrel
