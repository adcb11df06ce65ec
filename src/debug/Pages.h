#pragma once
// The pages of the debug panel, but for the inspector. They are laid out inside ImGuiSheet::Compose.

#include "engine/draw/Camera.h"

// All rows of DebugRows under their categories. A command that closes the panel does so before it runs.
void ComposeOptions(const Callback<void()>& closePanel);

// The player, the network, the versions of the save and of the game, products and ads, a line each.
std::string StateText();

// ShowFPS measures the frame rate once a second. Its text is hidden at every start.
class ShowFPS {
 public:
  void Measure(float seconds);
  void Toggle();
  bool IsShown() const { return isShown_; }
  std::string Text() const;

 private:
  bool isShown_ = false;
  int frames_ = 30;  // so that the first frame has a rate
  float seconds_ = 1, rate_ = 0;
};

// CameraPage moves and turns the main camera while a button is held, and puts it back when the page is left.
class CameraPage {
 public:
  void Compose();
  void Exit();
  bool IsEntered() const { return isEntered_; }

 private:
  void Enter();

  bool isEntered_ = false;
  Ref<Camera> camera_;
  bool wasActive_ = false, wasEnabled_ = false;
  Vec3 position_;
  Quat rotation_;
};
