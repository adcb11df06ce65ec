/*
 * Shows one tutorial step over the game: a tip, a moving hand, a skip button and a mask, with the
 * step's own layers raised above the rest. OnOpenWindow takes the step, asks Tutorial() for its
 * target, goals and layers, and sets everything up; LateUpdate then keeps tip and hand in place
 * while things move. Raised layers are remembered in lifted_, and PutDown must give them back
 * their old canvas state before others are lifted or the window closes.
 */
#include "story/UIGuidePortraitController.h"

#include "config/tables/GlobalConfigManager.h"
#include "engine/animation/Ease.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/MergeMainController.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"

namespace {

constexpr double kDragSeconds = 1.5, kPointSeconds = 1, kSkipDelay = 3;
constexpr float kDragRest = 0.2f;  // the part of a drag that the hand rests at each end
constexpr float kTopMargin = 60;
// Lifted layers take the orders right above the window's, so up to four of them stay below the
// tips, the hand and the skip button.
constexpr int kAboveLifted = 5;

void ShowBoardMask(bool isShown) {
  if (auto* screen = MergeMainController::Instance()) screen->SetGuideMaskActive(isShown);
}

}  // namespace

bool UIGuidePortraitController::OnPointer(PointerEvent& event) {
  if (event.kind == PointerEvent::Click && step_ && step_->BlockAll) Tutorial().FinishCurrent(false);
  if (event.kind == PointerEvent::Down && IsDrag()) Insist();
  return true;
}

void UIGuidePortraitController::PrivateAwake() {
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(skip->GetNode());
  Bind(skip, [] { Tutorial().FinishCurrent(true); });
}

void UIGuidePortraitController::OnOpenWindow(const Args& args) {
  // Has to run before Lift, which would otherwise record raised orders as the original ones when
  // the window opens again without closing.
  PutDown();
  auto* before = std::exchange(step_, args.Get<const Global::Guide*>(0));
  if (!step_) return;
  const auto type = GuideSubSystem::TargetOf(*step_);
  const auto param = args.Get<std::string>(1);
  target_ = Tutorial().GetTarget(type, param);
  moveTo_ = Tutorial().GetMoveTarget(type);
  // Drops goals that are gone, because their number decides below between a dragging hand and a
  // tapping one.
  std::erase_if(moveTo_, [](auto& goal) { return !goal; });
  openedAt_ = Clock::Time();

  mask->SetConfig(step_, param);
  Lift(Tutorial().GetTopLayers(type, param));
  ShowTip();
  arrow->SetActive(step_->HandsGuide == 1 && target_);
  arrow->SetLocalRotation(Quat::FromEuler({0, 0, HandAngle()}));
  draggingHand->SetActive(moveTo_.size() == 1);
  tappingHand->SetActive(moveTo_.size() != 1);
  if (step_ == before && IsDrag()) Insist();  // the step is back after a drop that didn't count
  // Called at once so that tip and hand are placed before the first frame shows them.
  LateUpdate();
  Run(OfferSkip());
  ShowBoardMask(step_->ShowMergeMask);
}

void UIGuidePortraitController::OnCloseWindow(bool) {
  PutDown();
  ShowBoardMask(false);
}

void UIGuidePortraitController::UpdateCanvasSortOrder() {
  // With a window at 100, the tips, hand and skip button get 105 and the lifted layers 101, 102
  // and so on, later ones on top.
  int order = GetCanvas().order;
  for (auto* own : {npcTip.get(), smallTip.get(), arrow.get(), skip->GetNode()})
    own->GetOrAdd<Canvas>()->SetOrder(order + kAboveLifted);
  for (auto& layer : lifted_)
    if (layer.canvas) layer.canvas->SetOrder(++order);
}

void UIGuidePortraitController::LateUpdate() {
  if (!step_) return;
  PlaceTip();
  if (target_) MoveHand();
}

void UIGuidePortraitController::Lift(const std::vector<Ref<Node>>& layers) {
  for (auto& layer : layers) {
    if (!layer) continue;
    // Must be asked before GetOrAdd, as PutDown destroys only a canvas that was added here.
    const bool isAdded = !layer->Get<Canvas>();
    const auto canvas = layer->GetOrAdd<Canvas>();
    lifted_.push_back({.canvas = canvas,
                       .isAdded = isAdded,
                       .hadOwnOrder = canvas->ownOrder,
                       .tookTouches = canvas->takesTouches,
                       .order = canvas->order});
    if (step_->BlockAll) canvas->takesTouches = false;  // a tap on it ends the step, like one anywhere else
  }
  UpdateCanvasSortOrder();
}

void UIGuidePortraitController::PutDown() {
  // Emptying the list first makes a second call harmless, so opening and closing can both call it.
  for (auto& [canvas, isAdded, hadOwnOrder, tookTouches, order] : std::exchange(lifted_, {})) {
    if (!canvas) continue;
    canvas->order = order;
    canvas->ownOrder = hadOwnOrder;
    canvas->takesTouches = tookTouches;
    if (isAdded) canvas->Destroy();
  }
}

void UIGuidePortraitController::ShowTip() {
  const bool hasText = !step_->TextGuide.empty();
  npcTip->SetActive(hasText && step_->TipType == 0);
  smallTip->SetActive(hasText && step_->TipType == 1);
  if (!hasText) return;
  npcText->SetTerm(step_->TextGuide);
  smallText->SetTerm(step_->TextGuide);
  goOn->SetActive(step_->BlockAll);
  auto* role = GlobalConfigManager::Instance().RolesList.Find(step_->NpcHeadId);
  portrait->Set(role && !role->RoleAniName.empty() ? role->RoleAniName : "happy", true);
}

// The player has tried another way than the one that counts.
void UIGuidePortraitController::Insist() {
  // Starts the hand's drag again from the target.
  openedAt_ = Clock::Time();
  const auto item = target_->Get<MergeBoardItem>();
  if (!item) return;
  item->PlayAnimator("object_shake");
  npcText->SetTerm("guide_follow_hand");
  smallText->SetTerm("guide_follow_hand");
}

// A hand that drags lies beside its way: below a level one, and beside a steep one where the screen has more room.
float UIGuidePortraitController::HandAngle() const {
  if (!IsDrag() || step_->ArrowAngle != 0) return static_cast<float>(step_->ArrowAngle);
  const auto from = mask->PlaceOf(target_.get()).Center();
  const auto way = mask->PlaceOf(moveTo_[0].get()).Center() - from;
  if (std::abs(way.x) >= std::abs(way.y)) return 0;
  return from.x > 0 ? -90 : 90;
}

// Above a target in the lower half of the screen, below one in the upper half.
void UIGuidePortraitController::PlaceTip() {
  float y = 0;
  if (target_) {
    // For example, a bright area 120 high centred at y -300, with a tip 100 high and
    // ExpandMultiple 0, gives a distance of 60 + 100 = 160 and puts the tip at -140.
    const auto bright = mask->Bright();
    const float factor = step_->ExpandMultiple == 0 ? 1 : step_->ExpandMultiple;
    const float distance = factor * bright.height / 2 + npcTip->Size().y;
    y = bright.Center().y + (bright.Center().y < 0 ? distance : -distance);
  }
  for (auto* tip : {npcTip.get(), smallTip.get()}) {
    tip->SetLocalPosition({0, y});
    UIRoot::Instance().FitUIPos(tip, {.top = kTopMargin});
  }
}

void UIGuidePortraitController::MoveHand() {
  auto middle = [&](const Ref<Node>& node) { return mask->PlaceOf((node ? node : target_).get()).Center(); };
  const double time = Clock::Time() - openedAt_;
  auto place = middle(target_);
  if (moveTo_.size() == 1) {
    const auto part = static_cast<float>(std::fmod(time, kDragSeconds) / kDragSeconds);
    // The hand rests at the target until 0.3 seconds, is halfway at 0.75, and rests at the goal
    // from 1.2 to 1.5, when it starts over.
    const float way = std::clamp((part - kDragRest) / (1 - 2 * kDragRest), 0.0f, 1.0f);
    place = Lerp(place, middle(moveTo_[0]), Apply(Ease::InOutSine, way));
  } else if (!moveTo_.empty()) {
    // Several goals are pointed at in turn, one second each: with three of them, 4.2 seconds gives
    // 4 % 3, the second.
    place = middle(moveTo_[static_cast<std::size_t>(time / kPointSeconds) % moveTo_.size()]);
  }
  auto offset = [&](std::size_t axis) {
    return axis < step_->ArrowOffset.size() ? static_cast<float>(step_->ArrowOffset[axis]) : 0;
  };
  arrow->SetLocalPosition(place + Vec2{offset(0), offset(1)});
}

Task<> UIGuidePortraitController::OfferSkip() {
  // With DelaySkip, any Skip other than 0 brings the button after the delay; without it, only Skip
  // 1 shows the button, and at once.
  const bool isLate = step_->Skip != 0 && step_->DelaySkip;
  skip->GetNode()->SetActive(step_->Skip == 1 && !isLate);
  if (!isLate) co_return;
  co_await Seconds(kSkipDelay);
  skip->GetNode()->SetActive(true);
}
