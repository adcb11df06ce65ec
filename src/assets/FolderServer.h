#pragma once
// FolderServer is a small resource server for tests: it hands out the files of a folder on this machine.

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "engine/Files.h"

class FolderServer {
 public:
  explicit FolderServer(std::string folder) : folder_(std::move(folder)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener_, 16);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    thread_ = std::thread([this] {
      for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0; close(peer)) Answer(peer);
    });
  }
  ~FolderServer() {
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }

  std::string url;
  std::atomic<int> requests = 0;

 private:
  void Answer(int peer) {
    std::string asked;
    char part[4096];
    while (asked.find("\r\n\r\n") == asked.npos) {
      const auto count = read(peer, part, sizeof part);
      if (count <= 0) return;
      asked.append(part, static_cast<std::size_t>(count));
    }
    ++requests;
    const auto begin = asked.find(' ') + 1;
    const auto content = Files::Read(folder_ + asked.substr(begin, asked.find(' ', begin) - begin));
    const auto body = content.value_or("");
    const auto answer = std::string(content ? "HTTP/1.1 200 OK" : "HTTP/1.1 404 Not Found") +
                        "\r\nContent-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
    if (write(peer, answer.data(), answer.size()) < 0) return;
  }

  std::string folder_;
  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};
