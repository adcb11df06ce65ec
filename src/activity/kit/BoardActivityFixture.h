#pragma once
// What tests of the events with a board of their own do there.
//   class WellTest : public OnOwnBoard<Playing<GameTest>, WellModel> {};

#include "activity/ActivityFixture.h"

template <class Test, class EventModel> class OnOwnBoard : public Test {
 protected:
  static EventModel& Model() { return EventModel::Instance(); }
  static MergeManager& Boards() { return MergeManager::Instance(); }
  static int ItemAt(int cell) { return Boards().GetBoardItem(cell, Model().BoardId())->id; }
  static void Put(int cell, int item) {
    Boards().SetBoardItem(cell, item, MergeItemStatus::open, RefreshItemSource::notDeal, Model().BoardId());
  }
  static void FillBoard(int item) {
    for (int cell = 0; cell < Boards().GetBoardCount(Model().BoardId()); ++cell) Put(cell, item);
  }

  // The shipped tables of a document, with other rows in some of them.
  static std::string TablesWith(std::string_view document, const std::map<std::string, std::string>& tables) {
    auto text = LoadAsset<TextAsset>(document)->text;
    for (auto& [key, rows] : tables) {
      const auto name = '"' + key + '"';
      text.insert(text.find(name + ':') + name.size(), ": [" + rows + "], \"shipped " + key + '"');
    }
    return text;
  }

  void OpenBoard() {
    this->Open(Model().Info().mainWindow);
    this->Pass(0.6);
  }
  bool ShowsBoard() const { return this->Shows(Model().Info().mainWindow); }
  void Merge(int from, int to) {
    this->Drag(Format("cell {0}", {from}), Format("cell {0}", {to}));
    this->Pass(0.1);
  }
  // Selects the item, and uses it.
  void Use(int cell) {
    for (int tap = 0; tap < 2; ++tap) {
      this->Press(Format("cell {0}", {cell}));
      this->Pass(0.1);
    }
  }
  bool AwaitWindow(std::string_view path) {
    const bool isOpen = this->PassUntil([=, this] { return this->Shows(path); });
    this->Pass(1);
    return isOpen;
  }

  void FollowTheHand() {
    const auto target = GuideTargetType::MergeItem;
    Pointer::Drag(Tutorial().GetTarget(target).get(), Tutorial().GetMoveTarget(target).at(0).get());
    this->Pass(0.2);
  }
};
