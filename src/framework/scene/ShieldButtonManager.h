#pragma once
// ShieldButtonManager guards any button against a second tap: it switches the button off for a second of real time.
//   ShieldButtonManager::Instance().RegisteredButton(buy);

#include "engine/ui/Controls.h"
#include "framework/Singleton.h"

class ShieldButtonManager : public Manager<ShieldButtonManager> {
 public:
  static constexpr double shieldingTime = 1;  // seconds

  // Without recovery the button stays off until somebody switches it on.
  void RegisteredButton(Ref<Button> button, bool recover = true);
  void Destroy();  // switches all shielded buttons on again

 protected:
  void Update() override;

 private:
  struct Shield {
    Ref<Button> button;
    double clickTime;
  };
  std::vector<Shield> shields_;
};
