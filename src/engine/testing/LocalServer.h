#pragma once
// LocalServer is a small web server on this machine, for tests. A function turns each request into its answer.
//   LocalServer server([](const std::string& request) { return LocalServer::Found("hello"); });
//   Get(server.url + "/greeting");

#include <arpa/inet.h>
#include <poll.h>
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
  // An empty answer leaves the client waiting, and kHangUp ends the connection without a word.
  using Answer = std::function<std::string(const std::string& request)>;
  static constexpr std::string_view kHangUp = "hang up";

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
  // As Found, but the connection stays open for further requests.
  static std::string FoundAndKept(const std::string& body) {
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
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
    std::vector<pollfd> open{{listener_, POLLIN, 0}};
    while (poll(open.data(), open.size(), -1) > 0) {
      for (auto peer = open.size() - 1; peer > 0; --peer) {
        if (open[peer].revents == 0 || AnswerNext(open[peer])) continue;
        close(open[peer].fd);
        open.erase(open.begin() + static_cast<std::ptrdiff_t>(peer));
      }
      if (open[0].revents == 0) continue;
      const int fresh = accept(listener_, nullptr, nullptr);
      if (fresh < 0) break;
      open.push_back({fresh, POLLIN, 0});
    }
    for (std::size_t peer = 1; peer < open.size(); ++peer) close(open[peer].fd);
  }

  // False when the connection is to be closed.
  bool AnswerNext(pollfd& peer) {
    const auto request = Read(peer.fd);
    if (request.empty()) return false;
    ++requests;
    const auto answer = answer_(request);
    if (answer == kHangUp) return false;
    if (answer.empty()) {
      peer.events = 0;
      return true;
    }
    // A client that has gone needs no answer.
    [[maybe_unused]] const auto sent = send(peer.fd, answer.data(), answer.size(), MSG_NOSIGNAL);
    return answer.find("Connection: close") == answer.npos;
  }

  Answer answer_;
  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

}  // namespace engine
