/*
 * Keeps one list of what moves over time and calls its entries frame by frame until they rest,
 * stop running or are destroyed. Play puts an entry on the list, and enlisted_ keeps it from
 * standing there twice.
 */
#include "engine/animation/Animators.h"

#include "engine/scene/Engine.h"

namespace engine {

namespace {
struct Player {
  Ref<Component> component;
  Animated* animated;
};
std::vector<Player> players;
}  // namespace

void Animators::Play(Component* component, Animated* animated) {
  if (animated->enlisted_) return;
  animated->enlisted_ = true;
  players.push_back({component, animated});
}

void Animators::Update(double delta, double unscaledDelta) {
  const auto count = players.size();  // those that join meanwhile begin with the next frame
  for (std::size_t i = 0; i < count; ++i) {
    // A copy, as Animate may call Play, whose push_back can move the vector's storage.
    const auto player = players[i];
    if (!player.component) continue;
    bool playsOn = false;
    if (player.component->Running())
      Guarded(player.component->GetNode()->Name(), [&] { playsOn = player.animated->Animate(delta, unscaledDelta); });
    if (player.component && !playsOn) {
      // Cleared so that a later Play can enlist it again.
      player.animated->enlisted_ = false;
      players[i].component = nullptr;
    }
  }
  std::erase_if(players, [](auto& player) { return !player.component; });
}

}  // namespace engine
