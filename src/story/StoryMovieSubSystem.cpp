/*
 * Plays a movie by turning its chain of rows into actions and advancing them together until the
 * last has stopped. StartMovie fills the state, Update drives it, and StopMovie empties it again,
 * records the movie and passes control to the dialogue that may follow. Whether a movie is showing
 * depends on first_ alone, so Clear is enough to break one off.
 */
#include "story/StoryMovieSubSystem.h"

#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecoManager.h"
#include "decoration/world/DecoSceneRoot.h"
#include "framework/text/StringExtension.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "story/Villager.h"

using Global::StoryMovie;

namespace {

bool IsOwned(const std::string& nodeId) { return DecoManager::Instance().IsOwnedNode(StringExtension::ToInt(nodeId)); }

// Each row once, also where the chain leads back.
std::vector<const StoryMovie*> ChainOf(const StoryMovie& first) {
  std::vector<const StoryMovie*> rows;
  // Ends at a missing row or at one that is already listed: 1, 2 and back to 1 gives 1 and 2.
  for (auto* row = &first; row && std::ranges::count(rows, row) == 0;
       row = GlobalConfigManager::Instance().GetTableMovie(row->Next_id))
    rows.push_back(row);
  return rows;
}

}  // namespace

bool StoryMovieSubSystem::StartMovie(const StoryMovie& first, StoryCallback onFinish, StoryCallback onStoryEnd) {
  // Nothing has been changed yet when this refuses, so a movie that is playing isn't disturbed.
  if (IsShowing() || (first.CheckDecoNode && !std::ranges::all_of(first.TriggerParam, IsOwned))) return false;
  first_ = &first;
  onFinish_ = std::move(onFinish);
  onStoryEnd_ = std::move(onStoryEnd);
  block_.emplace();
  ReleaseOtherNpc();
  for (auto* row : ChainOf(first))
    Guarded(Format("row {0} of a movie", {row->Id}), [&] {
      // An action may give the touches back before the movie is over.
      actions_.emplace_back(*row, Callback<void()>(this, [this] { block_.reset(); }));
      LoadOtherNpc(*row);
    });
  // Shows the first state at once instead of a frame later, and a row that pays at time 0 is
  // recorded before the caller goes on.
  Advance(0);
  return true;
}

void StoryMovieSubSystem::DEBUG_StartStory(int id) {
  if (auto* first = GlobalConfigManager::Instance().GetTableMovie(id)) StartMovie(*first);
}

void StoryMovieSubSystem::FinishedMovie(int id) {
  // Adding an id once lets Record run on each update after a payment without filling the save.
  if (!IsMovieFinished(id)) StorageManager::Instance().GetStorage<StorageHome>().storyMovieData.finishedId.Add(id);
}

void StoryMovieSubSystem::ReleaseOtherNpc() {
  for (auto& npc : std::exchange(otherNpcs_, {}))
    if (npc) npc->Destroy();
}

void StoryMovieSubSystem::Clear() {
  first_ = nullptr;
  actions_.clear();
  onFinish_ = onStoryEnd_ = {};
  block_.reset();
}

void StoryMovieSubSystem::Update() {
  if (!IsShowing()) return;
  Advance(Clock::Delta());
  // The slowest action decides. Without a single action this is true as well, so an empty movie
  // ends at the next update.
  if (std::ranges::all_of(actions_, &MovieAction::IsStop)) StopMovie();
}

void StoryMovieSubSystem::LoadOtherNpc(const StoryMovie& row) {
  for (std::size_t i = 0; i < row.OtherNpcList.size(); ++i) {
    const auto prefab = LoadAsset<NodeTemplate>(row.OtherNpcList[i]);
    if (!prefab) continue;
    auto* npc = prefab->Create(DecoSceneRoot::Instance().mRoot.get());
    otherNpcs_.emplace_back(npc);
    npc->SetActive(true);
    // Positions and rotations are flat lists with three numbers for each figure: the second
    // figure's begin at index 3.
    npc->SetLocalPosition(PointOf(row.OtherNpcPosition, 3 * i));
    npc->SetLocalRotation(Quat::FromEuler(PointOf(row.OtherNpcRotation, 3 * i)));
    if (auto figure = npc->GetBelow<Skeleton>(); figure && i < row.OtherNpcAnim.size())
      figure->Set(row.OtherNpcAnim[i], true);
  }
}

void StoryMovieSubSystem::Advance(float seconds) {
  for (auto& action : actions_) Guarded("a movie", [&] { action.Update(seconds); });
  // A movie that has paid counts as seen in the same step of the save, or a restart would let it pay again.
  if (first_ && std::ranges::any_of(actions_, &MovieAction::HasPaid)) Record(*first_);
}

void StoryMovieSubSystem::Record(const StoryMovie& first) {
  if (!first.AutoSave) return;
  FinishedMovie(first.Id);
  for (int id : first.SaveIds) FinishedMovie(id);
}

void StoryMovieSubSystem::StopMovie() {
  for (auto& action : actions_) Guarded("a movie", [&] { action.Exit(); });
  auto& first = *first_;
  // Copied before Clear empties them. Clear goes first so that a callback finds no movie showing
  // and can start another. The reference to the row outlives it, as Clear resets just the pointer.
  const auto onFinish = onFinish_, onStoryEnd = onStoryEnd_;
  Clear();
  Record(first);
  // The dialogue of the first arrival's movie is for players who come back.
  const bool isTold = first.TriggerPosition != StoryMovieTrigger::FirstEnterGame &&
                      TriggerStory(StoryTrigger::StoryMovieEnd, std::to_string(first.Id), onStoryEnd);
  // TriggerStory may already have answered false here because no dialogue follows; the caller then
  // hears true after it.
  if (!isTold) onStoryEnd(true);
  onFinish(true);
}
