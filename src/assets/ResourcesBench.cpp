/*
 * Measures loading through the resources manager, both cold from the bundles and warm from what
 * the manager keeps. The cold cases empty the manager after each round while the clock is stopped,
 * so that the clean-up doesn't count.
 */
#include <benchmark/benchmark.h>

#include "assets/ResourcesManager.h"
#include "engine/scene/Template.h"

namespace {

auto& Resources() { return ResourcesManager::Instance(); }

// A window whose pictures come from the atlas of the items, as on the board.
void ColdAtlas(benchmark::State& state) {
  RegisterEngineComponents();
  for (auto _ : state) {
    benchmark::DoNotOptimize(Resources().LoadSpriteAtlasVariant("MergeIconAtlas"));
    state.PauseTiming();
    Resources().UnloadSpriteAtlasByName("MergeIconAtlas");
    Resources().Clear();
    state.ResumeTiming();
  }
}
BENCHMARK(ColdAtlas)->Unit(benchmark::kMillisecond);

void ColdMusic(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(Resources().LoadResource<AudioClip>("Audios/BGM/bgm_home", false));
    state.PauseTiming();
    // Closes the bundles along with dropping the objects, so the next round opens the file again.
    Resources().Clear();
    state.ResumeTiming();
  }
}
BENCHMARK(ColdMusic)->Unit(benchmark::kMillisecond);

void CachedTemplate(benchmark::State& state) {
  RegisterEngineComponents();
  // Keeps the template from growing too old during a long run; after the first round only the
  // look-up in the cache is measured.
  Resources().SetAlwaysCache(true);
  for (auto _ : state) benchmark::DoNotOptimize(Resources().LoadResource<NodeTemplate>("Prefabs/Common/Popup"));
  Resources().SetAlwaysCache(false);
  Resources().Clear();  // it was read without the game's own components
}
BENCHMARK(CachedTemplate);

void KeptSprite(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Resources().GetSpriteVariant("UI", "Panel"));
}
BENCHMARK(KeptSprite);

}  // namespace
