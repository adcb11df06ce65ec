#pragma once
// PretendSignIn plays the social network. Its dialog says that it is a test and asks for a name alone; whoever gives
// the same name is the same person. It grants what it is asked for, and keeps the name in the data folder. Its tokens
// are made at each use, for the local server of this run.

#include "ads/pretend/StandIn.h"
#include "platform/SocialService.h"

class PretendSignIn : public SocialService, public StandIn {
 public:
  static constexpr std::string_view kWindow = "Pretend/UITestSignIn";

  Names withheld;                     // permissions that it doesn't grant
  std::optional<Result> graphResult;  // in place of the true one, which knows no friends
  std::optional<AuthenticationToken> limitedToken;

  PretendSignIn();
  static void RegisterWindow();
  void SignInAs(std::string name);  // as the dialog does

  void Initialize(std::function<void()> done, std::function<void(bool)> onShowGame) override;
  bool IsInitialized() const override { return isInitialized_; }
  void ActivateApp() override { Note("ActivateApp"); }
  std::string AppId() const override { return "test"; }

  bool IsLoggedIn() const override { return !name_.empty(); }
  void LogIn(LoginKind kind, const Names& permissions, const std::string& nonce, Done done) override;
  void LogOut() override;
  std::optional<AccessToken> CurrentAccessToken() const override;
  std::optional<AuthenticationToken> CurrentAuthenticationToken() const override { return limitedToken; }
  void RefreshAccessToken(std::function<void()> done) override;

  void Graph(Method method, const std::string& path, const Json::Object& form, Done done) override;
  void AppRequest(const std::string& message, Done done) override;
  void ShareLink(const Share& share) override { Note("ShareLink " + share.address + " " + share.title); }

  void LogAppEvent(const std::string& name, std::optional<double> valueToSum, const Json::Object& parameters) override;
  void LogPurchase(double amount, const std::string& currency, const Json::Object& parameters) override;

 private:
  void Answer(Done done, Result result);

  bool isInitialized_ = false;
  std::string name_;  // empty: nobody is signed in
};
