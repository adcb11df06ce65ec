/*
 * Keeps a row of cards matching the model's open orders. Changes come in two ways: a cell change
 * on the main board only sets isStale_, and the next Update lets the cards look again, while Tick,
 * run every second and on several events, also adds and dismisses cards, asks for marks and
 * refreshes the buttons. A card passes from spare_ to cards_ in AddCard and back in Leave, so
 * cards_ also holds those still fading out. While current_ is set no other hand-in starts, and the
 * orders it made wait in next_ until its card has gone.
 */
#include "orders/BaseOrderController.h"

#include "app/SceneFsm.h"
#include "app/audio/AudioManager.h"
#include "config/ad/ADConstDefine.h"
#include "economy/AdHooks.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/energy/UIEnergyTorrent.h"
#include "engine/draw/Screen.h"
#include "merge/MergeEvent.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;

// Between the reward box and the cards. Other entries follow these.
constexpr std::string_view kEntryOrder[] = {"RvItem",
                                            "Dc_GameCardPackage",
                                            "Dc_GameBattlePass_1",
                                            "Dc_GameBattlePassII",
                                            "Dc_GameBattlePassIII",
                                            "Dc_GameFishPondCleanup",
                                            "Dc_GameShootMouse",
                                            "Dc_GameMultipleOrderReward",
                                            "Dc_GameCoinCollect",
                                            "Dc_GamePigBank",
                                            "Dc_GameCityRacing",
                                            "Dc_GameCardCollection",
                                            "Dc_GameConchMusic",
                                            "Dc_GameCatSwimming",
                                            "Dc_GameCoinCompetition",
                                            "Dc_GameTreasureHunt",
                                            "Dc_GameWatermellonThree"};

// The lowest stands first: those of live events by their type, then complete, begun and untouched ones.
int RankOf(const Ref<BaseOrderArea>& card) {
  if (const int type = card->Order()->type; type >= OrderType::LimitTime) return -type;
  if (card->Progress().isComplete) return 0;
  return card->Progress().isBegun ? 1 : 2;
}

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }
EventDispatcher& Events() { return EventDispatcher::Instance(); }
void MarkBoard() { Events().DispatchEventImmediately(EventEnum::ORDER_REFRESH, {kMain}); }

}  // namespace

// --- Cards ---

std::vector<BaseOrderArea*> BaseOrderController::Cards() const {
  // A list of its own, so callers can start Leave or reorder cards_ while they walk it.
  std::vector<BaseOrderArea*> staying;
  for (auto& card : cards_)
    if (card->GetState() != State::Leaving) staying.push_back(card.get());
  return staying;
}

BaseOrderArea* BaseOrderController::GetOrderAreaByIndex(int index) const {
  const auto cards = Cards();
  return index >= 0 && index < std::ssize(cards) ? cards[static_cast<std::size_t>(index)] : nullptr;
}

BaseOrderArea* BaseOrderController::GetTaskItem(std::string_view orderId) const {
  for (auto* card : Cards())
    if (card->Order()->id == orderId) return card;
  return nullptr;
}

BaseOrderArea* BaseOrderController::GetTaskItemByType(int type) const {
  for (auto* card : Cards())
    if (card->Order()->type == type) return card;
  return nullptr;
}

void BaseOrderController::ScrollTo(const Node* child, float x) {
  if (!child->IsBelow(row->GetNode()) || child == row->GetNode()) return;
  while (child->Parent().get() != row->GetNode()) child = child->Parent().get();
  scrolling_.Kill();
  // Puts the row in place at once, so that start and size are measured on settled positions.
  row->Arrange(0);
  const float furthest = std::max(0.0f, row->GetNode()->Size().x - area->Viewport()->Size().x);
  area->Stop();
  // A card starting at 600 and 200 wide, with x = 280, gives 600 + 100 - 280 = 420, cut to
  // furthest if the row ends sooner.
  area->SetOffset({std::clamp(row->StartOf(child) + child->Size().x / 2 - x, 0.0f, furthest), 0});
}

void BaseOrderController::LocationOrder(int type) {
  if (auto* card = GetTaskItemByType(type)) ScrollTo(card->GetNode(), 280);
}

void BaseOrderController::PrivateAwake() {
  instance_ = this;
  Bind(taskButton, &BaseOrderController::OnClickTasks);
  Bind(frenzy, &BaseOrderController::OnBtnEnergyTorrent);
  const Ref<Node> button = frenzy->GetNode();
  for (auto type : {GuideTargetType::EnergyTorrent1, GuideTargetType::EnergyTorrent4, GuideTargetType::EnergyTorrent5})
    Tutorial().RegisterTarget(type, button, {.topLayers = {button}});
  Entries().SetParent(EntryPlace::Strip, row->GetNode());

  Events().AddEvent<EventMergeBoardRefresh>({this, &BaseOrderController::OnCellChanged});
  for (auto event :
       {EventEnum::TRY_CREATE_ORDER_REFRESH, EventEnum::ORDER_REMOVE_REFRESH, EventEnum::DEBUG_ORDER_REFRESH,
        EventEnum::FLASH_SALE_REFRESH, EventEnum::MERGE_BORAD_REFRESH_ENERGY_TORREND})
    Events().AddEventListener(event, {this, &BaseOrderController::Tick});
  // The tile of the card packages takes its place at once, since the first one may be flying there.
  Events().AddEventListener(EventEnum::GET_CARD_PACKAGE, {this, &BaseOrderController::UpdateSibling});
}

// Whatever was on its way when the player left is over: the cards are dealt anew.
void BaseOrderController::OnEnable() {
  for (auto& card : std::exchange(cards_, {})) {
    card->Complete();
    spare_.push_back(card);
  }
  current_ = nullptr;
  // Orders a former hand-in held back are dealt with the rest, as no card is left for them to wait
  // on.
  next_.clear();
  orders_ = &Orders();
  orders_->hasCard = {this, [this](const StorageOrderItem& order) { return GetTaskItem(order.id()) != nullptr; }};
  FollowOrders(/*isAnimated=*/false);
  if (auto* first = GetOrderAreaByIndex(0)) first->CheckTaskGuide();
  RefreshButtons();
  // An x as wide as the screen makes the offset negative for the box at the left end, and the
  // clamp turns it into 0: the strip opens at its start. RefreshButtons has put the box first just
  // before.
  ScrollTo(boxes.get(), Screen::kWidth);
  Every(1, &BaseOrderController::Tick);
}

void BaseOrderController::OnDisable() {
  CancelRepeats();
  current_ = nullptr;
  // The callback holds this strip, which must not be asked for cards while it is off.
  if (orders_) orders_->hasCard = nullptr;
}

void BaseOrderController::Update() {
  if (isStale_) RefreshCards();
  for (auto& card : cards_) card->SetButtonEnabled(!current_);  // one hand-in at a time, and the others look so
  boxes->SetActive(std::ranges::any_of(boxes->Children(), &Node::Active));
}

// --- Following the model ---

void BaseOrderController::Tick() {
  if (!Running()) return;
  // Comes first, so that cards of withdrawn orders are already Leaving and Cards passes over them
  // in the two steps below.
  FollowOrders(/*isAnimated=*/true);
  RefreshCards();
  for (auto* card : Cards()) card->RefreshMarks();
  RefreshButtons();
}

// A move writes several cells, and maybe the bag: the cards look once it is over.
void BaseOrderController::OnCellChanged(const CellChange* change) {
  if (!change || change->boardId != kMain) return;
  isStale_ = true;
  // Adds up until RefreshCards clears it, so a removal later in the same move doesn't hide that
  // something was made.
  hasProduced_ |= change->source != RefreshItemSource::remove && change->source != RefreshItemSource::notDeal;
}

void BaseOrderController::RefreshCards() {
  isStale_ = false;
  bool gotComplete = false, lostComplete = false, anyBegun = false;
  for (auto* card : Cards()) {
    const bool wasComplete = card->IsComplteTask();
    card->RefreshView();
    gotComplete |= card->IsComplteTask() && !wasComplete;
    lostComplete |= !card->IsComplteTask() && wasComplete;
    anyBegun |= card->IsComplteTask() || card->Progress().isBegun;
  }
  if (anyBegun) Sort();
  GuideTipsLogic();
  if (gotComplete || lostComplete) MarkBoard();
  // Goes after Sort, which decides the front card. The strip moves here only when something new on
  // the board completed an order, and not during a hand-in or under the player's finger.
  if (hasProduced_ && gotComplete && !current_ && !area->Dragging()) Run(ScrollIntoView(cards_.front()->GetNode()));
  hasProduced_ = false;
  if (gotComplete) Tutorial().CheckBoard();
}

// Gives each open order a card, and sends those away whose orders were withdrawn or are hidden.
void BaseOrderController::FollowOrders(bool isAnimated) {
  for (auto* card : Cards()) {
    const bool stays =
        Orders().Record().orders.Contains(card->Order()) && Orders().CanCreateOrderUI(card->Order()->type);
    // The card being handed in stays even if its order has left the record: HandIn sends it away
    // after the flights.
    if (!stays && card != current_.get()) Run(Leave(card, /*wasHandedIn=*/false));
  }
  // Equal sizes mean that no card is Leaving. Until then the orders in next_ are passed over
  // below, so a new order doesn't appear beside the card whose hand-in made it.
  if (!current_ && Cards().size() == cards_.size()) next_.clear();
  const auto before = cards_.size();
  for (auto& order : OrderList(Orders().CurrentOrders())) {
    if (GetTaskItem(order->id()) || std::ranges::count(next_, order) || !Orders().CanCreateOrderUI(order->type))
      continue;
    auto* card = AddCard(order);
    if (isAnimated)
      Run(Arrive(card));
    else
      card->SetState(State::Waiting);
  }
  noOrders->SetActive(cards_.empty() && Orders().CurrentOrders().empty());
  if (cards_.size() == before) return;
  Sort();
  GuideTipsLogic();
  Events().DispatchEvent(EventEnum::ORDER_REFRESH, {kMain});
}

BaseOrderArea* BaseOrderController::AddCard(const OrderPtr& order) {
  if (spare_.empty()) {
    const auto pattern = LoadAsset<NodeTemplate>("Merge/MergeTaskItem");
    if (!pattern) throw std::runtime_error("an order can't be shown without its card");
    spare_.push_back(pattern->Create(row->GetNode())->Add<BaseOrderArea>());
  }
  auto* card = cards_.emplace_back(spare_.front()).get();
  spare_.erase(spare_.begin());
  card->onComplete = {this, &BaseOrderController::OnCompleteButton};
  card->GetNode()->SetActive(true);
  card->Init(order);
  return card;
}

Task<> BaseOrderController::Arrive(Ref<BaseOrderArea> card) {
  // Kept for the check after the animation: by then the card may have gone to spare_ and come back
  // with another order.
  const auto order = card->Order();
  co_await card->Play("Appear");
  if (card->Order() != order || card->GetState() != State::Arriving) co_return;  // withdrawn on the way
  card->SetState(State::Waiting);
  card->CheckTaskGuide();
  GuideTipsLogic();
  co_await Seconds(0.2);
  Tutorial().CheckBoard();
}

Task<> BaseOrderController::Leave(Ref<BaseOrderArea> card, bool wasHandedIn) {
  // From here Cards leaves it out, while its place in cards_ keeps it in the row until the
  // animation ends.
  card->SetState(State::Leaving);
  co_await card->Play("DisAppear");
  // Has to come before FollowOrders, which clears next_ and deals the new orders only once no
  // Leaving card is in cards_.
  std::erase(cards_, card);
  card->Complete();
  spare_.push_back(card);
  row->Arrange(0);  // so that the card doesn't glide from here when it comes again
  Events().DispatchEventImmediately(EventEnum::TASK_COMPLETE_REFRESH);
  FollowOrders(/*isAnimated=*/true);
  RefreshButtons();
  MarkBoard();
  if (!wasHandedIn) co_return;
  AdHooks::Instance().playInterstitial(ADConstDefine::IN_TaskComplete);
  Tutorial().CheckBoard();
}

void BaseOrderController::Sort() {
  // Stable, so that cards of equal rank keep their places at each refresh and a new card goes
  // behind its equals.
  std::ranges::stable_sort(cards_, {}, &RankOf);
  UpdateSibling();
}

void BaseOrderController::UpdateSibling() {
  auto line = Entries().GetDynamicEntries(EntryPlace::Strip);
  // find gives the position in the list: 0 for RvItem, and 17, the end, for a name not listed.
  // Those tie and keep the order they came in.
  std::ranges::stable_sort(line, {}, [](auto& entry) { return std::ranges::find(kEntryOrder, entry->Name()); });
  line.insert(line.begin(), boxes);
  for (auto& card : cards_) line.push_back(card->GetNode());
  line.push_back(noOrders);
  for (int place = 0; auto& node : line) {
    // Going from left to right, a move leaves the places before it untouched, and nodes already in
    // place are not written.
    if (node->SiblingIndex() != place) node->SetSiblingIndex(place);
    ++place;
  }
}

// For a few orders after the first steps, a hand points at the one that can be handed in, unless the tutorial points
// elsewhere.
void BaseOrderController::GuideTipsLogic() {
  const int finished = Orders().FinishOrderCount();
  bool isDue = finished >= 5 && finished <= 9 && !Tutorial().IsShowingGuide();
  // exchange hands the permission to the first card alone. With 6 orders finished, that card gets
  // the arrow if it is complete and Waiting, and the calls for the others take theirs away.
  for (auto* card : Cards())
    card->SetArrowActive(std::exchange(isDue, false) && card->IsComplteTask() && card->GetState() == State::Waiting);
}

Task<> BaseOrderController::ScrollIntoView(Ref<Node> child) {
  const float from = area->Offset().x, start = row->StartOf(child.get()), end = start + child->Size().x;
  const float width = area->Viewport()->Size().x - (row->right - row->left);  // without what the frenzy button hides
  if (start >= from && end <= from + width) co_return;
  // To the left, a start of 100 with row->left at 20 scrolls to 80. To the right, an end of 1100
  // in a width of 700 scrolls to 1100 + 20 - 700 = 420, which leaves the same gap on that side.
  const float to = start < from ? start - row->left : end + row->left - width;
  area->Stop();
  scrolling_.Kill();
  scrolling_ = TweenFloat(this, from, to, 0.2, [this](float offset) { area->SetOffset({offset, 0}); });
  co_await scrolling_.Wait();
}

// --- Beside the cards ---

void BaseOrderController::RefreshButtons() {
  // It waits for the coins of a hand-in to arrive.
  const bool hasTasks =
      current_ ? taskButton->GetNode()->Active()
               : OrderHooks::Instance().canBuild() && UIManager::Instance().CanOpen(UINameConst::UIPopupTask);
  const bool isPlaying = SceneFsm::Instance().GetCurrSceneType() == StatusType::Game;
  // Compares with the button as it stood, so it has to precede SetActive: the sound marks the
  // change from hidden to shown, not each refresh.
  if (hasTasks && isPlaying && !taskButton->GetNode()->Active()) AudioManager::Instance().PlaySound("sfx_red_point");
  taskButton->GetNode()->SetActive(hasTasks);
  boxes->SetActive(std::ranges::any_of(boxes->Children(), &Node::Active));

  auto& boards = MergeManager::Instance();
  noCd->SetActive(boards.IsInUnlimitedProduct(kMain));
  if (noCd->Active()) noCdTime->SetText(boards.GetUnlimitedProductTimeStr(kMain));

  auto& model = EnergyTorrentModel::Instance();
  frenzy->GetNode()->SetActive(model.IsUnlock());
  for (int times : {1, 2, 4}) frenzy->Find(std::to_string(times))->SetActive(model.GetMultiply() == times);
  // The extra room lets the last card scroll clear of the frenzy button. ScrollIntoView takes the
  // difference of the two sides as the width of the hidden part.
  row->right = row->left + (model.IsUnlock() ? frenzy->GetNode()->Size().x : 0);
  UpdateSibling();
}

void BaseOrderController::OnClickTasks() {
  if (Tutorial().CanBackHome()) UIManager::Instance().OpenWindow(UINameConst::UIPopupTask);
}

void BaseOrderController::OnBtnEnergyTorrent() {
  auto& model = EnergyTorrentModel::Instance();
  // Only the press that calls SetMultiply ends the guide steps 4 and 5, while step 1 ends on
  // either way.
  if (model.IsUnlock4Multiply()) {
    model.SetMultiply();
    Tutorial().FinishCurrent(GuideTargetType::EnergyTorrent4);
    Tutorial().FinishCurrent(GuideTargetType::EnergyTorrent5);
    UIEnergyTorrentTipsController::Tell();
  } else {
    UIManager::Instance().OpenWindow(model.IsShowStart() ? UINameConst::UIPopupEnergyTorrentMain
                                                         : UINameConst::UIPopupEnergyTorrentStart);
  }
  Tutorial().FinishCurrent(GuideTargetType::EnergyTorrent1);
}
