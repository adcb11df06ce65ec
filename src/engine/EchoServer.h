/*
 * Serves HTTP on a thread of its own, one connection after another. The constructor has the socket
 * listening before it fills url and starts Serve, so a client may connect as soon as the object
 * exists. Serve reads a whole request, counts it and picks the answer by its path, until the
 * destructor shuts the socket down.
 */
#pragma once
// EchoServer is a small web server for tests.

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <string>
#include <thread>
#include <vector>

namespace engine {

// Answers on 127.0.0.1: "/moved" leads to "/", "/missing" is not there, "/silent" never says a word, all else repeats
// what came.
class EchoServer {
 public:
  EchoServer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    // Port 0 let the system choose a free one; this reads back which, for url.
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener_, 8);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread_ = std::thread([this] { Serve(); });
  }
  ~EchoServer() {
    // Shutting down makes the waiting accept fail, which ends Serve; join would otherwise wait
    // forever.
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }
  std::string url;
  std::atomic<int> requests = 0;

 private:
  void Serve() {
    std::vector<int> silent;
    for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0;) {
      std::string asked;
      char part[4096];
      auto complete = [&] {
        const auto end = asked.find("\r\n\r\n");
        const auto length = asked.find("Content-Length: ");
        // Without a Content-Length the blank line ends the request. With the blank line at 80 and
        // a length of 5, it takes 80 + 4 + 5 = 89 bytes.
        return end != asked.npos && (length == asked.npos || asked.size() >= end + 4 + std::stoul(asked.substr(length + 16)));
      };
      while (!complete()) {
        const auto count = read(peer, part, sizeof part);
        if (count <= 0) break;
        asked.append(part, static_cast<std::size_t>(count));
      }
      ++requests;
      if (asked.find(" /silent") != asked.npos) {
        // Kept open until Serve ends, so the client waits instead of seeing a closed connection.
        silent.push_back(peer);
        continue;
      }
      // The 200 answer states no length: closing the connection marks the end of its body.
      const std::string answer =
          asked.find(" /moved") != asked.npos
              ? "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"
          : asked.find(" /missing") != asked.npos
              ? "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\nConnection: close\r\n\r\nnone"
              : "HTTP/1.1 200 OK\r\nX-Server-Time: 12\r\nConnection: close\r\n\r\n" + (asked.starts_with("HEAD") ? "" : asked);
      if (write(peer, answer.data(), answer.size()) < 0) break;
      close(peer);
    }
    for (int peer : silent) close(peer);
  }

  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

}  // namespace engine
