// For tests: a web server on this machine that says whatever the test wants, also what no server should.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/base/text.h"

namespace engine {

class TestServer {
 public:
  // Answers one request, head and body; false ends the connection. Called from the threads of the connections.
  using Answer = std::function<bool(int guest, const std::string& request)>;

  explicit TestServer(Answer answer) : answer_(std::move(answer)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener_, 16);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread_ = std::thread([this] {
      for (int guest; (guest = accept(listener_, nullptr, nullptr)) >= 0;) {
        ++connections;
        std::lock_guard guard(lock_);
        guests_.push_back(guest);
        threads_.emplace_back([this, guest] {
          while (answer_(guest, Hear(guest))) {
          }
          shutdown(guest, SHUT_RDWR);
        });
      }
    });
  }
  ~TestServer() { End(); }
  void End() {
    if (!thread_.joinable()) return;
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    for (int guest : guests_) shutdown(guest, SHUT_RDWR);
    for (std::thread& thread : threads_) thread.join();
    for (int guest : guests_) close(guest);
    close(listener_);
  }

  std::string Url(std::string_view path) const { return Cat("http://127.0.0.1:", port, path); }
  int port;
  std::atomic<int> connections = 0;

  static void Say(int guest, std::string_view text) {
    while (!text.empty()) {
      ssize_t sent = send(guest, text.data(), text.size(), MSG_NOSIGNAL);
      if (sent <= 0) return;
      text.remove_prefix(static_cast<std::size_t>(sent));
    }
  }
  static std::string PathOf(const std::string& request) {
    std::string path = request.substr(std::min(request.find(' '), request.size() - 1) + 1);
    return path.substr(0, path.find(' '));
  }

 private:
  static std::string Hear(int guest) {  // "" when the guest has left
    std::string request;
    char byte;
    while (!request.ends_with("\r\n\r\n"))
      if (recv(guest, &byte, 1, 0) == 1) request += byte;
      else return {};
    std::size_t length = request.find("Content-Length: ");
    for (int left = length == request.npos ? 0 : std::atoi(request.c_str() + length + 16);
         left > 0 && recv(guest, &byte, 1, 0) == 1; --left)
      request += byte;
    return request;
  }

  Answer answer_;
  int listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::mutex lock_;  // of these two:
  std::vector<int> guests_;
  std::vector<std::thread> threads_;
  std::thread thread_;
};

}  // namespace engine
