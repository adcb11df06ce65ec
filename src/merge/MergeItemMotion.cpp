// How items move and what they do when they are used.

#include "app/SettingManager.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/MergeBoardItem.h"
#include "merge/MergePrompts.h"
#include "merge/MergeRules.h"
#include "merge/MergeSounds.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

MergeManager& Boards() { return MergeManager::Instance(); }

constexpr float kNudge = 15;  // how far a hint moves an item

// A way of almost no length gives the zero vector instead of a division by nearly zero, so callers
// simply don't move.
Vec3 Direction(const Vec3& way) { return way.Length() > 1e-5f ? way / way.Length() : Vec3(); }

}  // namespace

void MergeBoardItem::PlayAnimator(std::string_view state) { Run(PlayToEnd(std::string(state))); }

// The state is taken by value because it is read again after the wait, when the caller's text may
// be gone.
Task<> MergeBoardItem::PlayToEnd(std::string state) {
  animator->Play(state);
  co_await Seconds(animator->Length(state));
  // A generator goes on breathing, unless something else plays by now.
  if (item_ && animator->Current() == state) RefreshOutPutStatus();
}

Task<> MergeBoardItem::Merged(Callback<void()> onEnd) {
  constexpr double kTurn = 0.17;
  animator->Play("hideAnim");
  co_await Seconds(kTurn);
  // The picture changes partway through the animation, at 0.17 seconds, when the twin is hidden
  // and the new icon is drawn.
  twin->GetNode()->SetActive(false);
  UpdateIconImage();
  Restart(glow);
  PlayMergeEffect();
  // Waits out the rest: a clip of 0.5 seconds leaves 0.33, and one shorter than the turn leaves
  // none. The item may have gone by then, which is why it is tested, but onEnd runs either way.
  co_await Seconds(std::max(0.0, animator->Length("hideAnim") - kTurn));
  if (item_) RefreshOutPutStatus();
  onEnd();
}

void MergeBoardItem::DrawInTwin(const Vec3& world) {
  auto* node = twin->GetNode();
  twin->SetSprite(icon->sprite);
  node->SetActive(true);
  // The twin starts at the given place in the world and then moves to its own local zero, which
  // draws it into this item.
  node->SetPosition(world);
  MoveTo(node, Vec3(), 0.1);
}

void MergeBoardItem::Lift(bool isHeld) {
  // A repeated call with the same state must not start the scaling afresh.
  if (isLifted_ == isHeld) return;
  isLifted_ = isHeld;
  lift_.Kill();
  lift_ = ScaleTo(GetNode(), isHeld ? 1.15f : 1, isHeld ? 0.08 : 0.15);
}

void MergeBoardItem::SlideTo(Vec3 place, double seconds) {
  Land();
  // The new home is set at the start of the slide, not on arrival, so hints and merge effects
  // begun meanwhile already use the destination.
  orgLocalPosition = place;
  motion_ = MoveTo(GetNode(), place, seconds);
}

void MergeBoardItem::DoProductTween(Vec3 from, Vec3 to, bool hasTrail, Callback<void()> onLanded) {
  Land();
  auto* node = GetNode();
  trail->SetActive(hasTrail);
  const Vec3 way = to - from;
  // The distance in cells plus 3, held between 5 and 10: four cells give 7. A longer flight stops
  // further short of its goal, 10 units at a reach of 5 and 60 at 10, and then slides in for
  // longer, 0.15 against 0.3 seconds.
  const float reach = std::clamp(way.Length() / node->Size().x + 3, 5.f, 10.f);  // a neighbour's cell is 5
  const Vec3 near = to - Direction(way) * (60 / (11 - reach));
  const Vec3 top = (from + near) / 2 + Vec3(0, 80);
  const double landing = reach / 10 * 0.3;

  node->SetLocalPosition(from);
  node->SetLocalScale(0);
  node->SetLast();
  auto parent = node->Parent();
  // The curve is given in world space, while the last slide takes `to` in the parent's space like
  // the other moves here.
  std::vector<Vec3> path{parent->ToWorld(from), parent->ToWorld(top), parent->ToWorld(near)};
  Sequence flight(this);
  flight.Insert(0, MoveAlong(node, std::move(path), 0.5))
      .Insert(0, ScaleTo(node, 1.6f, 0.25))
      .Insert(0.25, ScaleTo(node, 1, 0.25))
      .InsertCallback(0.5, {this, &MergeBoardItem::PlaySmoke})
      .Insert(0.5, MoveTo(node, to, landing));
  flight.SetEase(Ease::InQuad).OnComplete({this, [this, onLanded] {
                                             trail->SetActive(false);
                                             RefreshAllStatus();
                                             onLanded();
                                           }});
  motion_ = flight;
}

void MergeBoardItem::PlayTweenAnim(Vec3 direction) {
  // A hint already running about the same home is left alone, even if the direction differs. If
  // the item has a new home since, the hint starts again from there.
  if (bounce_.Running() && (orgLocalPosition - bounceHome_).Length() < 1e-5f) return;
  // This must come before the web's place is read. It puts node and web back at rest, and a place
  // read in mid-swing would hold the web off its cell.
  StopTweenAnim();
  bounceHome_ = orgLocalPosition;
  auto* node = GetNode();
  const Vec3 webPlace = web->Position();
  Sequence nudge(this);
  nudge.Insert(0, MoveTo(node, orgLocalPosition + Direction(direction) * kNudge, 0.3).SetEase(Ease::OutCubic))
      .Insert(0, ScaleTo(node, {1.3f, 1.3f, 1}, 0.3).SetEase(Ease::OutCubic))
      .Insert(0.3, MoveTo(node, orgLocalPosition, 0.6).SetEase(Ease::Linear))
      .Insert(0.3, ScaleTo(node, 1, 0.6).SetEase(Ease::Linear));
  // The web stays where it is.
  nudge.SetLoops(-1).OnUpdate({this, [this, webPlace] { web->SetPosition(webPlace); }});
  bounce_ = nudge;
}

void MergeBoardItem::StopTweenAnim() {
  if (!bounce_.Running()) return;
  // Killing the loop leaves the node wherever it was, so its size and place are put back by hand.
  // The web was held still against the moving node, and its offset has to be cleared too.
  bounce_.Kill();
  GetNode()->SetLocalScale(1);
  GetNode()->SetLocalPosition(orgLocalPosition);
  web->SetLocalPosition({});
}

void MergeBoardItem::DoTimeSpeedUpTween(Vec3 source) {
  // During another motion the present position is not the home, and the wave would return the item
  // to a point on its way.
  if (State() == MergeItemStatus::box || motion_.Running()) return;
  constexpr double kStep = 0.12;
  auto* node = GetNode();
  const Vec3 home = node->LocalPosition(), away = home + Direction(home - source) * kNudge;
  auto fade = ring->GetOrAdd<CanvasGroup>();
  // The last wave faded the ring to 0, so it has to be made visible again.
  fade->alpha = 1;
  ring->SetActive(true);
  ring->SetLocalScale(0.5f);
  Sequence wave(this);
  wave.Insert(0, ScaleTo(ring.get(), 1.3f, kStep))
      .Insert(kStep, ScaleTo(ring.get(), 1, kStep))
      .Insert(0, MoveTo(node, away, kStep))
      .Insert(kStep, MoveTo(node, home, kStep))
      .Insert(kStep, TweenFloat(this, 1, 0, kStep, [fade](float alpha) { fade->alpha = alpha; }));
  wave.OnComplete({this, [this] { ring->SetActive(false); }});
  motion_ = wave;
}

void MergeBoardItem::PlaySpeedUpAnimator() {
  time->SetActive(true);
  timeMask->GetNode()->SetActive(false);
  PlayHintEffect();
  Run(CommonUtils::PlayAnimation(timeAnimator, "appear", {}, {this, &MergeBoardItem::RefreshAllStatus}));
}

void MergeBoardItem::PlayBoxBreakAnimator() {
  InitStatus();
  box->GetNode()->SetActive(true);
  Run(CommonUtils::PlayAnimation(boxAnimator, "appear", {}, {this, &MergeBoardItem::UpdateData}));
}

void MergeBoardItem::PlayBubbleOpened() {
  ShowFor(bubble, bubbleAnimator->Length("disappear"));
  PlayBubbleAnimation("disappear");
}

void MergeBoardItem::PlayMergeEffect() {
  static constexpr std::array kEffects{ObjectPoolName::vfx_ComboMerge_01, ObjectPoolName::vfx_ComboMerge_02,
                                       ObjectPoolName::vfx_ComboMerge_03, ObjectPoolName::vfx_ComboMerge_04};
  auto* row = Row();
  // The table counts effects from 1: index 1 plays the first, 4 the last, and 0 or 5 plays
  // nothing.
  if (row && row->Merge_effect_index >= 1 && row->Merge_effect_index <= static_cast<int>(kEffects.size()))
    MergeEffectManager::Instance().Play(kEffects[static_cast<std::size_t>(row->Merge_effect_index) - 1],
                                        GetNode()->Parent(), orgLocalPosition);
}

// --- Use ---

void MergeBoardItem::DoUseItem() {
  auto* row = Row();
  if (!row || !Boards().IsOpen(*item_)) return;
  const bool isPointedAt =
      Tutorial().IsTargetTypeGuide(GuideTargetType::ChoseItem) && Tutorial().IsTargetParams(std::to_string(row->Id));
  if (row->Type == MergeItemType::CatSwimming && isPointedAt) return;
  static const std::map<MergeItemType, int> kSounds{{MergeItemType::diamonds, 17},    {MergeItemType::energy, 16},
                                                    {MergeItemType::decoCoin, 15},    {MergeItemType::exp, 14},
                                                    {MergeItemType::easter, 14},      {MergeItemType::dogCookies, 14},
                                                    {MergeItemType::choiceChest, 14}, {MergeItemType::CatSwimming, 14}};
  if (auto sound = kSounds.find(row->Type); sound != kSounds.end()) AudioManager::Instance().PlaySound(sound->second);
  // The place is read before the use, which may change or empty the cell.
  const auto from = GetIconPosition();
  const auto paid = MergeRules(boardId_).Use(index_);
  if (row->Type == MergeItemType::choiceChest)
    UIManager::Instance().OpenWindow(UINameConst::UIPopupOneOutOfThree, {row->Id, index_});
  // An id of 0 means that nothing was paid out, so nothing flies. The choice chest has already
  // opened its window by then.
  if (paid.id == 0) return;
  ShakeManager::Instance().ShakeLight();
  // Only the id is captured, not this object, so the callback doesn't depend on the item still
  // being there when the flight ends.
  auto landed = [id = paid.id] {
    if (id == ResourceId::Exp) CurrencyGroupManager::Instance().CheckLevelUp();
    Tutorial().CheckBoard();
  };
  FlyGameObjectManager::Instance().FlyCurrency(paid.id, paid.count, from, {.showNum = false, .trail = false}, landed);
}

void MergeBoardItem::BubbleBreak() {
  bubbleTimer_.Cancel();
  if (item_ && Boards().IsBubble(*item_))
    Run(Burst());
  else
    bubble->SetActive(false);
}

Task<> MergeBoardItem::Burst() {
  // Kept to compare after the wait, since the cell may hold another item by then.
  auto bursting = item_;
  PlayBubbleAnimation("disappear_over");
  co_await PlayToEnd("small");
  // It may have been opened meanwhile.
  if (item_ != bursting || !IsCurrent() || !Boards().IsBubble(*bursting)) co_return;
  // The event must go out before the write below, while id and row still describe the item that is
  // lost.
  GameBIManager::Instance().SendMergeEvent({.itemAId = id(), .itemALevel = Row()->Level, .isChange = true});
  // The product comes from the same method that UIPopupThumbtackController previews, so a change
  // there alters both.
  Boards().SetBoardItem(index_, Boards().BubbleBreakProduct(), MergeItemStatus::open, RefreshItemSource::notDeal,
                        boardId_);
  PlayAnimator("object_appear");
  PlaySmoke();
  AudioManager::Instance().PlaySound(MergeSounds::kBubblePop);
}
