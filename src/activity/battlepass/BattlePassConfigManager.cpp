/*
 * Keeps one family of tables for each document of the season pass, made when it is first asked for
 * and shared from then on.
 */
#include "activity/battlepass/BattlePassConfigManager.h"

#include "activity/battlepass/BattlePassEdition.h"
#include "config/tables/TableLoading.h"

namespace {

// A std::map doesn't move its entries when it grows, so the references that Of gives out stay
// valid.
struct BattlePassFamilies : Singleton<BattlePassFamilies> {
  std::map<std::string_view, BattlePassConfigManager> byDocument;
};

}  // namespace

BattlePassConfigManager& BattlePassConfigManager::Of(const BattlePassEdition& edition) {
  // Builds a family only if the document is new. The key is a view, so the edition's text must
  // live as long as the map.
  return BattlePassFamilies::Instance().byDocument.try_emplace(edition.document, edition.document).first->second;
}

BattlePassConfigManager::BattlePassConfigManager(std::string_view document)
    : TableFamily(document),
      BattlePassConfigList(this, "battlepassconfig"),
      BattlePassLoopRewardConfigList(this, "battlepasslooprewardconfig"),
      BattlePassTaskList(this, "battlepasstask"),
      BattlePassRewardList(this, "battlepassreward") {}

// Gives pointers into the table in the order of its rows, and an empty list if no task has the
// difficulty. They hold only as long as the table keeps its rows.
std::vector<const BattlePass::BattlePassTask*> BattlePassConfigManager::GetTasksByDifficulty(int difficulty) const {
  std::vector<const BattlePass::BattlePassTask*> tasks;
  for (auto& task : BattlePassTaskList)
    if (task.Difficulty == difficulty) tasks.push_back(&task);
  return tasks;
}
