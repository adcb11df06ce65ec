/*
 * Finds where the player can get an item on the main board and points at it. Candidates turns the
 * tables into groups of ids in order of preference, and Search looks for one group on the open
 * cells, in the bag, in the reward box and last among resting cells. GetMergeResource keeps the
 * first find in mark_ and the item in wanted_, then opens the bag or shows the hand, and
 * CancelMergeResource clears both. HaveMergeItem asks the same question without showing anything.
 */
#include "merge/info/MergeResourceManager.h"

#include "engine/ui/Scroll.h"
#include "merge/MergeMainController.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
using Ids = std::vector<int>;

const MergeItem* RowOf(int id) { return MergeConfigManager::Instance().GetItemConfig(id); }

// False means either an unknown id or one already in the list; the walks below stop on both.
bool AddNew(Ids& ids, int id) {
  if (!RowOf(id) || std::ranges::count(ids, id) > 0) return false;
  ids.push_back(id);
  return true;
}

// What an item comes from, then what that comes from, and so on; each once.
void AddSources(const MergeItem& row, Ids& sources) {
  for (int id : row.Re_line) AddNew(sources, id);
  Ids further;
  for (int id : row.Re_line)
    if (auto* source = RowOf(id))
      for (int next : source->Re_line)
        if (AddNew(sources, next)) further.push_back(next);
  // Only ids that were new are followed, so a circle ends: with pot from crate, crate from chest
  // and chest from pot, each is added once.
  for (int id : further) AddSources(*RowOf(id), sources);
}

// An item and its higher levels.
Ids GetMergeProducts(int id) {
  Ids chain;
  while (AddNew(chain, id)) id = RowOf(id)->Next_level;
  // The walk stops at an id without a row, the normal end, or at one already in the chain. Only in
  // the second case does the id still have a row, and that tells a circle.
  if (RowOf(id)) Log::Error("{0}.nextLevel死循环", chain.back());  // "The chain runs in a circle"
  return chain;
}

// The groups of items to look for, the likeliest first. A source that names its own group is the last.
std::vector<Ids> Candidates(const MergeItem& row, bool containsSelf) {
  std::vector<Ids> groups;
  if (!row.ReSp_line.empty()) groups.push_back(row.ReSp_line);
  Ids sources;
  AddSources(row, sources);
  // The item itself comes after all its sources, if it isn't among them already.
  if (containsSelf) AddNew(sources, row.Id);
  for (int id : sources) {
    auto& named = RowOf(id)->ReSp_line;
    // A copy, because the source is added to the group below and the table must not change.
    groups.push_back(named.empty() ? GetMergeProducts(id) : Ids(named));
    if (named.empty()) continue;
    AddNew(groups.back(), id);
    break;
  }
  return groups;
}

// The open cell with the highest of these items, or -1.
int BestCell(const Ids& ids, bool mayRest) {
  auto& boards = MergeManager::Instance();
  int best = -1, level = -1;
  for (int id : ids) {
    // Only a level above the best so far is looked for, so the loop ends at the first cell that
    // fits. Of two equal items on cells 30 and 40, 30 wins.
    for (int cell = 0; RowOf(id) && RowOf(id)->Level > level && cell < boards.GetBoardCount(kMain); ++cell) {
      if (boards.GetBoardItem(cell, kMain)->id != id || !boards.IsOpen(cell, kMain)) continue;
      if (mayRest || !MergeRules(kMain).IsInProductCD(cell)) {
        best = cell;
        level = RowOf(id)->Level;
      }
    }
  }
  return best;
}

int PlaceOf(int id, const StorageList<StorageMergeItem>& items) {
  const auto found = std::ranges::find_if(items, [id](auto& item) { return item->id == id; });
  return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

const StorageMergeBoard& MainBoard() { return *MergeManager::Instance().GetStorageBoard(kMain); }

// The box stands at the start of a strip that scrolls, and the hand goes along with it.
void PointAtRewardBox(Node& box) {
  // The strip is stopped first, or a glide still under way could carry the box off again. The hand
  // needs the position after the reset.
  const auto strip = box.GetInParents<ScrollArea>();
  strip->Stop();
  strip->SetOffset({});
  MergePromptManager::Instance().ShowPrompt(box.Position(), 1, &box);
}

}  // namespace

// What rests on the board is the last choice.
MergeResourceManager::Find MergeResourceManager::Search(const Ids& ids) {
  auto& board = MainBoard();
  auto onBoard = [&](int cell) { return Find{MergeSourcesType::Board, cell, board.items[cell]->id}; };
  if (const int cell = BestCell(ids, /*mayRest=*/false); cell >= 0) return onBoard(cell);
  // The bag comes before the reward box. In both the order of the ids decides, not their level.
  for (auto [type, items] :
       {std::pair{MergeSourcesType::Pack, &board.bags}, {MergeSourcesType::Reward, &board.rewards}})
    for (int id : ids)
      if (const int place = PlaceOf(id, *items); place >= 0) return {type, place, id};
  // The first pass found no ready cell, so whatever turns up now is resting.
  const int resting = BestCell(ids, /*mayRest=*/true);
  return resting >= 0 ? onBoard(resting) : Find();
}

bool MergeResourceManager::HaveMergeItem(int id, bool checkBox) const {
  auto* row = RowOf(id);
  // Without a known source the answer is no, even if the item names a group of its own.
  if (!row || std::ranges::none_of(row->Re_line, RowOf)) return false;
  return std::ranges::any_of(Candidates(*row, /*containsSelf=*/false), [checkBox](auto& group) {
    const auto find = Search(group);
    // A box found in one group doesn't end the question; a later group may still hold something
    // else.
    return find && !(checkBox && MergeManager::IsBox(RowOf(find.id)));
  });
}

void MergeResourceManager::GetMergeResource(int id, bool containsSelf) {
  auto& windows = UIManager::Instance();
  auto* screen = windows.GetOpenedWindowByPath<MergeMainController>(UINameConst::MergeMain);
  // When the board isn't open, the id is unknown or a guide is running, an earlier mark stays as
  // it was.
  if (!screen || !RowOf(id) || Tutorial().IsShowingGuide()) return;
  // The old hand is hidden before the new search, so it doesn't linger when nothing is found.
  if (mark_) CancelMergeResource();
  for (auto& group : Candidates(*RowOf(id), containsSelf)) {
    mark_ = Search(group);
    if (mark_) break;
  }
  if (!mark_) return;
  // Set only after a find, so wanted_ isn't filled while mark_ is empty.
  wanted_ = id;
  CloseStoreGameView();
  if (mark_.type == MergeSourcesType::Pack)
    windows.OpenWindow(UINameConst::UIPopupMergePackage);
  else if (mark_.type == MergeSourcesType::Board)
    MergePromptManager::Instance().ShowPrompt(screen->Board().IndexToPosition(mark_.index));
  else
    PointAtRewardBox(*screen->rewardBtnTrans());
}

// Called before the hand is shown, since these windows would lie over what it points at.
void MergeResourceManager::CloseStoreGameView() {
  for (auto covering : {"Shop/UIStoreGame", "Activity/PigBox/UIPopupPigBox"})
    UIManager::Instance().CloseWindow(covering, true);
}

void MergeResourceManager::CancelMergeResource() {
  mark_ = {};
  wanted_ = 0;
  MergePromptManager::Instance().HidePrompt();
}
