#pragma once
// FunctionsSwitchManager tells whether a function of the game is on for this player. For those who began after the
// switches came, the server decides; all others keep everything. The ad configuration can switch one off for anybody.

#include "framework/Singleton.h"
#include "framework/text/Enum.h"

NAMED_ENUM(enum class, FuncType, None, SignIn, DailyTask, RvShop, RvBalloon, RvGift, Count)

class FunctionsSwitchManager : public Manager<FunctionsSwitchManager> {
 public:
  void Init();  // marks a save that hasn't been home yet, and asks the server for the switches of a marked one
  bool IsFunctionVersion() const;
  bool FunctionOn(FuncType type) const;

 private:
  void TakeSwitches(const std::string& json);

  std::uint64_t installTime_ = 0;  // who installed before this keeps everything
  std::map<FuncType, bool> switches_;
};
