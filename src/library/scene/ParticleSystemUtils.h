#pragma once
// ParticleSystemUtils start and stop effects, each with those below it. A missing one is passed over.

#include "engine/draw/Particles.h"

namespace ParticleSystemUtils {

inline void Play(Ref<Particles> system) {
  if (system) system->Play();
}
inline void Stop(Ref<Particles> system) {
  if (system) system->Stop();
}
inline void Play(const std::vector<Ref<Particles>>& systems) {
  for (auto& system : systems) Play(system);
}
inline void Stop(const std::vector<Ref<Particles>>& systems) {
  for (auto& system : systems) Stop(system);
}

}  // namespace ParticleSystemUtils
