/*
 * Answers what the views of a chapter ask about its nodes, from the scene's list and the record.
 */
#include "minigame/chapters/PlotView.h"

#include "app/audio/AudioManager.h"
#include "framework/text/StringExtension.h"
#include "minigame/chapters/ChapterIds.h"

const ChapterNode* PlotSceneContext::FindNode(int nodeId) const {
  const auto found = std::ranges::find_if(sceneNodes, [&](auto* node) { return node && node->Id == nodeId; });
  return found == sceneNodes.end() ? nullptr : *found;
}

const ChapterNode* PlotSceneContext::NodeOf(const Node& named) const {
  constexpr std::size_t kPrefix = 4;
  // The first four letters are cut off unread, and a name with nothing behind them stands for no
  // node.
  return named.Name().size() > kPrefix ? FindNode(StringExtension::ToInt(named.Name().substr(kPrefix))) : nullptr;
}

int PlotSceneContext::PlaceOf(const ChapterNode& node) const {
  // Compares addresses and counts empty places. In a list of five the third entry gives 3, and a
  // node that isn't in it gives 6.
  return static_cast<int>(std::ranges::find(sceneNodes, &node) - sceneNodes.begin()) + 1;
}

const ChapterNode* PlotSceneContext::NodeInPlay() const {
  const auto found =
      std::ranges::find_if(sceneNodes, [&](auto* node) { return node && PlotSys::IsOffered(*node, *record); });
  return found == sceneNodes.end() ? nullptr : *found;
}

bool PlotSceneContext::IsAllFinished() const {
  // An id without a row counts as finished, or its chapter could never end.
  return std::ranges::all_of(sceneNodes, [&](auto* node) { return !node || IsFinished(*node); });
}

void PlotSceneContext::PlayChapterSound(std::string_view name) const {
  if (name.empty()) return;
  AudioManager::Instance().PlaySoundByPath(
      Format("Audios/{0}/Chapter{1}/Audio/{2}", {ChapterIds::kPlotChapterPath, chapter->ChapterId, name}));
}
