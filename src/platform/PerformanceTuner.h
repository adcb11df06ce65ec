#pragma once
// PerformanceTuner is the phone's service that measures frame times and sends them to the store.

#include <functional>
#include <string>

class PerformanceTuner {
 public:
  virtual ~PerformanceTuner() = default;
  virtual std::string Start() = 0;  // gives the name of its result, such as "Ok"
  virtual void OnUpload(std::function<void(const std::string& requestName)> handler) = 0;
};
