#pragma once
// StandIn is the base of what plays an outside service at a desktop. It writes what it is asked to the log and keeps
// it, and a test can make it report as badly as a real service might.
//   StandIns::Instance().ads->reports = {.delay = 3, .times = 2, .fromWorker = true};

#include <deque>

#include "engine/core/Task.h"

class StandIn : public Object {
 public:
  struct Reports {
    float delay = 0;  // real seconds
    int times = 1;    // 0 is never
    bool fromWorker = false;
  };
  Reports reports;
  bool isBroken = false;  // whatever it is asked throws

  std::deque<std::string> calls;  // the last few hundred, without tokens and keys: "Load test-rewarded"
  std::vector<std::string> Calls(std::string_view beginning) const;

 protected:
  explicit StandIn(std::string name) : name_(std::move(name)) {}
  void Note(std::string call);
  void Report(std::function<void()> report);

 private:
  Task<> Deliver(std::function<void()> report, Reports manner);

  const std::string name_;
};
