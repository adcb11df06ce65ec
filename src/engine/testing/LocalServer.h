#pragma once
// LocalServer is a small web server on this machine, for tests. A function turns each request into its answer.
//   LocalServer server([](const std::string& request) { return LocalServer::Found("hello"); });
//   Get(server.url + "/greeting");

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace engine {

class LocalServer {
 public:
  // An empty answer leaves the client waiting.
  using Answer = std::function<std::string(const std::string& request)>;

  explicit LocalServer(Answer answer) : answer_(std::move(answer)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener_, 16);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread_ = std::thread([this] { Serve(); });
  }
  ~LocalServer() {
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }

  std::string url;
  std::atomic<int> requests = 0;

  static std::string Found(const std::string& body, const std::string& headers = "") {
    return "HTTP/1.1 200 OK\r\n" + headers + Body(body);
  }
  static std::string Missing() { return "HTTP/1.1 404 Not Found\r\n" + Body("none"); }
  static std::string Moved(const std::string& to) {
    return "HTTP/1.1 302 Found\r\nLocation: " + to + "\r\n" + Body("");
  }
  // The path of a request, from its first line.
  static std::string PathOf(const std::string& request) {
    const auto begin = request.find(' ') + 1;
    return request.substr(begin, request.find(' ', begin) - begin);
  }

 private:
  static std::string Body(const std::string& body) {
    return "Content-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
  }

  static std::string Read(int peer) {
    std::string request;
    char part[4096];
    auto complete = [&] {
      const auto end = request.find("\r\n\r\n");
      const auto length = request.find("Content-Length: ");
      return end != request.npos &&
             (length == request.npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16)));
    };
    while (!complete()) {
      const auto count = read(peer, part, sizeof part);
      if (count <= 0) break;
      request.append(part, static_cast<std::size_t>(count));
    }
    return request;
  }

  void Serve() {
    std::vector<int> silent;
    for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0;) {
      const auto request = Read(peer);
      ++requests;
      const auto answer = answer_(request);
      if (answer.empty()) {
        silent.push_back(peer);
        continue;
      }
      // A client that has gone needs no answer.
      [[maybe_unused]] const auto sent = send(peer, answer.data(), answer.size(), MSG_NOSIGNAL);
      close(peer);
    }
    for (int peer : silent) close(peer);
  }

  Answer answer_;
  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

}  // namespace engine
