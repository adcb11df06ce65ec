/*
 * Turns what is on the screen into one deed of real touches. Act is the way in: it tries a whim,
 * then a window or a chapter, and at last the board or the home screen. Buttons are judged by
 * their names and pictures, the board through a BoardSense made anew when it is needed. A touch
 * can close the very screen it lands on, so nodes used after one are held as Ref and tested again.
 * Between deeds he remembers his visits to open windows, when he last pressed a tile, and whether
 * he has worked since he was home.
 */
#include "testing/FingerPlayer.h"

#include "activity/ActivityEntry.h"
#include "activity/EventBoard.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "decoration/DecoManager.h"
#include "economy/energy/EnergyModel.h"
#include "economy/energy/EnergyOffer.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Pointer.h"
#include "merge/MergeMainController.h"
#include "merge/bar/MergeDeals.h"
#include "minigame/handgames/HandGames.h"
#include "orders/BaseOrderController.h"
#include "testing/BoardSense.h"
#include "testing/ChapterPlayer.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr double kGlanceSeconds = 0.6;  // in which a window appears
constexpr int kMostDeeds = 80;          // in one window
// The pauses below are counted in moves_, which grows only on the main board. At home they stand
// still.
constexpr int kMovesBetweenClaims = 5;  // at the same tile
constexpr int kMovesBetweenLooks = 60;  // behind the same red point
constexpr int kMovesBetweenHomes = 200, kMovesBetweenBrowsing = 600;
constexpr int kCheapRefill = 20, kSavings = 40;  // diamonds
constexpr Vec2 kCorner{20, 20};
constexpr std::string_view kRewardBox = "Root/TaskList/Viewport/Content/LayoutVertical/RewardBtn";
constexpr std::string_view kFrenzy = "Root/TaskList/EnergyTorrentBtn";
constexpr std::string_view kWayHome = "Root/BottomGroup/BackBtn";

// He knows buttons by parts of their names.
using Words = std::initializer_list<std::string_view>;
// An initializer_list doesn't own its words. These keep theirs for the whole run because each is a
// braced constant at namespace scope; a list returned from a function would be left without them.
const Words kLeaving{"Close", "Later", "NoButton", "Cancel", "Return"};
const Words kTelling{"Help", "Tip", "Mask", "Page", "Above", "keydown"};
const Words kSpending{"Buy", "Vip", "Pay", "Add", "ButtonShop", "ButtonGift"};
const Words kVideos{"Watch", "Ads", "Rv", "Replay"};
const Words kMounds{"Mound"};
const Words kGoingOn{"Play"};
const Words kAvoided{"ButtonSet", "Skip", "Sign", "Corner", "SaveProgress"};  // lead out of the game

// Any part of the name will do, and case counts: "Play" is found in "PlayButton" but not in
// "Replay".
bool IsCalled(const Node& node, Words words) {
  return std::ranges::any_of(words, [&](auto word) { return node.Name().find(word) != std::string::npos; });
}

bool Shows(std::string_view window) { return UIManager::Instance().GetOpenedWindowByPath(window); }
bool IsSeen(const Ref<Node>& node) { return node && node->ActiveInScene(); }

bool HasPicture(const Node& node, std::string_view ending) {
  const auto image = node.Get<Image>();
  return image && image->sprite && image->sprite->name.ends_with(ending);
}

// Yellow buttons ask for money, or for the stars of spare postcards, which are good for nothing else. A slot of the bag
// tells its price.
bool Costs(const Node& button) {
  const auto icon = button.Find("Icon");
  const bool takesStars = icon && HasPicture(*icon, "Star");
  // The star lifts only the verdict of the colour. Such a button still costs something when its
  // name or a visible price says so.
  const bool isYellow = HasPicture(button, "ButtonYellow") && !takesStars;
  return isYellow || IsCalled(button, kSpending) || IsSeen(button.Find("Tip/Currency"));
}

// Whims choose from this list too, so the names in kAvoided are kept from them as well.
std::vector<Button*> ButtonsOf(const Node& node) {
  auto buttons = node.AllBelow<Button>(/*inactiveToo=*/false);
  std::erase_if(buttons, [](Button* button) {
    return !button->Running() || !button->Interactable() || IsCalled(*button->GetNode(), kAvoided);
  });
  return buttons;
}

// Drags the list around a node, by at most a third of its view. False when there is none, or the node is in view.
bool ScrollTowards(const Node& node) {
  const auto list = node.GetInParents<ScrollArea>();
  if (!list || !Pointer::Reaches(list->GetNode())) return false;
  const auto* view = list->Viewport();
  const auto middle = Pointer::Place(view).position;
  const auto away = Pointer::Place(&node).position - middle;
  const auto most = view->Size() * (Screen::PixelsPerUnit() / 3);
  // The finger goes against the way to the node, since the content follows it. With a node 900
  // pixels to the right in a view 600 wide, most.x is 200 and the drag goes 200 to the left. A
  // direction in which the list doesn't scroll stays 0.
  const Vec2 way{list->horizontal ? std::clamp(-away.x, -most.x, most.x) : 0,
                 list->vertical ? std::clamp(-away.y, -most.y, most.y) : 0};
  if (way.Length() < 40) return false;
  const auto before = list->Offset();
  Pointer::Drag(middle, middle + way, 0.1);
  // Ends the coasting, so that the offset compared next is where the list rests. A list that has
  // hardly moved is at its end, and the false stops the drags in Press.
  if (list) list->Stop();
  return list && (list->Offset() - before).Length() > 1;
}

// False when no finger gets there, or it is a button that rests.
bool Press(const Ref<Node>& node) {
  // Bounds the search in a long list: each drag covers a third of the view at most, so 12 of them
  // reach about four views. After that the node counts as out of reach.
  constexpr int kMostDrags = 12;
  for (int drags = 0; drags < kMostDrags && IsSeen(node) && !Pointer::Reaches(node.get()); ++drags)
    if (!ScrollTowards(*node)) break;
  if (!IsSeen(node) || !Pointer::Reaches(node.get())) return false;
  if (const auto button = node->Get<Button>(); button && (button->Resting() || !button->Interactable())) return false;
  Pointer::Press(node);
  return true;
}

Vec2 PlaceOf(const MergeBoard& board, int cell) { return Input::PositionOf(board.mContent(), board.IndexToPos(cell)); }

// The first tap selects a cell, the second works its item.
void Work(const Ref<MergeBoard>& board, int cell) {
  // Worked out before the first tap, so that the second needs nothing from a board which that tap
  // may have closed.
  const auto place = PlaceOf(*board, cell);
  if (board->SelectIndex() != cell) Pointer::Press(place);
  Pointer::Press(place);
}

// Selects a cell, and the next time presses the first of these buttons that the bar offers for it.
void UseTheBar(Node& screen, MergeBoard& board, int cell, Words buttons) {
  // Takes two deeds: this one only selects, and the bar is read on the next call, when the cell is
  // still selected. The caller must therefore come to the same cell again.
  if (board.SelectIndex() != cell) return Pointer::Press(PlaceOf(board, cell));
  const auto bar = screen.Find("Root/BottomGroup/TaskBtn");
  for (auto button : buttons)
    if (Press(bar->Find(button))) return;
}

}  // namespace

// The order matters. Blocked input comes first because no touch would count, and the guide comes
// before other windows because it is followed and not explored. A window of a mini game doesn't
// count as lying over the chapter, so the chapter is asked first, and only when it has nothing to
// do is that window treated like any other.
FingerPlayer::Outcome FingerPlayer::Act() {
  if (InputBlock::Any()) return Waited;
  if (FollowAWhim()) return Dealt;
  auto* window = WindowInTheWay();
  if (window && window->WindowName() == UINameConst::UIGuidePortrait) {
    FollowTheHand();
    return Dealt;
  }
  const bool isOverChapter = window && !window->WindowName().starts_with("MiniGame/");
  if (!isOverChapter && ChapterPlayer::Act()) return Dealt;
  if (window) return DealWith(*window);

  visits_.clear();
  auto& windows = UIManager::Instance();
  auto* board = windows.GetOpenedWindowByPath<MergeMainController>(UINameConst::MergeMain);
  auto* home = windows.GetOpenedWindowByPath(UINameConst::UIMainHome);
  auto& scenes = SceneFsm::Instance();
  // Being open isn't enough: when something lies over the board, Reaches fails and the tap in the
  // corner gets its turn.
  if (board && scenes.GetCurrSceneType() == StatusType::Game && Pointer::Reaches(board->Board().mContent()))
    return PlayOnTheBoard(*board->GetNode(), board->Board());
  if (home && scenes.IsInSceneHome() && !IsMovieShowing()) return PlayAtHome(*home->GetNode());
  Pointer::Press(kCorner);  // a hint that takes any tap
  return Waited;
}

// The highest canvas order wins, not the order of the children; between equals the earlier child
// stays. A window without a button is passed over, since he could do nothing in it.
UIWindow* FingerPlayer::WindowInTheWay() {
  UIWindow* top = nullptr;
  for (auto* node : UIRoot::Instance().WindowParent()->Children()) {
    const auto window = node->ActiveInScene() ? node->Get<UIWindow>() : nullptr;
    if (!window || window->WindowLayer() < UIWindowLayer::Normal || window->WindowLayer() == UIWindowLayer::Waiting)
      continue;
    if (!node->GetBelow<Button>()) continue;
    if (!top || window->GetCanvas().order > top->GetCanvas().order) top = window.get();
  }
  return top;
}

// --- Windows ---

void FingerPlayer::FollowTheHand() {
  auto* step = Tutorial().CurrentConfig();
  if (!step || step->BlockAll) return Pointer::Press(Screen::Size() / 2);
  const auto type = GuideSubSystem::TargetOf(*step);
  const auto target = Tutorial().GetTarget(type);
  const auto goals = Tutorial().GetMoveTarget(type);
  // Drags only when the step has exactly one goal and that still exists. In other cases he taps
  // where the guide's arrow is. The window fetched for it can't be missing, since Act comes here
  // only when the guide is on top.
  if (target && goals.size() == 1 && goals[0]) return Pointer::Drag(target, goals[0]);
  Pointer::Press(WindowInTheWay()->GetItem("Arrow"));
}

FingerPlayer::Outcome FingerPlayer::DealWith(UIWindow& window) {
  const Ref<Node> node = window.GetNode();
  auto& path = window.WindowName();
  if (path == UINameConst::UIStory) return Press(node->Find("Dialog/BottomGroup/ContinueButton")) ? Dealt : Waited;
  if (path == "Pretend/UITestAdvert") return Waited;

  // A window that he has left is new to him the next time; the one below it is not.
  std::erase_if(visits_, [&](auto& visit) {
    const auto isOpen = [&](Node* open) { return open->Id() == visit.first && open->ActiveInScene(); };
    return std::ranges::none_of(UIRoot::Instance().WindowParent()->Children(), isOpen);
  });
  auto& visit = visits_.try_emplace(node->Id(), Visit{.since = Clock::RealTime()}).first->second;
  // The distance is taken without its sign, so a clock that was set back far doesn't keep him
  // waiting until it has caught up.
  if (std::abs(Clock::RealTime() - visit.since) < kGlanceSeconds) return Waited;
  // Counted before the test, so the first 79 deeds may try something, and from the 80th on he only
  // leaves. This gets him out of windows whose buttons never run out.
  ++visit.deeds;
  const bool onlyTells = path.starts_with(UINameConst::UIPopupMergeInformation);  // and leads from item to item
  if (visit.deeds < kMostDeeds && !onlyTells) {
    if (const auto board = node->GetBelow<EventBoard>(); board && Pointer::Reaches(node->Find("Root/Board").get())) {
      // The frame can be reached but not the cells, so something lies over them for now. He waits
      // instead of taking the board for finished.
      if (!Pointer::Reaches(board->mContent())) return Waited;
      const bool hasRoom = !MergeManager::Instance().MergeBoardIsFull(board->boardID());
      if (MergeOrUse(*board)) return Dealt;
      if (const auto waiting = node->Find("Root/NewItem"); hasRoom && IsSeen(waiting))
        return Press(waiting) ? Dealt : Waited;
    }
    if (TryAButton(window, visit)) return Dealt;
  }
  // Tested because a touch above may have destroyed the window, and the reference to it with it.
  if (node) Leave(window);
  return Dealt;
}

// Each button once, in any order, but first a gap of the album that a blank card would fill, and those last that may
// lead out of the window.
bool FingerPlayer::TryAButton(UIWindow& window, Visit& visit) {
  const int grants = UserData::Instance().Grants();
  // A changed count of grants means that the wallet was given something, so a button that did
  // nothing before may work now.
  if (visit.grants != grants) {
    visit.grants = grants;
    visit.tried.clear();
  }
  std::vector<Ref<Node>> buttons;
  for (auto* button : ButtonsOf(*window.GetNode()))
    if (!visit.tried.contains(button->GetNode()->Id()) && IsWorthTrying(*button))
      buttons.emplace_back(button->GetNode());
  std::ranges::shuffle(buttons, dice_);
  // The later partition has the last word, and both keep the shuffled order within their groups.
  // From Play, A, gap, B this one makes A, gap, B, Play, and the next one gap, A, B, Play.
  std::stable_partition(buttons.begin(), buttons.end(), [&](auto& button) {
    return !IsCalled(*button, kGoingOn) && button != window.GetNode()->Find("Root/Button");
  });
  std::stable_partition(buttons.begin(), buttons.end(),
                        [](auto& button) { return IsSeen(button->Find("NotHave/UniversalCard")); });
  for (auto& button : buttons) {
    if (!button) continue;
    // Marked before the press, so a button that no finger reaches isn't tried again either, nor
    // one that he decides against below.
    if (!IsCalled(*button, kMounds)) visit.tried.insert(button->Id());  // a mound is deaf while another breaks
    // Three times out of four he passes over a button that costs something, unless "Pay" is in its
    // name. The dice are rolled only for such buttons.
    const bool thinksBetterOfIt = habits_.spends && Costs(*button) && !IsCalled(*button, {"Pay"}) && Roll(4) > 0;
    if (!thinksBetterOfIt && Press(button)) return true;
  }
  return false;
}

// The first rule that fits decides, so the exceptions stand above Costs: a locked board and cheap
// energy may be bought even by a player who doesn't spend. Moving Costs up would take both from
// him.
bool FingerPlayer::IsWorthTrying(const Button& button) const {
  auto& node = *button.GetNode();
  if (IsCalled(node, kLeaving) || IsCalled(node, kTelling)) return false;
  if (const auto inner = node.Find("Button"); inner && inner->Get<Button>())
    return false;                                         // the card around it only tells
  if (IsCalled(*node.Parent(), {"Locked"})) return true;  // the last board of the pond is worth its diamonds
  if (Shows(UINameConst::UIPopupBuyEnergy) && IsCalled(node, {"BuyButton"})) return MayRefill();
  if (Costs(node)) return habits_.spends;
  if (IsCalled(node, kVideos) && !Shows(UINameConst::UIPopupMail)) return habits_.watchesVideos;
  // He may strike again and again, since mounds aren't marked as tried. The hammers end it, or the
  // limit of deeds.
  if (IsCalled(node, kMounds))
    return IsSeen(node.Find("Normal")) && UserData::Instance().GetRes(ResourceId::Hammer) > 0;
  if (const auto atHand = node.Find("Asked/Possess")) return IsSeen(atHand);  // a cell of the pond
  return true;
}

// By a button for it, else by a tap beside it. Where that doesn't help he takes any button.
void FingerPlayer::Leave(UIWindow& window) {
  // Takes all buttons within reach, also those already tried, because a window may let him go only
  // after one of them is pressed again.
  std::vector<Ref<Node>> buttons;
  for (auto* button : ButtonsOf(*window.GetNode()))
    if (Pointer::Reaches(button->GetNode())) buttons.emplace_back(button->GetNode());
  for (auto& button : buttons)
    if (IsCalled(*button, kLeaving) && Press(button)) return;
  std::erase_if(buttons, [this](auto& button) { return Costs(*button) && !habits_.spends; });
  // Two times out of three he taps the corner even when buttons are left; the third time he takes
  // one at random.
  if (buttons.empty() || Roll(3) > 0) return Pointer::Press(kCorner);
  Press(buttons[static_cast<std::size_t>(Roll(static_cast<int>(buttons.size())))]);
}

// Seldom in a hand game: its X ends it, and nobody gets through one that he leaves again and again.
bool FingerPlayer::FollowAWhim() {
  // Roll gives 0 to 99, so whims of 5 lets 0 to 4 through, 5 deeds in a hundred, and 0 lets none
  // through. In a hand game one in ten of those is left, about 5 in a thousand.
  if (Roll(100) >= habits_.whims) return false;
  if (HandGames::IsPlaying() && Roll(10) > 0) return false;
  auto buttons = ButtonsOf(*UIRoot::Instance().WindowParent());
  std::ranges::shuffle(buttons, dice_);
  const auto found = std::ranges::find_if(buttons, [](Button* button) { return Pointer::Reaches(button->GetNode()); });
  if (found == buttons.end()) return false;
  // The place is kept and not the button, so the second tap, one time in four, lands there even if
  // the first has closed the window.
  const Pointer::Place place((*found)->GetNode());
  Pointer::Press(place);
  if (Roll(4) == 0) Pointer::Press(place);
  return true;
}

// --- The two screens ---

FingerPlayer::Outcome FingerPlayer::PlayOnTheBoard(Node& screen, MergeBoard& board) {
  ++moves_;
  // Empty once the screen is gone. It is tested again after touches that may have closed the
  // board, before the plain reference is used.
  const Ref<MergeBoard> shown = &board;
  if (HandIn()) return Played;
  if (habits_.avoidsFrenzy && EnergyTorrentModel::Instance().IsOpen() && Press(screen.Find(kFrenzy))) return Played;
  const bool mayGoHome = Tutorial().isFinished(109) && Tutorial().CanBackHome();
  const bool isCalledHome = DecoManager::Instance().CanBuyOrGet_Deco() || moves_ - homeAt_ > kMovesBetweenHomes;
  if (!shown) return Waited;
  if (mayGoHome && isCalledHome && Press(screen.Find(kWayHome))) return Played;
  if (LookBehindARedPoint(screen) || !shown) return Played;

  // The chain stops at the first deed. Merging and chests come before selling, so that nothing is
  // sold while the board can still be cleared by play, and tapping a generator comes last because
  // it fills cells.
  const bool hasWorked = MergeOrUse(board) || OpenAChest(screen, board) || MakeRoom(screen, board) ||
                         (!MergeManager::Instance().MergeBoardIsFull(kMain) && Press(screen.Find(kRewardBox))) ||
                         (shown && Produce(board));
  if (hasWorked) {
    hasWorkedSinceHome_ = true;
    return Played;
  }
  // Idle tells the caller that only time will help, so he doesn't report it while an order area is
  // current or the reward button rests.
  if (!shown || BaseOrderController::Instance()->CurrentArea()) return Waited;
  if (screen.Find(kRewardBox)->Get<Button>()->Resting()) return Waited;
  // Idle needs a round trip that brought no work: PlayAtHome clears the flag, and the deeds above
  // set it again. Without it he would walk between the two screens for ever. Where he may not go
  // home, he is idle at once.
  if (!mayGoHome || !hasWorkedSinceHome_) return Idle;
  lookedAt_.clear();  // a last round before he leaves
  return Press(screen.Find(kWayHome)) ? Played : Waited;
}

// The panels are asked from the innermost outwards: choosing the furniture, then starting the
// repair, then the way to it. A step whose button can't be pressed yet gives Waited, and the next
// call asks again from the top.
FingerPlayer::Outcome FingerPlayer::PlayAtHome(Node& screen) {
  homeAt_ = moves_;
  hasWorkedSinceHome_ = false;
  const auto press = [&](std::string_view path) { return Press(screen.Find(path)) ? Played : Waited; };
  auto& panels = AnimControlManager::Instance();
  if (panels.IsShow(AnimKey::Der_Select))
    return press("Root/Views/UIDecorationMain/SelectUI/SelectFurnituresGroup/Buttons/SureSelectButton");
  const bool canBuild = DecoManager::Instance().CanBuyOrGet_Deco();
  if (panels.IsShow(AnimKey::Der_BuyNode) && canBuild)
    return press("Root/Views/UIDecorationMain/RenovationTask/ButtonGroup/StartButton");
  if (panels.IsShow(AnimKey::Der_BuyNode)) {
    Pointer::Press(Screen::Size() * 0.75f);
    return Played;
  }
  if (canBuild) {
    const auto bubble = Tutorial().GetTarget(GuideTargetType::TouchBubble);
    // Press takes an empty target for unseen and returns false, so without a bubble he uses the
    // button at the bottom.
    return Press(bubble) ? Played : press("Root/BottomGroup/Middle/Decoration");
  }
  return LookBehindARedPoint(screen) ? Played : press("Root/BottomGroup/Middle/Play");
}

// And presses the button of a tile that has something to claim.
bool FingerPlayer::LookBehindARedPoint(Node& screen) {
  for (auto* button : ButtonsOf(screen)) {
    const Ref<Node> node = button->GetNode();
    const bool claims = node->Name() == "Button" && node->Parent()->Get<Button>();
    const bool isRed =
        IsSeen(node->FindDeep("RedPoint")) && !IsCalled(*node, {"RewardBtn", "Decoration", "ButtonOpen"});
    const bool isBrowsed = habits_.browses && node->Get<ActivityEntry>() && node->GetInParents<BaseOrderController>();
    if (!claims && !isRed && !isBrowsed) continue;
    // Made of names and not of ids, so it still fits when the tile is built anew. Tiles with equal
    // names share one pause.
    const auto key = node->Parent()->Name() + "/" + node->Name();
    int pause = isRed ? kMovesBetweenLooks : kMovesBetweenBrowsing;
    if (claims) pause = kMovesBetweenClaims;
    // A red point pressed at move 100 is pressed again from move 160 on, a claim from move 105. At
    // home moves_ doesn't change, so a button gets one press per stay, and that is what lets him
    // go on to Play.
    if (lookedAt_.contains(key) && moves_ - lookedAt_[key] < pause) continue;
    // Noted even if the press fails, else a button out of reach would take every deed.
    lookedAt_[key] = moves_;
    Press(node);
    return true;
  }
  return false;
}

// Only the first finished card is tried. When its button can't be pressed, the false lets him do
// something else meanwhile.
bool FingerPlayer::HandIn() {
  for (auto* card : BaseOrderController::Instance()->Cards())
    if (card->IsComplteTask() && card->GetState() == BaseOrderArea::State::Waiting) return Press(card->Find("Button"));
  return false;
}

// Reads the board by its own id, so it serves the event boards as well as the main one. Merging
// goes before sweeping webs, and both before using items.
bool FingerPlayer::MergeOrUse(MergeBoard& board) {
  const BoardSense sense(board.boardID());
  const auto pair = sense.PairToMerge();
  if (const auto move = pair ? pair : sense.WebToSweep()) {
    Pointer::Drag(PlaceOf(board, move->from), PlaceOf(board, move->to), 0.05);
    return true;
  }
  for (int cell = 0; cell < sense.Cells(); ++cell) {
    if (!sense.IsWorthUsing(cell)) continue;
    Work(&board, cell);
    return true;
  }
  return false;
}

bool FingerPlayer::OpenAChest(Node& screen, MergeBoard& board) {
  const BoardSense sense(kMain);
  auto& boards = MergeManager::Instance();
  for (int cell = 0; cell < sense.Cells(); ++cell) {
    auto* item = sense.OpenAt(cell);
    if (!item) continue;
    // A chest that offers a choice is worked even on a full board. A plain box needs an empty cell
    // and must not be recharging.
    const bool offersChoice = MergeConfigManager::Instance().GetChoiceChest(item->Id);
    const bool gives = item->Type == MergeItemType::box && !boards.IsActiveItem(cell, kMain) &&
                       !MergeRules(kMain).IsInProductCD(cell) && !boards.MergeBoardIsFull(kMain);
    // Asked first, because starting a chest goes through the bar and takes two deeds, while the
    // other kinds are worked on their cell.
    if (MergeDeals(kMain).CanStart(cell))
      UseTheBar(screen, board, cell, {"TimeBtn"});
    else if (gives || offersChoice)
      Work(&board, cell);
    else
      continue;
    return true;
  }
  return false;
}

bool FingerPlayer::MakeRoom(Node& screen, MergeBoard& board) {
  // Sells only when no cell is free, and -1 also stands for a full board with nothing to sell.
  const int cell = MergeManager::Instance().MergeBoardIsFull(kMain) ? BoardSense(kMain).CellToSell() : -1;
  if (cell < 0) return false;
  UseTheBar(screen, board, cell, {"SellBtn", "DestroyBtn"});
  return true;
}

bool FingerPlayer::Produce(MergeBoard& board) const {
  auto& energy = EnergyModel::Instance();
  // A tap costs the multiplier, so with 3 energy and a multiplier of 4 he counts as having none.
  const bool hasEnergy =
      energy.IsEnergyUnlimited() || energy.EnergyNumber() >= EnergyTorrentModel::Instance().GetMultiply();
  const bool mayTap = hasEnergy || MayRefill();  // a tap without energy opens its shop
  if (!mayTap || MergeManager::Instance().MergeBoardIsFull(kMain)) return false;
  const BoardSense sense(kMain);
  // Generators for events go in front of those for orders. A negative entry means that nothing
  // gives the item; it is skipped here, since other generators may still be of use.
  auto generators = habits_.collects ? sense.GeneratorsForEvents() : std::vector<int>();
  std::ranges::copy(sense.GeneratorsForOrders(), std::back_inserter(generators));
  for (int generator : generators) {
    if (generator < 0 || MergeRules(kMain).IsInProductCD(generator)) continue;
    Work(&board, generator);
    return true;
  }
  return false;
}

// The savings must be left after the purchase: a refill for 20 diamonds needs 60 in the purse, and
// one for 21 is refused however rich he is. Without an offer today the answer is no.
bool FingerPlayer::MayRefill() const {
  const auto offer = habits_.refills ? EnergyOffer::Today() : std::nullopt;
  return offer && offer->price <= kCheapRefill &&
         UserData::Instance().CanAfford(ResourceId::Diamond, offer->price + kSavings);
}
