#pragma once
// AccountGifts finds the moment for what an account brings: the coupon of a link, and the gift for binding. It waits
// until the server has accepted this save, since a gift would go with one that the player then gives up.

#include "framework/Singleton.h"

class AccountGifts : public Manager<AccountGifts> {
 protected:
  void InitImmediately() override { Every(1, &AccountGifts::HandOut); }

 private:
  void HandOut();
};
