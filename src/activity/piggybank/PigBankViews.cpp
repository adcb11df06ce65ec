/*
 * Draws the piggy bank from its model: the window, the shop's cell and the pig on the board. The
 * window and the cell redraw as a whole on onChanged and on a timer, which also moves the
 * countdown. Purchases go out through the model, and their effect comes back as such a refresh.
 * The board's pig listens to onFed instead and counts feeds that overlap, so it appears once and
 * leaves after the last.
 */
#include "activity/piggybank/PigBankViews.h"

#include "activity/piggybank/PigBankModel.h"
#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "economy/PriceLabel.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/scene/Template.h"
#include "framework/pool/GamePool.h"
#include "ui/UINameConst.h"

namespace {

using Bank = PigBankModel::Bank;

PigBankModel& Model() { return PigBankModel::Instance(); }

// The second stage is the whole bar: with a Stage_2 of 200, a Stage_1 of 100 is marked halfway.
float PartOf(const Bank& bank, int diamonds) { return Progress{.have = diamonds, .need = bank.Stage_2}.Part(); }

// Ends the sprite's name: a full bank of look 2 shows PigBox_2_full, a partly filled one plain
// PigBox_2.
std::string_view MoodOfPig() {
  if (Model().IsFull()) return "_full";
  return Model().GetCurCollectValue() > 0 ? "" : "_empty";
}

// Says what a purchase pays, since the bank counts on when it is full.
std::string HintFor(const Bank& bank) {
  auto& texts = LocalizationManager::Instance();
  if (Model().IsFull()) return texts.GetLocalizedStringWithFormats("ui_pig_bank_full", {bank.Stage_2});
  if (Model().GetCurCollectValue() < bank.Stage_1)
    return texts.GetLocalizedStringWithFormats("ui_pig_bank_filling", {bank.Value, bank.Stage_1});
  return texts.GetLocalizedStringWithFormats("ui_pig_bank_for_sale", {bank.Stage_2});
}

// The mark stands where the bar ends at so many diamonds.
void ShowStage(Node& mark, const Bank& bank, int diamonds) {
  const Vec2 place{PartOf(bank, diamonds), 0.5f};
  // Both anchors at one point pin the mark there without stretching it, and the zero offset below
  // puts it exactly on the point.
  mark.SetAnchors(place, place);
  mark.SetAnchoredPosition({});
  mark.Find("Text")->Get<Text>()->SetText(diamonds);
  mark.Find("Finish")->SetActive(Model().GetCurCollectValue() >= diamonds);
}

}  // namespace

// --- The window ---

void UIPopupPigBoxController::PrivateAwake() {
  BindClose(close);
  Bind(help, [] { Model().Open(UINameConst::UIPigBoxHelp); });
  Bind(buy, [] { Model().BuyBank(); });
  Model().onChanged += {this, &UIPopupPigBoxController::Refresh};
  Every(1, &UIPopupPigBoxController::Refresh, 1);
}

void UIPopupPigBoxController::Refresh() {
  // The timer and the model may call while the window isn't open.
  if (!IsWindowOpened()) return;
  Show();
  if (Model().GetPhase() == Phase::Over) AnimCloseWindow();
}

void UIPopupPigBoxController::Show() {
  time->SetText(Model().GetActivityLeftTimeString());
  fullTag->SetActive(Model().IsFull());
  buy->GetNode()->SetActive(Model().IsCanBuy());
  notYet->SetActive(!Model().IsCanBuy());
  auto* bank = Model().GetAdPigBankTable();
  // The run's list or the table may lack the bank. What stands above needs no row, all below does.
  if (!bank) return;
  pig->SetSprite(Format("PigBoxAtlas/PigBox_{0}{1}", {Model().Look(), MoodOfPig()}));
  amount->SetText(Model().GetCurCollectValue());
  hint->SetText(HintFor(*bank));
  bar->SetValue(PartOf(*bank, Model().GetCurCollectValue()));
  ShowStage(*firstStage, *bank, bank->Stage_1);
  ShowStage(*secondStage, *bank, bank->Stage_2);
  PriceLabel::Show(price, bank->ShopId);
  PriceLabel::Show(greyPrice, bank->ShopId);
}

// --- The shop's cell ---

void UIStorePigItem::AddTo(Node& parent) {
  auto* cell = LoadAsset<NodeTemplate>(ObjectPoolName::ShopItemPig)->Create(&parent);
  cell->SetName("PigBank");
  cell->Add<UIStorePigItem>();
}

void UIStorePigItem::PrivateAwake() {
  Bind(buy, &UIStorePigItem::OnClickBuy);
  Bind(help, [] { Model().OpenWindow(); });
  Model().onChanged += {this, &UIStorePigItem::Refresh};
  Every(1, &UIStorePigItem::Refresh, 1);
  Refresh();
}

void UIStorePigItem::Refresh() {
  GetNode()->SetActive(Model().IsCanBuy());
  // Also guards the row used unchecked at the end, which relies on a bank for sale having one.
  if (!Model().IsCanBuy()) return;
  const auto shown = Format("BG{0}", {Model().Look()});
  for (auto& background : backgrounds->Children()) background->SetActive(background->Name() == shown);
  pig->SetSprite(Model().SmallPicture());
  time->SetText(Model().GetActivityLeftTimeString());
  // The payout stops at the second stage, while the window shows the count that goes on growing.
  amount->SetText(Model().GetCanCollectValue());
  PriceLabel::Show(price, Model().GetAdPigBankTable()->ShopId);
}

void UIStorePigItem::OnClickBuy() {
  // Asked again, since the bank may have changed after the last refresh.
  if (Model().IsCanBuy()) Model().Buy(Model().GetAdPigBankTable()->ShopId, {.source = "shop"});
}

// --- The pig on the board ---

void Game_PigBankAnim::PrivateAwake() { Model().onFed += {this, &Game_PigBankAnim::OnFed}; }

void Game_PigBankAnim::OnFed(const Vec3& from) {
  if (Running()) Run(Feed(from));
}

// The start is taken by value because the coroutine outlives the event's argument.
Task<> Game_PigBankAnim::Feed(Vec3 from) {
  constexpr double kWaitSeconds = 0.5, kFlightSeconds = 0.5;
  constexpr Vec2 kSwing{-0.5f, -0.5f};
  // Worded before the first wait, as the bank may be sold or filled further while the diamond
  // flies.
  const auto told =
      Model().IsFull() ? std::string(PigBankModel::kFullText) : Format("+{0}", {Model().GetAdPigBankTable()->Value});
  pig->SetSprite(Model().SmallPicture());
  // Two orders in quick succession take the count to 1 and 2. The first to end leaves 1 and the
  // pig stays, the second leaves 0 and it goes.
  if (feeding_ == 0) animator->Play("appear");
  ++feeding_;
  co_await RealSeconds(kWaitSeconds);

  auto& flights = FlyGameObjectManager::Instance();
  const auto to = GetNode()->Position();
  const Signal landed;
  // From (2, 3) the diamond passes through (1.5, 2.5) on its way, which bends its path.
  const CurveFlight flight{
      .seconds = kFlightSeconds, .scale = 1, .through = Vec2{from.x, from.y} + kSwing, .growSeconds = 0};
  flights.FlyIcon(ResourceId::Diamond, from, to, flight, [landed] { landed.Complete(); });
  co_await landed;

  flights.PlayHintStarsEffect(to);
  label->SetText(told);
  animator->Play("shake");
  co_await Seconds(animator->Length("shake"));
  --feeding_;
  if (feeding_ == 0) animator->Play("disappear");
}
