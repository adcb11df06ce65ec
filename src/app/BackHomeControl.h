#pragma once
// BackHomeControl knows what the player comes home for: to look around, or to go on with a decoration.

#include "engine/core/Args.h"
#include "framework/Singleton.h"

enum class DecoOperationType { None, Buy, Preview, Install, MiniGame };

struct BackHomeControl : Singleton<BackHomeControl> {
  DecoOperationType opType = DecoOperationType::None;
  Args doit;                  // the node to buy, the item ids to preview or install and what follows, or the chapter
  bool isFristPopUI = false;  // the popups of the first arrival are over
};
