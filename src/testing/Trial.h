#pragma once
// Trial plays the game without a window, as a person would: it presses, drags, lets time pass, closes the game and
// starts it again, and looks at what the player and the save would show. Tests, scripts and benchmarks share it.
//   Trial trial;
//   trial.Open("Home/UIPopupSet");
//   trial.Press("Root/ButtonClose");
//   trial.Pass(0.8);
//   trial.Screenshot("closed.png");
// Each trial has a phone of its own: an empty folder, English, no network, and a calendar that moves with the frames.
// What can't be done throws std::runtime_error.

#include "engine/core/Args.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"
#include "engine/io/Device.h"
#include "engine/scene/Pointer.h"

class UIWindow;

class Trial : protected AssetSource {
 public:
  enum Player {
    Settled,   // has a new save, but no tutorial, story or popup waits for them; a start leads them to the board
    Newcomer,  // has just installed the game, and meets all that a first start brings
  };
  enum Beginning { Started, NotStarted };
  explicit Trial(Player player = Settled, Beginning beginning = Started);
  ~Trial() override;
  Trial(const Trial&) = delete;

  // --- The game's life ---
  void Launch();         // before its first frame
  virtual void Start();  // and on through loading and login, until the player can play
  void GoIn();           // the same from the consent or the login window
  virtual void End();    // as a player closes it
  void Restart();
  void Kill();  // the process dies, so that what was not on disk is gone; then it starts again
  // For a death in the middle of a frame: the next Kill goes back to what the disk holds now.
  void KeepDisk();
  void GoHome();
  void GoToBoard();

  // --- Time ---
  void Pass(double seconds);        // at 60 frames a second
  void Skip(std::int64_t seconds);  // of the calendar, without a frame
  // Whether it came true within the seconds.
  bool PassUntil(const Callback<bool()>& condition, double seconds = 10);
  void SetClock(const CalendarTime& local);

  // --- The phone ---
  void SetScreen(Vec2 pixels);
  // Pixels that the phone keeps for itself. The game starts again, since a phone has them from the start.
  void SetNotch(float top, float bottom = 0);
  void SetLanguage(std::string_view locale);
  // Closes the game and starts it on another phone, which has its own files and id. The first phone has no name.
  void SwitchPhone(std::string_view name);
  void UseStandIns();  // from the next start on they play its store, videos and sign-in, as with ./play
  // An asset that lies over the game's own, in this and every later start.
  void Provide(std::string_view path, std::shared_ptr<Asset> asset);
  void Write(std::string_view path, std::string text);

  // --- Playing ---
  UIWindow* Open(std::string_view window, const Args& args = {});
  bool Shows(std::string_view window) const;
  // A node by its path in the topmost window that has it, or from the top of the scene.
  Node* Find(std::string_view path) const;
  // The middle of such a node or of "cell 31" of the merge board, or pixels from the lower left: "384,600".
  Pointer::Place At(std::string_view path) const;
  void Press(std::string_view path) { Pointer::Press(At(path)); }
  void Drag(std::string_view from, std::string_view to) { Pointer::Drag(At(from), At(to)); }
  void FingerDown(std::string_view path) { Pointer::Down(At(path)); }
  void MoveFinger(std::string_view to, double seconds = 0.2) { Pointer::MoveTo(At(to), seconds); }
  void FingerUp() { Pointer::Up(); }
  void Type(const std::string& text);  // into the field that was pressed last
  void PutItem(int cell, int item);    // in the open, on the main board; -1 empties the cell

  // A run of a live event, such as "COIN_COLLECT", without a server. It is there again after each start, and the player
  // is lifted to its level. `config` are its own tables.
  void StartEvent(std::string_view type, double hoursGone = 24, double hoursLeft = 72, std::string config = {});

  // Runs a command of the debug panel, or gives one of its values a text, without the panel.
  void Option(std::string_view category, std::string_view name, std::string_view text = {});

  // --- Looking ---
  void Screenshot(const std::string& file);
  // One file with several pictures side by side in half the size, while time passes between them.
  void ScreenshotRow(const std::string& file, int count, double secondsApart);
  std::string Sounds() const;  // those that play now, the oldest first: "sfx_bag sfx_coin"
  // A value of the save by its path, such as "StorageHome.level" or "StorageMerge.mergeBoards.0.items.31".
  Json Saved(std::string_view path) const;

 protected:
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override;
  bool Has(std::string_view path, std::string_view kind) override;

 private:
  void Await(const Callback<bool()>& condition, const char* what);
  std::string KeptDisk() const { return folder_ + ".killed"; }
  void OpenPreferences() const;
  void ShowNotch() const;

  const Player player_;
  const Device machine_ = Device::Get();
  const std::string firstFolder_;
  std::string folder_ = firstFolder_;  // of the phone in hand
  float notch_ = 0, chin_ = 0;
  Event<> startEvents_;
  std::map<std::string, std::shared_ptr<Asset>> provided_;
};
