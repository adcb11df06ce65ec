/*
 * Draws the mice, the points of the stage and the flight of a butterfly over the event's board. A
 * butterfly used on the board reaches Shoot, where the model settles the shot at once; the window
 * then tells it in tasks, from the flight and the tickle to the point and the stage's item, with
 * the end of the round behind them. While something is being told, Refresh leaves mice and points
 * as they are, because the save is already ahead of the picture. The tutorial's targets are
 * registered here too, each before its step is triggered.
 */
#include "activity/shootmouse/UIShootMouseMainController.h"

#include "activity/kit/UIActivityMessageController.h"
#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMostMice = 8, kColours = 3, kMostPoints = 100;
constexpr int kLandingSound = 158, kFlutterSound = 360, kGiggleSound = 361, kPointSound = 362;
constexpr double kFlightSeconds = 1, kTickleSeconds = 0.7, kPointSeconds = 0.8, kStageItemSeconds = 1.2;

// Colours repeat after the third, so 4 gives sprite 1 again, as (4 - 1) % 3 + 1 = 1. Anything
// below 1 counts as colour 1.
std::string SpriteOf(std::string_view name, int colour) {
  return Format("ShootMouseAtlas/{0}_{1}", {name, (std::max(1, colour) - 1) % kColours + 1});
}

// Passes the coming and the use of a butterfly on to the window and ignores other items. It finds
// the window among its parents without a check, so it can live only inside that window.
class ShootMouseMergeBoard : public EventBoard {
  int InitBoardId() override { return MergeBoardEnum::ShootMouse; }

  void OnNewItem(int index, int, int id, int, RefreshItemSource) override {
    if (id == ShootMouseModel::kButterfly) Window().PointAtButterfly(index);
  }
  void OnUseItem(int index, int id) override {
    if (id == ShootMouseModel::kButterfly) Window().Shoot(index);
  }
  UIShootMouseMainController& Window() const { return *GetNode()->GetInParents<UIShootMouseMainController>(); }
};

}  // namespace

void MouseItem::Show(const ResData& reward, int colour, bool isClaimed) {
  prize->GetOrAdd<CommonRewardItem>()->Init(reward);
  holding->SetSprite(SpriteOf("cousin", colour));
  laughing->SetSprite(SpriteOf("laughs", colour));
  const std::string_view state = isClaimed ? "gone" : "in";
  // Each refresh comes through here, and a state that is already playing isn't started over.
  if (motion->Current() != state) motion->Play(state);
}

UIShootMouseMainController::UIShootMouseMainController()
    : EventBoardWindow(ShootMouseModel::Instance(), {.board = TypeOf<ShootMouseMergeBoard>(),
                                                     .nearCell = 1,
                                                     .helpWindow = UINameConst::UIShootMouseHelp,
                                                     .newItemGuide = GuideTargetType::ButterFlyWorkShopNewItem}) {}

void UIShootMouseMainController::PrivateAwake() {
  // Joining gives the run its empty board, so it comes before the base sets the window up around
  // that board.
  model_.Join();
  EventBoardWindow::PrivateAwake();
  Bind(buy, [this] {
    model_.Open(UINameConst::UIPopupShootMouse);
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventButterflyPackage, "1");
  });
  Tutorial().RegisterTarget(GuideTargetType::ButterFlyWorkShopEnterGame, play->GetNode(),
                            {.topLayers = {play->GetNode()}});
}

void UIShootMouseMainController::OnOpenWindow(const Args&) {
  Refresh();
  if (!model_.Waiting().empty()) Tutorial().Trigger(GuideTriggerPosition::ButterFlyWorkShopNewItem);
  if (const auto cells = Board().GetGridsById(ShootMouseModel::kButterfly); !cells.empty()) PointAtButterfly(cells[0]);
  // A game that was closed during the last shot left every mouse claimed and the round still open,
  // so the opening has to finish it.
  if (model_.IsFinish()) Tell(FinishRound());
}

void UIShootMouseMainController::Refresh() {
  EventBoardWindow::Refresh();
  buy->GetNode()->SetActive(StoreHooks::Instance().TakesMoney());
  buyTime->SetText(model_.GetActivityLeftTimeString());
  // During a shot the save already has the prize as claimed and the point as won, and drawing it
  // now would give the end away before the butterfly arrives.
  if (IsTelling() || !model_.IsRunning()) return;
  ShowMice();
  ShowStage(model_.StageProgress());
  stage->SetActive(model_.StageItem() != 0);
  if (stage->Active()) stageItem->GetOrAdd<CommonRewardItem>()->Init({model_.StageItem(), 1});
  // The step points at the play button, so it waits until that can be seen.
  if (play->GetNode()->ActiveInScene()) Tutorial().Trigger(GuideTriggerPosition::ButterFlyWorkShopEnterGame);
}

void UIShootMouseMainController::OnPlay() {
  Tutorial().FinishCurrent(GuideTargetType::ButterFlyWorkShopEnterGame);
  EventBoardWindow::OnPlay();
}

// The first tap on a cell only selects it, and the hand promises more.
void UIShootMouseMainController::PointAtButterfly(int cell) {
  const auto item = Board().GetGridByIndex(cell)->board;
  // The cell may have nothing to point at.
  if (!item) return;
  // Registered anew each time, since every butterfly has a node of its own and the step needs its
  // target before it is triggered.
  Tutorial().RegisterTarget(GuideTargetType::ButterFlyUse, item->GetNode());
  const bool isGuided = Tutorial().Trigger(GuideTriggerPosition::ButterFlyUse);
  if (isGuided) Board().SelectFocus(cell, /*isMergeAnim=*/false, /*isPlayAnim=*/false);
}

void UIShootMouseMainController::ShowMice() {
  auto prizes = model_.Prizes();
  // The cupboard has room for eight; ShowShot sends a butterfly for a later slot to the last mouse
  // shown.
  prizes.resize(std::min<std::size_t>(prizes.size(), kMostMice));
  int slot = 0;
  mice.Show(prizes, [&](MouseItem& mouse, const ResData& prize) {
    // Slots count from 1, so the number goes up before it is used.
    ++slot;
    mouse.Show(prize, model_.GetButterFlyType(slot), model_.IsClaimed(slot));
  });
  round->SetTerm("ui_mouse_round", {model_.Round()});
}

void UIShootMouseMainController::ShowStage(const Progress& progress) {
  // One node for each point needed, at most 100. With 2 of 5 points won, the first two of the five
  // nodes light up.
  points.Resize(static_cast<std::size_t>(std::clamp(progress.need, 0, kMostPoints)));
  int number = 0;
  for (auto& point : points) point->Find("Won")->SetActive(++number <= progress.have);
}

// --- A shot ---

void UIShootMouseMainController::Shoot(int cell) {
  Tutorial().FinishCurrent(GuideTargetType::ButterFlyUse);
  // Prize, point and claimed slot are settled here; everything below only shows them, so closing
  // the window midway costs the player nothing.
  const auto shot = model_.Shoot();
  if (!shot) return;
  // The item is already in the model's queue. The count holds it back from the button of waiting
  // items until FlyOtherReward has landed it.
  if (shot->stageItem != 0) ++itemsOnTheirWay;
  Tell(ShowShot(*shot, Board().IndexToPosition(cell)), shot->prize);
  // The save already knows whether that was the last prize, so the end of the round can be lined
  // up behind the shot.
  if (model_.IsFinish()) Tell(FinishRound());
}

// The butterfly flies to the mouse's nose, tickles it, and settles among the points of the stage.
Task<> UIShootMouseMainController::ShowShot(ShootMouseModel::Shot shot, Vec3 from) {
  auto& audio = AudioManager::Instance();
  // Slot 3 is the mouse at index 2. A slot beyond the mice shown is taken to the last of them.
  auto& mouse = mice[std::min(static_cast<std::size_t>(shot.slot), mice.size()) - 1];
  wings->SetSprite(SpriteOf("fly", model_.GetButterFlyType(shot.slot)));
  butterfly->SetPosition(from);
  butterfly->SetLocalScale(1);
  butterfly->SetActive(true);
  audio.PlaySound(kFlutterSound);
  co_await FlyButterfly(mouse.Nose(), kFlightSeconds, 0.8f);

  audio.PlaySound(kLandingSound);
  ShakeManager::Instance().ShakeLight();
  FlyGameObjectManager::Instance().PlayEffect(ObjectPoolName::CommonHintStars, mouse.Nose(), 0.5);
  flutter->Play("tickle");
  // A mouse that had dropped its prize before is tickled but doesn't laugh or leave again.
  if (!shot.prize.empty()) {
    mouse.Laugh();
    audio.PlaySound(kGiggleSound);
  }
  co_await Seconds(kTickleSeconds);

  flutter->Play("score");
  // The butterfly lands on the point it has just won: with 2 points that is index 1. Without a
  // point to land on it heads for the stage itself.
  const auto won = std::min(static_cast<std::size_t>(shot.stage.have), points.size());
  co_await FlyButterfly(won > 0 ? points[won - 1].Position() : stage->Position(), kPointSeconds, 0.45f);
  butterfly->SetActive(false);
  audio.PlaySound(kPointSound);
  // Draws the progress the shot brought along and not the model's, which may have moved on to the
  // next stage.
  ShowStage(shot.stage);
  co_await Seconds(0.3);
  if (shot.stageItem != 0) co_await FlyOtherReward(shot.stageItem);
}

// No butterfly flies straight: it swings out to both sides.
Task<> UIShootMouseMainController::FlyButterfly(Vec3 to, double seconds, float toScale) {
  const auto from = butterfly->Position();
  const auto way = to - from;
  // The way turned by a right angle and cut to a fifth. The sign makes the first swing go towards
  // lower y in both directions: for a way of (10, 0) the path runs over (3, -2) and (7, 2), for
  // (-10, 0) over (-3, -2) and (-7, 2).
  const auto aside = Vec3(way.y, -way.x) * (way.x > 0 ? 0.2f : -0.2f);
  // Not awaited, so the butterfly shrinks or grows during the flight, in the same time.
  ScaleTo(butterfly.get(), toScale, seconds);
  auto flight = MoveAlong(butterfly.get(), {from, from + way * 0.3f + aside, from + way * 0.7f - aside, to}, seconds);
  flight.SetEase(Ease::InOutSine);
  co_await flight.Wait();
}

Task<> UIShootMouseMainController::FlyOtherReward(int item) {
  // Off and on again, so that the sparks start afresh for each item.
  stageSparks->SetActive(false);
  stageSparks->SetActive(true);
  // Completed by the flight's callback; until then this task, and with it the shot, isn't over.
  const Signal landed;
  const Flight flight{.seconds = kStageItemSeconds, .fromScale = 2, .toScale = 1, .trail = true};
  FlyGameObjectManager::Instance().FlyObject(item, stageItem->Position(), newItem->GetNode()->Position(), flight,
                                             [landed] { landed.Complete(); });
  co_await landed;
  // Lowered before the refresh, which can then show the item among those waiting.
  --itemsOnTheirWay;
  Refresh();
}

// A task although it waits for nothing, so that Tell can put it behind the last shot. Called at
// once, it would bring the prizes back while the butterfly was still flying. The message comes
// only when a new round has really begun.
Task<> UIShootMouseMainController::FinishRound() {
  const bool isNewRound = model_.CheckFinish();
  if (isNewRound) UIActivityMessageController::Show(UINameConst::UIPopupShootMouseTip);
  co_return;
}
