/*
 * Makes Ladder and LevelBar known to Components under their types.
 */
#include "activity/kit/Register.h"

#include "activity/kit/Ladder.h"
#include "engine/scene/Template.h"

void RegisterActivityKit() {
  Components::Register<Ladder>();
  Components::Register<LevelBar>();
}
