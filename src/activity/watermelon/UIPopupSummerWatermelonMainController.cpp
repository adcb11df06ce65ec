/*
 * Runs the main window of the melon summer and tells the player of each new item. The board finds
 * the window among its parents and calls Welcome, which asks the model what the item brings and
 * passes an animation and the rewards to Tell. Refresh redraws the buttons, the book's progress
 * and, unless something is being told, the field. Beds and vine both follow the level: a melon of
 * level n has the nth bed, and the vine reaches it at n - 1.
 */
#include "activity/watermelon/UIPopupSummerWatermelonMainController.h"

#include "app/audio/AudioManager.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

namespace {

// Smaller melons just sprout in the field.
constexpr int kFirstLevelWithAWindow = 4;
constexpr int kSproutSound = 320;

class SummerWatermelonMergeBoard : public EventBoard {
  int InitBoardId() override { return MergeBoardEnum::SummerWatermelonThreeMin; }

  void OnNewItem(int, int, int id, int, RefreshItemSource) override {
    GetNode()->GetInParents<UIPopupSummerWatermelonMainController>()->Welcome(id);
  }
  void MergeToProductActivity(int index, int id, int) override {
    SummerWatermelonModel::Instance().DropMergeRewards(index, id);
  }
};

}  // namespace

UIPopupSummerWatermelonMainController::UIPopupSummerWatermelonMainController()
    : EventBoardWindow(SummerWatermelonModel::Instance(),
                       {.board = TypeOf<SummerWatermelonMergeBoard>(),
                        .nearCell = 22,
                        .helpWindow = UINameConst::UIPopupSummerWatermelonThreeGiftHelp,
                        .newItemGuide = GuideTargetType::SummerWatermelonThreeStart}) {}

void UIPopupSummerWatermelonMainController::PrivateAwake() {
  EventBoardWindow::PrivateAwake();
  Bind(book, [this] { model_.Open(UINameConst::UIPopupSummerWatermelonThreelustrated); });
  Bind(gift, [this] { model_.OpenGiftPopup(); });
  Tutorial().RegisterTarget(GuideTargetType::SummerWatermelonThreeMainDes, field, {.topLayers = {field}});
}

void UIPopupSummerWatermelonMainController::OnOpenWindow(const Args&) {
  Refresh();
  // The guides need an item that still waits to be placed. The one about the field goes first, and
  // the other is tried only if that didn't start, so one opening never starts both.
  if (model_.Waiting().empty()) return;
  const bool isGuided = Tutorial().Trigger(GuideTriggerPosition::SummerWatermelonThreeMainDes);
  if (!isGuided) Tutorial().Trigger(GuideTriggerPosition::SummerWatermelonThreeStart);
}

void UIPopupSummerWatermelonMainController::Refresh() {
  EventBoardWindow::Refresh();
  gift->GetNode()->SetActive(model_.OffersPackage());
  giftTime->SetText(model_.GetActivityLeftTimeString());
  bookProgress->SetText(model_.GetIllustratedProgress().Text());
  bookRedPoint->SetActive(model_.ShowIllRed());
  // During a telling GrowProgressView draws the field itself. Drawing the saved level here could
  // uncover the new melon before the vine has reached it.
  if (!IsTelling()) ShowField(model_.Saved().maxUnlockLevel);
}

// With ten melons and level 3, beds 1 to 3 show their icons, the rest their mounds, and the vine
// stands at 2 in a range of 0 to 9.
void UIPopupSummerWatermelonMainController::ShowField(int level) {
  beds.Show(model_.ItemsOf(MelonLine::Main), [level](Node& bed, const MergeItem* melon) {
    bed.Find("Icon")->Get<Image>()->SetSprite(UserData::GetResourceIcon(melon->Id));
    bed.Find("Icon")->SetActive(melon->Level <= level);
    bed.Find("Mound")->SetActive(melon->Level > level);
  });
  // The size becomes a float before 1 is taken off, so an empty line gives -1 and not a huge
  // number; the maximum then keeps the range from being empty.
  vine->SetRange(0, std::max(1.0f, static_cast<float>(beds.size()) - 1));
  vine->SetValue(static_cast<float>(level - 1));
}

// --- Something new ---

void UIPopupSummerWatermelonMainController::Welcome(int item) {
  const auto find = model_.OnNewItem(item);
  // A new level is told even if it pays nothing. Any other item is told only for its rewards, and
  // without them nothing happens.
  if (find.isNewLevel)
    Tell(GrowProgressView(MergeConfigManager::Instance().GetItemConfig(item)), find.rewards);
  else if (!find.rewards.empty())
    Tell(LetItBeSeen(), find.rewards);
}

Task<> UIPopupSummerWatermelonMainController::GrowProgressView(const MergeItem* melon) {
  // The vine only grows: if it already stands at this level or beyond, the tween is left out.
  if (const auto reached = static_cast<float>(melon->Level - 1); reached > vine->value) {
    auto growing = TweenFloat(this, vine->value, reached, 0.5, [this](float value) { vine->SetValue(value); });
    growing.SetEase(Ease::Linear);
    co_await growing.Wait();
  }
  ShowField(melon->Level);
  // A level without a bed is passed over; level 0 would wrap to a huge index and fail the same
  // test.
  if (const auto bed = static_cast<std::size_t>(melon->Level - 1); bed < beds.size())
    beds[bed].Get<Animator>()->Play("sprout");
  AudioManager::Instance().PlaySound(kSproutSound);
  if (melon->Level < kFirstLevelWithAWindow) co_return;

  co_await Seconds(0.4);
  const Signal closed;
  // The call holds a copy of the signal, and completing it ends the wait below.
  const Callback<void()> onClosed = [closed] { closed.Complete(); };
  const bool hasOpened = model_.Open(UINameConst::UISummerWatermelonThreeReward, {melon->Id, onClosed});
  // A window that didn't open will never call back, and waiting for it would hold up the telling
  // for good.
  if (hasOpened) co_await closed;
}

Task<> UIPopupSummerWatermelonMainController::LetItBeSeen() { co_await Seconds(1); }
