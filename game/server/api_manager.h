// Sends the game's commands to its server. It also knows whether there is a network, and what time it is at the server.
//
//   Protocol::CClaimCoupon coupon;  // game/protocol/coupon.pb.h
//   coupon.set_coupon_id(code);
//   APIManager::Instance().Send<Protocol::SClaimCoupon>(coupon, [](const Protocol::SClaimCoupon& answer) { Give(answer); },
//                                                       [](Protocol::ErrorCode error, auto&&...) { ShowError(error); });
//
// Every command ends in exactly one of its two calls, on the main loop, never inside Send. Nothing is sent twice: whoever wants to try
// again sends again. docs/protocol.md.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/worker.h"
#include "engine/platform/device.h"
#include "game/framework/manager.h"
#include "game/protocol/messages.h"
#include "game/server/neighbours.h"

namespace VantrelSDK::Network::API::Protocol {
enum ErrorCode : int;  // game/protocol/error_code.pb.h, in source files; a server may send others than it names
}

namespace Vantrel {
struct APIEntry;  // commands.h

class APIManager : public Manager<APIManager> {
 public:
  template <class Reply>
  using OnReply = std::function<void(const Reply&)>;
  // The text is for logs. The reply is there when the server sent one in spite of the error, else nullptr.
  template <class Reply>
  using OnError = std::function<void(Protocol::ErrorCode, const std::string& text, const Reply*)>;

  // Fails without a network or login; a login under way is waited for. Large requests: std::move them into it.
  template <class Reply, class Request>
  void Send(Request request, OnReply<Reply> onReply, OnError<Reply> onError = nullptr);

  bool HasNetwork() const { return network_ != Network::None; }  // looked at every 30 seconds
  Network GetNetworkStatus() const { return network_; }

  // Milliseconds since 1970. The device's until the server has told its own; two hours after it last did, they stand still.
  std::int64_t GetServerTime() const;
  std::int64_t GetLastSyncServerTime() const { return lastSyncServerTime_; }  // 0: it hasn't told yet
  void HeartBeat();  // asks for it now, not within 30 seconds

  LoginStatus loginStatus() const { return TheServerNeighbours().loginStatus(); }
  bool HasLogin() const { return loginStatus() == LoginStatus::LOGIN; }
  void Clear() { TheServerNeighbours().forgetLogin(); }

  // On another thread, as the client does with large commands: co_await APIManager::Instance().Elsewhere([text] { Compress(*text); });
  Routine<> Elsewhere(std::function<void()> work);

  // A second road, over which the server can speak first (socket_channel.cpp). Nothing opens it, so every command goes by HTTP.
  void InitWebsocket();
  void CloseWebsocket();
  bool WebsocketConnted() const { return socket_ && socket_->IsOpen(); }
  template <class Push>
  void OnPush(std::function<void(const Push&)> handler) {
    OnPushAny(Protocol::MessageName(Push::default_instance()),
              [=](const Protocol::Message& push) { handler(static_cast<const Push&>(push)); });
  }

  void Init();  // reads the address and the secret; again when the settings have changed
  void InitImmediately() override;
  void OnFrame(float) override;
  void OnPause(bool pause) override;

 private:
  using AnyReply = std::function<void(const Protocol::Message&)>;
  using AnyError = std::function<void(Protocol::ErrorCode, const std::string& text, const Protocol::Message*)>;
  struct Letter;
  struct Outcome {
    std::string command;
    std::function<void()> tell;
  };

  void SendAny(std::shared_ptr<const Protocol::Message> request, const std::string& reply, AnyReply onReply, AnyError onError);
  Routine<> Travel(std::shared_ptr<Letter> letter);
  Routine<bool> GoByHttp(std::shared_ptr<Letter> letter, APIEntry entry);  // both: whether an answer came
  Routine<bool> GoBySocket(std::shared_ptr<Letter> letter);
  void Fail(std::shared_ptr<Letter> letter, Protocol::ErrorCode error, std::string text);
  void Queue(std::shared_ptr<Letter> letter);
  void DeliverNext(std::deque<Outcome>& outcomes);
  void KeepTime(float seconds);
  void KeepSocket(float seconds);
  void OnPushAny(const std::string& name, AnyReply handler);
  void TakePush(const std::string& name, const std::string& body);

  std::string host_, secret_;
  std::deque<Outcome> pushes_, replies_, errors_;
  Worker worker_;  // for large letters

  std::shared_ptr<SocketIO> socket_;
  std::map<std::string, AnyReply> pushCallbacks_;
  bool wantsSocket_ = false;
  float sinceConnect_ = 0;  // seconds

  Answered serverTime_;
  Network network_ = Network::None;
  float heartBeatTimer_ = 0;  // seconds
  std::int64_t lastSyncServerTime_ = 0, lastSyncLocalTime_ = 0;
  mutable bool toldOfJump_ = false;
};

extern template class Manager<APIManager>;

template <class Reply, class Request>
void APIManager::Send(Request request, OnReply<Reply> onReply, OnError<Reply> onError) {
  AnyReply anyReply;
  AnyError anyError;
  if (onReply) anyReply = [=](const Protocol::Message& reply) { onReply(static_cast<const Reply&>(reply)); };
  if (onError)
    anyError = [=](Protocol::ErrorCode error, const std::string& text, const Protocol::Message* reply) {
      onError(error, text, static_cast<const Reply*>(reply));
    };
  SendAny(std::make_shared<Request>(std::move(request)), Protocol::MessageName(Reply::default_instance()), std::move(anyReply),
          std::move(anyError));
}

}  // namespace Vantrel
