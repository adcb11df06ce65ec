/*
 * Gives Animators an Update that does nothing with either time.
 */
#include "engine/Animators.h"

namespace engine {

void Animators::Update(double, double) {}

}  // namespace engine
