#pragma once
// AutoPopUIManager shows the windows that are due, one after another, at four moments. The order of each moment stands
// in one table, by name; a feature adds the test for its name. Names that no order has follow the others at home.
//   AutoPopUIManager::Instance().Add("WellModel.CanShowUI", {&well, &WellModel::CanShowUI}, {"Well/UIWell"});
// A test opens its window itself and answers true, or changes nothing and answers false. A step of the tutorial ends
// every walk, and leaving for the board ends those of the home screen.

#include "framework/Hook.h"

enum class AutoType { Login, EnterGame, LevelUp, BackHome };

class AutoPopUIManager : public Manager<AutoPopUIManager> {
 public:
  using Windows = std::vector<std::string_view>;  // a popup counts as open while any of them is
  using Paths = std::vector<std::string>;

  void Add(std::string_view name, Callback<bool()> test, const Windows& windows);
  // For a popup whose windows are known only when it opens: the test answers with them, or with nothing.
  void Add(std::string_view name, Callback<std::optional<Paths>()> test);
  // Walks the moment's list and then calls the action. A later walk takes the place of this one and of its action.
  Task<> AutoPopUILogic(AutoType type, Callback<void()> action = {});
  // A popup that is shown once, as soon as no other is: between those of a walk, or by itself.
  void PopCustomUI(Callback<void()> open, const Windows& windows);
  void Clear();  // ends what is under way and forgets what waits

 private:
  using PopUp = Callback<std::optional<Paths>()>;

  Task<> Walk(AutoType type, Callback<void()> action);
  Task<> ShowCustomPopUps();
  Task<> UntilClosed();
  bool Open(const PopUp& popUp);

  std::map<std::string, PopUp, std::less<>> popUps_;
  Paths withoutPlace_;  // names that no order has
  std::deque<PopUp> custom_;
  Paths open_;  // of the popup that was shown last
  TaskHandle running_;
};
