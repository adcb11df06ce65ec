#pragma once
// LastTimeCountModel notes in the save when the server's clock has gone back by more than a minute, which is what a
// restored or copied save looks like.

#include "framework/SubSystem.h"

class LastTimeCountModel : public GlobalSystem<LastTimeCountModel>, public IInitable {
 public:
  void Init() override;  // from now on it looks at the clock after loading and after each login
  void Release() override {}
  void UpdateLastTime();
};
