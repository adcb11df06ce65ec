#pragma once
// BubbleDebug is what the board tells the debug panel of its last decision about a bubble, and the tester's own answer.
// The board heeds it only under the DEBUG settings.

#include "framework/Singleton.h"

struct BubbleDebug : Singleton<BubbleDebug> {
  static bool IsHeeded();

  std::string bubbleCreateInfo, bubbleFaileInfo;
  std::optional<bool> forced;  // whether bubbles come, whatever their chance and limits say
};
