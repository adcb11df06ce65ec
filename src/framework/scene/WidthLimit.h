#pragma once

#include "engine/scene/Component.h"

// Its node stretches with the parent, but no wider than a tablet of 3:4. Beyond that, margins are left at both sides.
class WidthLimit : public Component {
 protected:
  void Update() override;
};
