// The tables are read while the player looks at the loading screen, and asked all the time afterwards.

#include <benchmark/benchmark.h>

#include "assets/ResourcesManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "config/tables/FaqConfigManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "config/tables/MergeConfigManager.h"
#include "config/tables/MiniGameConfigManager.h"
#include "decoration/DecorationConfigManager.h"
#include "orders/OrderConfigManager.h"

namespace {

template <class... Families> void Load() { (Families().InitConfig(), ...); }

// All tables of the base game, from the text assets on.
void LoadAllTables(benchmark::State& state) {
  ResourcesManager::Instance();
  for (auto _ : state) {
    Load<MergeConfigManager, OrderConfigManager, GlobalConfigManager, DecorationConfigManager,
         AdConfigExtendConfigManager, MiniGameConfigManager, FaqConfigManager>();
  }
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

void FindAnItem(benchmark::State& state) {
  ResourcesManager::Instance();
  MergeConfigManager::Instance().InitConfig();
  for (auto _ : state) benchmark::DoNotOptimize(MergeConfigManager::Instance().GetItemConfig(111104));
}
BENCHMARK(FindAnItem);

}  // namespace
