#pragma once
// RemoteConfigService is the phone's service for values that can be changed from afar, without a new app. There is none
// until the plug-ins start it.

#include <functional>
#include <string>

class RemoteConfigService {
 public:
  enum FetchStatus { Success, Pending, Throttled, Failure };

  virtual ~RemoteConfigService() = default;
  inline static RemoteConfigService* current = nullptr;

  // The values in force; empty and false for an unknown key.
  virtual std::string GetString(const std::string& key) const = 0;
  virtual bool GetBool(const std::string& key) const = 0;
  // Asks for new values unless the last ones are younger than that. The answer comes on any thread.
  virtual void Fetch(int cacheSeconds, std::function<void(FetchStatus)> done) = 0;
  virtual void Activate() = 0;  // puts the fetched values in force
};
