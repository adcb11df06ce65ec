#pragma once
// MergeClickTips is the bar under the main board. It tells about the selected item and offers what can be done with it
// now. Refresh shows the cell as it is: after every selection, every deal and every second.

#include "engine/core/Json.h"
#include "engine/ui/Controls.h"
#include "merge/bar/MergeDeals.h"
#include "ui/Cells.h"

class MergeBoard;
class MergeBoardItem;
struct BaseEvent;

class MergeClickTips : public View {
 public:
  static void PayVideoLate(const Json& subject);

 private:
  static constexpr int kBoard = MergeBoardEnum::Main;

  void PrivateAwake() override;
  void Start() override;
  void Update() override;
  void OnPause(bool paused) override;
  void BindVideo(const Ref<Button>& button, std::string_view placement, bool isForBubble);
  void RegisterGuideTargets();
  void OnSelectGrid(const BaseEvent& event);

  // --- Showing ---
  void Refresh();
  void RefreshTexts(const MergeItem* row);
  void RefreshButtons(const MergeItem* row);
  void RefreshFoods(const MergeItem* row);
  void ShowTitle(const MergeItem& row);
  std::string Hint(const MergeItem& row) const;

  // --- Doing ---
  bool HasJustActed() const;
  void OnClickTipsBtn();
  void OnClickSpeed();
  void OnClickTime();
  void ShowDone(Deal::Kind kind);
  void Thumbtack();
  void OnClickSell();
  void SellItem();
  void UndoOperate();
  void Ask(std::string_view window, void (MergeClickTips::*deed)());

  MergeManager::ItemPtr Selected() const { return boards_.GetBoardItem(index_, kBoard); }
  const MergeItem* Row() const;
  MergeBoard& Board() const;
  Ref<MergeBoardItem> SelectedView() const;

  Part<Node> frenzy{this, "EnergyBG"};
  Part<Button> tips{this, "TipBtn"};
  Part<Text> title{this, "TextGroup/Title/TitleText"};
  Part<Text> content{this, "TextGroup/ContentText"};
  Part<Node> clock{this, "TextGroup/CdGroup"};
  Part<Text> clockLabel{this, "TextGroup/CdGroup/Text"};
  Part<Text> clockTime{this, "TextGroup/CdGroup/CdText"};
  Part<Node> uses{this, "ExplainGroup"};
  Part<Text> usesCount{this, "ExplainGroup/NumText"};
  Part<Node> foodGroup{this, "FoodGroup"};
  Cells<Node> foods{this, "FoodGroup/ItemGroup"};
  Part<Button> thumbtack{this, "ThumbtackBtn"};
  Part<Button> clockVideo{this, "Rv1"};
  Part<Node> videoIcon{this, "Rv1/Icon"};
  Part<Text> videoCount{this, "Rv1/VideoText"};
  Part<Button> bubbleVideo{this, "Rv2"};
  Part<Button> sell{this, "SellBtn"};
  Part<Text> sellPrice{this, "SellBtn/Text"};
  Part<Button> discard{this, "DestroyBtn"};
  Part<Button> start{this, "TimeBtn"};
  Part<Text> startTime{this, "TimeBtn/Text"};
  Part<Button> speed{this, "SpeedBtn"};
  Part<Text> speedLabel{this, "SpeedBtn/SpeedUpText"};
  Part<Text> speedPrice{this, "SpeedBtn/Text"};
  Part<Button> undo{this, "UndoBtn"};

  MergeManager& boards_ = MergeManager::Instance();
  MergeDeals deals_{kBoard};
  int index_ = -1, id_ = -1;
  Deal deal_;                 // as it is shown
  bool isFree_ = false;       // the tutorial pays
  std::optional<Sale> sale_;  // the last one, until something is selected
  double actedAt_ = -1;       // game time
};
