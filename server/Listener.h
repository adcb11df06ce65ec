#pragma once
// Listener takes requests from the loopback address to the Service, by HTTP and by Socket.IO on one port.

class Service;
struct lws_context;

class Listener {
 public:
  Listener(Service& service, int port);  // 0 is any that is free; throws std::runtime_error

  std::string Url() const;
  void Run();  // for ever

 private:
  std::unique_ptr<lws_context, void (*)(lws_context*)> context_;
};
