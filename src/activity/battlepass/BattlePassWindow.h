#pragma once
// BattlePassWindow is the base of the season pass's own windows. One controller serves all editions, and knows from its
// path which one it shows.

#include "activity/battlepass/BattlePassModel.h"
#include "framework/events/EventDispatcher.h"
#include "ui/UIWindow.h"

class BattlePassWindow : public UIWindowController {
 protected:
  BattlePassModel& Model() const { return *model_; }
  const BattlePassEdition& Edition() const { return model_->Edition(); }
  // Until the window is destroyed.
  void Listen(std::string_view event, EventDispatcher::Listener listener) {
    EventDispatcher::Instance().AddEventListener(event, {this, std::move(listener)});
  }

  virtual void Connect() {}            // once, as soon as the edition is known
  virtual void Show(const Args&) = 0;  // at every opening

 private:
  void OnOpenWindow(const Args& args) final {
    if (!model_) {
      model_ = &BattlePassModel::OfWindow(WindowName());
      Connect();
    }
    Show(args);
  }

  Ref<BattlePassModel> model_;
};
