#pragma once
// FaceBookSubSystem binds the player's account to the social network, or unbinds it, with the spinner, the questions
// and the messages of failure around it.
//   FaceBookSubSystem::Instance().onLogin += {this, &UISettings::Refresh};
//   FaceBookSubSystem::Instance().Login(FaceBookSubSystem::PositionSetting);

#include "framework/Singleton.h"

class FaceBookSubSystem : public Object, public Singleton<FaceBookSubSystem> {
 public:
  static constexpr std::string_view PositionPopUp = "pop", PositionLogin = "login", PositionSetting = "settings";

  void Login(std::string_view position);
  void Logout();                                                         // asks first, and ends at the login window
  const std::string& Position() const { return position_; }              // where the last binding began
  bool TakeBindingMark() { return std::exchange(bindingMark_, false); }  // one has begun since it was last taken

  // How it went. Without a network they hear false at once, and then the outcome of the attempt too.
  Event<bool> onLogin, onLogout;

 private:
  void Bind();
  void OnBound(bool success);
  void Unbind();
  void OnUnbound(bool success);

  std::string position_;
  bool bindingMark_ = false;
};
