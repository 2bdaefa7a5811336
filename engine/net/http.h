// HTTP that never holds up the main loop.
//
//   Ref<HttpCall> call = Http::Get().Send({.url = url, .connectSeconds = 5, .seconds = 10});
//   co_await Until([=] { return call->Done(); });
//   if (call->Succeeded()) Show(call->body);
//
// Every call ends once, on the main loop, in a later hand-over than its Send: also when the address is nonsense, when it is
// aborted, and when the game ends. Nothing is cached, no cookies are kept, certificates are checked.
//
// A development server goes by the game's clock, so that runs repeat and may hurry: where that clock isn't the machine's, requests tell
// its time as "x-clock". An answer with "x-late: 3" counts as one that took 3 seconds of it. Builds for players know neither.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class HttpCall;
using HttpHeaders = std::vector<std::pair<std::string, std::string>>;
enum class HttpState { Running, Finished, Error, Aborted, ConnectTimedOut, TimedOut };

struct HttpRequest {
  enum class Method { Get, Head, Post } method = Method::Get;
  std::string url;
  HttpHeaders headers;  // sent in this order
  std::string body;  // of a POST
  double connectSeconds = 0;  // time-outs; 0: none
  double seconds = 0;  // for all of it
  std::size_t mostBytes = 64 << 20;  // of a body that is kept in memory: no server may fill it
  // With onFragment the body comes piece by piece, as soon as so many bytes are there, and HttpCall::body stays empty.
  std::size_t fragmentSize = 0;
  std::function<void(const HttpCall&, std::string_view bytes)> onFragment = nullptr;
  std::function<void(const HttpCall&)> onDone = nullptr;
};

struct HttpAnswer {
  HttpState state = HttpState::Finished;
  int status = 0;  // known before the first fragment, as the headers are; 0: there was no answer
  HttpHeaders headers;
  std::string body;  // what has come of it, also when the rest was lost
  std::string error;  // why there is no whole answer

  const std::string* Header(std::string_view name) const;  // the first of that name, whatever its case; nullptr: none
};

class HttpCall final : public Object, public HttpAnswer {
 public:
  HttpRequest request;

  bool Done() const { return state != HttpState::Running; }
  bool Succeeded() const { return state == HttpState::Finished && (status / 100 == 2 || status == 304); }
  void Abort();  // no more fragments come; the end follows soon

 private:
  friend class Http;
  std::uint64_t number_ = 0;
  double sentAt_ = 0;
  bool aborted_ = false;
};

// An address as logs may show it: what follows a "?" may be somebody's key.
inline std::string_view WithoutQuery(std::string_view url) { return url.substr(0, url.find('?')); }

class Http {
 public:
  Http();  // there is one at a time
  ~Http();  // aborts what still runs, and tells so
  static Http& Get();

  Ref<HttpCall> Send(HttpRequest request);

  // For runs that repeat: each request leaves when the one before it is answered.
  void OneByOne();

  std::string userAgent;  // unless a request has its own
  std::function<HttpAnswer(const HttpRequest&)> fake;  // answers in place of the network, for tests

 private:
  friend class HttpCall;
  struct Thread;
  void Deliver();
  static void DeliverNext();
  void End(Ref<HttpCall> call);
  std::unique_ptr<Thread> thread_;
  std::map<std::uint64_t, Ref<HttpCall>> running_;
  std::uint64_t last_ = 0;
};

}  // namespace engine
