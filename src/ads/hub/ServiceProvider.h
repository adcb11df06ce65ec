#pragma once
// The kinds of plug-in. Each adapts one outside service, and brings its reports to the main thread, so that nothing
// above it needs a lock.

#include "ads/hub/HubRecords.h"
#include "framework/async/Async.h"

class IServiceProvider : public Object {
 public:
  PluginDefine m_PluginDefine;
  virtual void DisposePlugin(const std::string& pluginId);  // forgets what describes it
};

// For a report of an outside service: whichever thread makes it, the handler hears it in the next frame, unless its
// owner has gone.
template <class... A> std::function<void(A...)> OnMainThread(std::type_identity_t<Callback<void(A...)>> handler) {
  return [handler](A... values) {
    Async::RunOnMainThread([handler, ... kept = std::decay_t<A>(values)] { handler(kept...); });
  };
}

class IDataStatProvider : public IServiceProvider {
 public:
  virtual void Initialize() = 0;
  // `info` is a JSON object.
  virtual void TrackEvent(const std::string& eventName, std::int64_t secondsInUTC, const std::string& info) = 0;
  virtual std::string GetTrackeeID() const = 0;  // by which the service knows this device
  virtual std::string GetTrackerUrl(const std::string& name) const = 0;
};

class ILogProvider : public IServiceProvider {
 public:
  virtual void SendLog(const std::string& logFilePath) = 0;
  virtual void SendErrorReport(const PARAMErrorReport& report) = 0;
};

// A sign-in. Its outcomes come through its UserLoginDispatcher, perhaps inside the call.
class IUserLogin : public IServiceProvider {
 public:
  using Permissions = std::vector<int>;

  const std::optional<UserInfo>& GetUserInfo() const { return userInfo_; }
  int GetUserLoginStatus() const { return userInfo_ ? userInfo_->status : Constants::kLoginStatusUnknown; }
  virtual void Login(const Permissions& permissions) = 0;
  virtual void ReauthToken(const Permissions& permissions) = 0;
  virtual bool CheckLoggedIn() const = 0;
  virtual void RefreshUserInfo() = 0;
  virtual void ChangePermission(const Permissions& permissions) = 0;
  virtual void Logout() = 0;
  virtual void LogAdEvent(AD_Type, AD_Event_Type) {}
  virtual void LogPurchaseEvent(double /*price*/, const std::string& /*currency*/, const std::string& /*productID*/) {}

 protected:
  std::optional<UserInfo> userInfo_;
};

struct UserLoginDispatcher {
  using Outcome = Event<const std::string& /*pluginId*/, const std::optional<UserInfo>&, const SDKError&>;
  Outcome onLoginOver, onLogoutOver, onRefreshUserInfoOver, onChangePermissionOver, onReauthAccessTokenOver;
};

// Several providers of one kind, asked in the order of adding.
template <class Provider> class GroupServiceProvider {
 public:
  void AddService(std::shared_ptr<Provider> provider) {
    if (provider && !std::ranges::count(allService_, provider)) allService_.push_back(std::move(provider));
  }
  // Of all members, the last first.
  void DisposePlugin(const std::string& pluginId) {
    for (; !allService_.empty(); allService_.pop_back()) allService_.back()->DisposePlugin(pluginId);
  }
  std::string ToString() const {
    std::string text = "{\n";
    for (auto& member : allService_) text += member->m_PluginDefine.ToString() + "\n";
    return text + "}\n";
  }

 protected:
  std::vector<std::shared_ptr<Provider>> allService_;
};

class GroupLogProvider : public GroupServiceProvider<ILogProvider> {
 public:
  void SendLog(const std::string& logFilePath) const;
  void SendErrorReport(const PARAMErrorReport& report) const;
};

// Lets the game stand still while a screen of an outside service covers it.
class GameCover {
 public:
  void OnHideTessary(bool isGameShown);

 private:
  std::optional<float> lastTimeScale_;  // none while the game is shown
};
