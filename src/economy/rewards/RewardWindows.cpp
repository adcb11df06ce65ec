/*
 * Shows rewards outside the main reward popup: a plain list, what an event still owes, a tip that
 * points at a place, a chest and a few helpers. The windows read their arguments by position, so
 * each OnOpenWindow has to agree with the call that opens it. They differ in when they pay: the
 * chest before its window opens, the event window at the tap through CommonRewardManager, the list
 * and the tip not at all. RegisterRewardWindows makes the windows known to the UI and adds samples
 * of some.
 */
#include "economy/rewards/RewardWindows.h"

#include <charconv>

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/Windows.h"
#include "economy/rewards/UIPopupRewardController.h"
#include "engine/draw/Screen.h"
#include "framework/helpers/XUtility.h"
#include "framework/text/StringUtils.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

using Rewards = std::vector<ResData>;

// --- The list ---

void UIPopupRewardItemController::Show(Rewards rewards, Callback<void()> closed) {
  // A window that can't open counts as closed, so that a caller who waits for the callback goes on
  // either way.
  if (!UIManager::Instance().OpenWindow(UINameConst::UIPopupRewardItem, {rewards, closed})) closed();
}

void UIPopupRewardItemController::OnOpenWindow(const Args& args) {
  cards.Show(args.Get<Rewards>(0));
  WhenClosed(args.Get<Callback<void()>>(1));
}

// --- What an event still owes ---

// It stays under the reward popup, where it is seen no more, and closes after it.
class UIPopupActivityUnCollectRewardController : public UIWindowController {
  static constexpr std::size_t kCardsInARow = 4;
  static constexpr float kHeight = 850, kSecondRow = 166;  // further rows scroll
  static constexpr double kFadeSeconds = 0.12;

  Part<CanvasGroup> panel{this, "Root"};
  Part<Button> collect{this, "Root/Button"};
  Cells<CommonRewardItem> cards{this, "Root/Scroll View/Viewport/Content/Item"};

  void PrivateAwake() override { Bind(collect, &UIPopupActivityUnCollectRewardController::Collect); }

  // A second event that ends meanwhile adds its rewards to those that wait.
  void OnOpenWindow(const Args& args) override {
    // The window may be open already, so the debt is added to the list and the cards are shown
    // anew for all debts together. Argument 2 is the closing callback, argument 3 the one for the
    // tap.
    owed_.push_back({args.Get<Rewards>(0), args.Get<ItemChangeReasonArgs>(1), args.Get<Callback<void()>>(3)});
    WhenClosed(args.Get<Callback<void()>>(2));
    Rewards all;
    for (auto& debt : owed_) all.insert(all.end(), debt.rewards.begin(), debt.rewards.end());
    cards.Show(all);
    auto* sheet = panel->GetNode();
    // Up to four cards fit in one row at a height of 850. A fifth brings it to 850 + 166 = 1016,
    // and it stays there for nine or more.
    sheet->SetSize({sheet->Size().x, cards.size() > kCardsInARow ? kHeight + kSecondRow : kHeight});
    // A debt may arrive while the window fades after a tap. Without this the fade would go on and
    // hide the new cards.
    fading_.Kill();
    panel->alpha = 1;
  }

  // What wasn't collected is still owed, and its event brings it again.
  void OnCloseWindow(bool) override { owed_.clear(); }

  // Back collects as well, so the key can't throw away what is owed.
  bool OnBack() override {
    collect->Click();
    return true;
  }

  void Collect() {
    fading_ = TweenFloat(this, panel->alpha, 0, kFadeSeconds, [this](float alpha) { panel->alpha = alpha; });
    // The list is emptied before the loop, so a second tap pays nothing, and a debt that a
    // callback adds waits for a tap of its own.
    for (auto& debt : std::exchange(owed_, {})) {
      // Counted before the call, because OnShown runs within it when the popup can't open.
      ++popups_;
      CommonRewardManager::Instance().PopCommonReward(debt.rewards, debt.reason,
                                                      {this, &UIPopupActivityUnCollectRewardController::OnShown});
      debt.collected();
    }
  }

  void OnShown() {
    --popups_;
    // With two debts the count goes from 2 to 0 before the window closes. If a new debt has come
    // meanwhile, it stays open for that one.
    if (popups_ == 0 && owed_.empty()) AnimCloseWindow();
  }

  struct Debt {
    Rewards rewards;
    ItemChangeReasonArgs reason;
    Callback<void()> collected;
  };
  std::vector<Debt> owed_;
  Tween fading_;
  int popups_ = 0;  // that have not closed yet
};

// --- The tip ---

namespace {

// The nodes that a touch may hit without closing the tip.
struct TipButtons : Singleton<TipButtons> {
  std::vector<Ref<Node>> all;
};

// The unit vector from the place towards the tip, with y pointing up. Top is the default.
Vec2 SideOf(TipDirection direction) {
  switch (direction) {
    case TipDirection::Bottom: return {0, -1};
    case TipDirection::Left: return {-1, 0};
    case TipDirection::Right: return {1, 0};
    default: return {0, 1};
  }
}

}  // namespace

void RewardTipController::RegisterTips(Ref<Node> button) {
  // Sweeps out null entries first, so that they don't pile up. A button registered twice has two
  // entries, and one UnRegisterTips removes both.
  UnRegisterTips(nullptr);
  TipButtons::Instance().all.push_back(button);
}

void RewardTipController::UnRegisterTips(Ref<Node> button) { std::erase(TipButtons::Instance().all, button); }

void RewardTipController::OnOpenWindow(const Args& args) {
  cards.Show(args.Get<Rewards>(0), [](auto& card, auto& reward) { card.Init2(reward, true); });
  place_ = args.Get<Vec3>(1);
  side_ = SideOf(args.Get<TipDirection>(2));
  // One to three columns: two cards stand side by side, four make a row of three and one below. An
  // empty list keeps one column.
  grid->columns = std::clamp(static_cast<int>(cards.size()), 1, 3);
  // The size has to be set before SetLocalScale, since PointAtPlace works from it.
  grid->GetNode()->SetSize({grid->Preferred(Axis::X), grid->Preferred(Axis::Y)});
  SetLocalScale(1);
  // The tip may be shown again while it is open. The old timer would close the new tip before its
  // three seconds are over.
  closing_.Stop();
  closing_ = Run(CloseLater());
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::REWARD_POPUP);
}

void RewardTipController::SetLocalScale(float scale) {
  grid->GetNode()->SetLocalScale(scale);
  PointAtPlace();
}

// The bubble slides into the screen; its arrow stays behind on its edge.
void RewardTipController::PointAtPlace() {
  constexpr float kArrow = 20, kCorner = 40;  // layout units
  auto* bubble = grid->GetNode();
  // The middle of the bubble's edge that faces the place, in parts of its size: (0.5, 0) for a tip
  // on top, (0, 0.5) for one on the right. As the pivot it puts the whole bubble on the far side
  // of the arrow.
  const Vec2 edge = Vec2(0.5f, 0.5f) - side_ / 2;
  bubble->SetPivot(edge);
  bubble->SetPosition(place_ + side_ * (kArrow / Screen::kUnits));
  XUtility::SetRectTransformInScreen(bubble, 0, 0, 0, 0);

  const auto reach = bubble->Size() / 2 - Vec2(kCorner, kCorner);
  // Read after the bubble has been moved into the screen, so that the arrow makes up for the shift
  // and still points at the place.
  const auto to = bubble->ToLocal(place_);
  arrow->SetAnchors(edge, edge);
  // Keeps the arrow 40 units from the corners: on a bubble 300 wide it moves within -110 to 110.
  // For a bubble under 80 units `reach` is negative, a range std::clamp doesn't allow; max and min
  // still give a defined result.
  arrow->SetAnchoredPosition(side_.x == 0 ? Vec2(std::max(-reach.x, std::min(to.x, reach.x)), 0)
                                          : Vec2(0, std::max(-reach.y, std::min(to.y, reach.y))));
  // The arrow isn't turned for a tip on top. Bottom gives 180 degrees, right -90 and left 90.
  arrow->SetLocalRotation(Quat::FromEuler({0, 0, side_.y < 0 ? 180 : -90 * side_.x}));
}

Task<> RewardTipController::CloseLater() {
  co_await Seconds(3);
  AnimCloseWindow();
}

void RewardTipController::Update() {
  for (auto& touch : Input::Touches()) {
    auto isTouched = [&](const Ref<Node>& node) {
      return node && UIRoot::Instance().IsPointInArea(touch.position, node.get());
    };
    // Looks at the beginning of a touch, so a finger that is already down and slides out of the
    // bubble doesn't close it.
    if (touch.phase == Touch::Began && !isTouched(grid->GetNode()) &&
        std::ranges::none_of(TipButtons::Instance().all, isTouched))
      return AnimCloseWindow();
  }
}

// --- The chest ---

void UIGameGetRewardController::Show(Rewards rewards, ChestType type, Callback<void()> closed,
                                     std::optional<ItemChangeReasonArgs> pay) {
  // Paid before the window opens, so the player has the rewards even if it can't open or is closed
  // early.
  if (pay) UserData::Instance().AddRes(rewards, *pay);
  if (!UIManager::Instance().OpenWindow(UINameConst::UIGameGetReward, {rewards, type, closed})) closed();
}

void UIGameGetRewardController::OnOpenWindow(const Args& args) {
  WhenClosed(args.Get<Callback<void()>>(2));
  Run(OpenChest(args.Get<ChestType>(1), args.Get<Rewards>(0)));
}

void UIGameGetRewardController::OnCloseWindow(bool) {
  EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);
}

Task<> UIGameGetRewardController::OpenChest(ChestType type, Rewards rewards) {
  constexpr int kOpenSound = 20;
  const bool isLevel = type == ChestType::Level;
  const std::string opening = isLevel ? "UIGameGetReward_OpenBox1" : "UIGameGetReward_OpenBox2";
  levelChest->SetActive(isLevel);
  stageChest->SetActive(!isLevel);
  // An earlier opening may have left its handler on the button. It is bound again after both
  // animations, so taps do nothing until the chest is open and the cards are out.
  claim->onClick.Clear();
  co_await CommonUtils::PlayAnimationAsync(animator, opening);
  AudioManager::Instance().PlaySound(kOpenSound);
  cards.Show(rewards);
  co_await CommonUtils::PlayAnimationAsync(animator, "UIGameGetReward_");
  BindClose(claim);
}

// --- Boxes on the home screen ---

class UIPopupBoxController : public UIWindow {
  Part<Button> close{this, "Root/BgPopupBoandBig/ButtonClose"}, play{this, "Root/ButtonGroup/ButtonAds"};

  void PrivateAwake() override {
    BindClose(close);
    // The change to the game is handed to the closing as its callback and not made at the tap
    // itself.
    Bind(play, [this] { AnimCloseWindow([] { SceneFsm::Instance().TransitionGame(); }); });
  }
};

void UIMainRewardItemController::RewardBoxHide(Vec3 to, double seconds) {
  const auto from = GetNode()->Position();
  // The parcel alone moves; the node stays where it is. The path's middle point lies halfway in x
  // and y: (2, 1) between (0, 0) and (4, 2).
  MoveAlong(parcel.get(), {from, Vec2((from + to) / 2), to}, seconds);
}

// --- Without a window ---

std::optional<Rewards> RewardModal::ParseReward(std::string_view text) {
  auto toNumber = [&](std::string_view digits) {
    digits = StringUtils::Trim(digits);
    // std::from_chars takes a minus but no plus, so the plus is cut off here.
    if (digits.starts_with('+')) digits.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number);
    // The first test catches text without digits and numbers beyond an int, the second what is
    // left behind the digits, as in "2x".
    if (error != std::errc() || end != digits.end()) throw std::invalid_argument("no reward: " + std::string(text));
    return number;
  };
  // No text means no reward and isn't an error, unlike an empty piece within a text.
  if (text.empty()) return std::nullopt;
  Rewards rewards;
  for (auto piece : StringUtils::Split(text, '#')) {
    // Without a comma the whole piece is the id, and the count becomes an empty text, which
    // toNumber refuses: "101" throws and isn't read as a count of 0.
    const auto comma = std::min(piece.find(','), piece.size());
    rewards.push_back({toNumber(piece.substr(0, comma)), toNumber(piece.substr(std::min(comma + 1, piece.size())))});
  }
  return rewards;
}

void RewardTipsManager::ShowRewardTips(const Rewards& rewards, std::optional<ItemChangeReasonArgs> pay,
                                       Callback<void()> onEnd) {
  if (pay) UserData::Instance().AddRes(rewards, *pay);
  // Half a second for each reward: three give 1.5 seconds before `onEnd`.
  XUtility::WaitSeconds(0.5f * static_cast<float>(rewards.size()), std::move(onEnd));
}

void RegisterRewardWindows() {
  UIWindows::Register<UIPopupRewardController>();
  UIWindows::Register<UIPopupRewardItemController>();
  UIWindows::Register<UIPopupActivityUnCollectRewardController>();
  UIWindows::Register<RewardTipController>();
  UIWindows::Register<UIGameGetRewardController>();
  UIWindows::Register<UIPopupBoxController>();
  UIWindows::Register<UIMainRewardItemController>();

  // Eight rewards fill one popup exactly, with a count long enough to try the width of the cards.
  const Rewards many(8, {ResourceId::Coin, 128500});
  auto& samples = WindowSamples::Instance();
  // The function's address, not its result: the manager is first asked for when a sample runs.
  auto rewards = &CommonRewardManager::Instance;
  samples.Add(UINameConst::UIPopupReward, [=] { rewards().PopRoomBoxReward(many); });
  samples.Add(UINameConst::UIPopupRewardItem, [=] { UIPopupRewardItemController::Show(many); });
  samples.Add(UINameConst::UIPopupActivityUnCollectReward, [=] { rewards().PopActivityUnCollectReward(many, {}); });
  samples.Add(UINameConst::UICommonNormalBox, [=] { rewards().ShowNormalBoxReward({3.5f, 0}, many); });
}
