#pragma once
// EventBoardWindow is the main window of a BoardActivity, on the template "Activity/BoardWindow". Below the board, one
// button places the items that wait, and gives way to Play when none is left. The window closes when its run is over.
//
// What a deed on the board has won is in the save at once. The window tells of it in scenes, one after the other, each
// followed by the popup of its rewards; board, Play and the close button rest meanwhile.
//   Tell(WatchBucketRise(), rewards);

#include <deque>

#include "activity/EventBoard.h"
#include "activity/kit/BoardActivity.h"
#include "ui/UIWindow.h"

class EventBoardWindow : public UIWindowController {
 public:
  void ClickUIMask() override {}  // a finger that misses the board closes nothing

 protected:
  struct Setup {
    const ComponentType& board;  // an heir of EventBoard
    int nearCell = 0;            // placed items gather around it
    std::string_view helpWindow;
    GuideTargetType newItemGuide = GuideTargetType::None;
  };

  template <class Model> EventBoardWindow(Model& model, Setup setup) : event_(model), queue_(model), setup_(setup) {}

  // An override of these calls them too.
  void PrivateAwake() override;
  void OnCloseWindow(bool destroy) override;
  virtual void Refresh();  // at each change of the model, each second, and when the last scene has ended
  virtual void OnPlay();

  EventBoard& Board() const { return *board_; }
  void Tell(Task<> scene, std::vector<ResData> paid = {});
  bool IsTelling() const { return !scenes_.empty(); }

  Part<Button> play{this, "Root/Button"}, newItem{this, "Root/NewItem"};
  int itemsOnTheirWay = 0;  // the last of the queue, which the button doesn't count yet

 private:
  struct Scene {
    Task<> show;
    std::vector<ResData> paid;
    CurrencyGroupManager::Hold hold;
  };

  Part<Node> boardNode{this, "Root/Board"};
  Part<Button> close{this, "Root/CloseButton"}, help{this, "Root/ButtonHelp"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Image> nextIcon{this, "Root/NewItem/Icon"};
  Part<Text> waitingCount{this, "Root/NewItem/RedPoint/Label"};
  Part<Animator> newItemMotion{this, "Root/NewItem"};

  void ShowButtons();
  void OnNewItem();
  Task<> GiveWayToPlay();
  Task<> PlayScenes();
  void ShowUntoldRewards();

  ActivityEntityBase& event_;
  ItemQueue& queue_;
  const Setup setup_;
  const std::string activityId_ = event_.ActivityId();
  Ref<EventBoard> board_;
  std::deque<Scene> scenes_;  // the first is playing
  bool isGivingWay_ = false;
};
