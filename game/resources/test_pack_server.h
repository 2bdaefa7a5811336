// For tests: a resource server over a folder, with all that goes wrong on real ones.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/net/test_server.h"

namespace Vantrel {

struct Fault {
  int status = 0;         // in place of the file
  int cutAfter = -1;      // bytes of the body, then the connection ends
  bool noRanges = false;  // the whole file, whatever is asked for
  int saysLonger = 0;     // bytes that the answer to HEAD adds to the length
  bool spoilt = false;    // one byte is another
  int waitsMs = 0;        // before the answer
  bool silent = false;    // no answer at all, until the guest gives up
};

class PackServer {
 public:
  explicit PackServer(const std::string& folder) : folder_(folder) {}
  ~PackServer() { server_.End(); }

  std::string Url() const { return server_.Url("/"); }
  // What goes wrong with a request for the path; `count` such ones came before. Called from several threads, one at a time.
  using Faults = std::function<Fault(const std::string& path, int count)>;
  void SetFaults(Faults forFile, Faults forHead = nullptr) {
    std::lock_guard guard(lock_);
    faults_ = {std::move(forFile), std::move(forHead)};
  }
  std::vector<std::string> Requests() {  // "HEAD /android/v1_0_0/ui.ab", and forgets them
    std::lock_guard guard(lock_);
    counts_.clear();
    return std::exchange(requests_, {});
  }
  bool Heard(const std::string& request) {
    std::lock_guard guard(lock_);
    return counts_.contains(request);
  }

 private:
  bool Answer(int guest, const std::string& request) {
    using engine::Cat, engine::TestServer;
    if (request.empty()) return false;
    std::string path = TestServer::PathOf(request);
    const bool head = request.starts_with("HEAD");
    Fault wrong;
    {
      std::lock_guard guard(lock_);
      requests_.push_back(request.substr(0, request.find(" HTTP")));
      int count = counts_[requests_.back()]++;
      if (const Faults& fault = faults_[head && faults_[1] ? 1 : 0]) wrong = fault(path, count);
    }
    if (char byte; wrong.silent) return recv(guest, &byte, 1, 0) > 0;
    std::this_thread::sleep_for(std::chrono::milliseconds(wrong.waitsMs));
    auto file = folder_.Read(path.substr(1));
    if (!file && !wrong.status) wrong.status = 404;
    if (wrong.status) {
      TestServer::Say(guest, Cat("HTTP/1.1 ", wrong.status, " Sorry\r\nContent-Length: 5\r\n\r\n", head ? "" : "sorry"));
      return true;
    }
    if (wrong.spoilt && !file->empty()) file->back() ^= 1;
    std::size_t range = request.find("Range: bytes="), from = 0;
    if (range != request.npos && !wrong.noRanges) from = static_cast<std::size_t>(std::atoi(request.c_str() + range + 13));
    if (from && from >= file->size()) {
      TestServer::Say(guest, "HTTP/1.1 416 Range Not Satisfiable\r\nContent-Length: 0\r\n\r\n");
      return true;
    }
    std::string body = file->substr(from);
    TestServer::Say(guest,
                    Cat("HTTP/1.1 ", range == request.npos || wrong.noRanges ? "200 OK" : "206 Partial Content",
                        "\r\nContent-Length: ", body.size() + static_cast<std::size_t>(head ? wrong.saysLonger : 0), "\r\n\r\n"));
    if (head) return true;
    TestServer::Say(guest,
                    std::string_view(body).substr(0, wrong.cutAfter < 0 ? body.npos : static_cast<std::size_t>(wrong.cutAfter)));
    return wrong.cutAfter < 0;
  }

  engine::Folder folder_;
  std::mutex lock_;  // of these three:
  std::array<Faults, 2> faults_;
  std::vector<std::string> requests_;
  std::map<std::string, int> counts_;
  engine::TestServer server_{[this](int guest, const std::string& request) { return Answer(guest, request); }};
};

}  // namespace Vantrel
