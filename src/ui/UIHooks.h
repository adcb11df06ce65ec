#pragma once
// UIHooks are what the common windows and cells ask of the features above them, and what they tell them.

#include "framework/Hook.h"

struct UIHooks : Singleton<UIHooks> {
  Hook<void(int item)> openItemInfo;  // opens what there is to know about an item of the board
  // A window that covers the screen opened, or closes: what lies behind it need not be drawn meanwhile.
  Hooks<void(bool covered)> onFullView;
};
