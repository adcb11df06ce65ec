// The two windows of the level star: how far the next level is, and the level-up itself.
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "economy/Windows.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/ExperenceModel.h"
#include "engine/core/Format.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/guide/Guide.h"

namespace {

ExperenceModel& Model() { return ExperenceModel::Instance(); }

// The cards pop in one after the other.
void ShowGifts(Cells<CommonRewardItem>& cards, const std::vector<ResData>& gifts, double after) {
  cards.Show(gifts);
  for (auto& card : cards) {
    auto* node = card->GetNode();
    node->SetLocalScale(0);
    Sequence(node)
        .Append(ScaleTo(node, 1.2f, 7 / 60.0))
        .Append(ScaleTo(node, 0.9f, 11 / 60.0))
        .Append(ScaleTo(node, 1, 10 / 60.0))
        .SetDelay(after);
    after += 8 / 60.0;
  }
}

// The tutorial's hand, once no further level's window lies over the board.
void PointAtRewardBox() {
  if (!CurrencyGroupManager::IsGainingLevel()) Tutorial().CheckBoard();
}

}  // namespace

class UIPopupMergeLevelTipsController : public UIWindowController {
  static constexpr float kHeight = 640, kHeightWithoutGifts = 460;

  Part<Node> panel{this, "Root"};
  Part<Button> close{this, "Root/ContentGroup/CloseButton"};
  Part<Slider> bar{this, "Root/ContentGroup/Slider"};
  Part<Text> experience{this, "Root/ContentGroup/Slider/ExperienceText"};
  Part<Text> level{this, "Root/ContentGroup/StarSlider/Text"};
  Part<Text> hint{this, "Root/ContentGroup/Hint"};
  Cells<CommonRewardItem> rewards{this, "Root/ContentGroup/UnitList/Item"};

  void PrivateAwake() override { BindClose(close); }

  void OnOpenWindow(const Args&) override {
    auto& model = Model();
    const bool isMax = model.IsMaxLevel();
    const auto goal = isMax ? LocalizationManager::Instance().GetLocalizedString("UI_max")
                            : std::to_string(model.GetCurrentLevelTotalExp());
    level->SetText(model.GetLevel());
    bar->SetValue(isMax ? 1 : model.GetPercentExp());
    experience->SetText(Format("{0}/{1}", {model.GetExp(), goal}));
    hint->SetText(isMax ? "&key.UI_level_highest" : "&key.UI_level_next_gifts");
    panel->SetSize({panel->Size().x, isMax ? kHeightWithoutGifts : kHeight});
    if (!isMax) ShowGifts(rewards, model.RewardsForLeaving(model.GetLevel()), 0.2);
  }
};

// Making this window gains the level, so that its rewards are paid before they are seen.
class UIPopupMergeLevelTipsShowController : public UIWindowController {
  static constexpr int kFanfare = 43, kGiftSound = 29;

  Part<Button> collect{this, "Root/ContentGroup/Button"};
  Part<Text> level{this, "Root/ContentGroup/StarGroup/Text"};
  Cells<CommonRewardItem> cards{this, "Root/ContentGroup/UnitList/Item"};

  void PrivateAwake() override {
    isPlayDefaultAudio = false;
    UIManager::Instance().CloseWindow(UINameConst::UIPopupMergeLevelTips, true);
    Bind(collect, &UIPopupMergeLevelTipsShowController::Collect);

    const bool isDue = Model().IsCanLevelUp();
    Model().LevelUp();
    const auto rewards = UserData::Instance().AfterExchange(Model().RewardsForLeaving(Model().GetLevel() - 1));
    if (isDue) hold_ = CurrencyGroupManager::Instance().HoldBack(rewards);
    level->SetText(Model().GetLevel());
    ShowGifts(cards, rewards, 0.25);
    AudioManager::Instance().PlaySound(kFanfare);
    AudioManager::Instance().PlaySound(kGiftSound);
  }

  void OnOpenWindow(const Args& args) override { WhenClosed(args.Get<Callback<void()>>(0)); }

  // Closed without a tap, nothing flies, and the displays catch up.
  void OnCloseWindow(bool) override {
    CloseWindowWithinUIMgr(true);  // the next level needs a fresh one
    if (!hold_) return;
    hold_ = nullptr;
    EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);
    EventDispatcher::Instance().DispatchEvent(EventEnum::MERGE_REWARD_REFRESH);
  }

  bool OnBack() override {
    collect->Click();
    return true;
  }

  // Touches stay on while the gifts fly: the next level's window may be waiting for one.
  void Collect() {
    AnimCloseWindow();
    if (!hold_) return;
    hold_ = nullptr;
    auto& flights = FlyGameObjectManager::Instance();
    for (auto& card : cards) {
      const auto reward = card->Reward();
      const auto from = card->IconPosition();
      if (UserData::IsResource(reward.id))
        flights.FlyCurrency(reward.id, reward.count, from, {.apart = 0.05});
      else
        flights.FlyToRewardBox(reward.id, from,
                               {.delay = 0.8, .fromScale = 1.3f, .toScale = 0.7f, .trail = true, .glow = true},
                               &PointAtRewardBox);
    }
  }

  CurrencyGroupManager::Hold hold_;  // of the rewards, until they fly
};

void RegisterLevelWindows() {
  UIWindows::Register<UIPopupMergeLevelTipsController>();
  UIWindows::Register<UIPopupMergeLevelTipsShowController>();
  WindowSamples::Instance().Add(UINameConst::UIPopupMergeLevelTipsShow, [] {
    auto& level = StorageManager::Instance().GetStorage<StorageHome>().level;
    const int own = level;
    level = 10;  // two digits, and gifts to show
    UIManager::Instance().OpenWindow(UINameConst::UIPopupMergeLevelTipsShow);
    level = own;
  });
}
