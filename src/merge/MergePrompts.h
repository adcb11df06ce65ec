#pragma once
// What the board says without a window of its own: short texts and a pointer at a place, and small effects.
//   MergePromptManager::Instance().ShowTextPrompt("UI_board_full", cell->Position());

#include "framework/pool/GamePool.h"
#include "ui/UIWindow.h"

// A text that pops up and goes by itself.
class MergeBoardFullController : public UIWindowController {
 public:
  void PlayAnim(const std::string& content, Callback<void()> endCall);

 protected:
  void PrivateAwake() override { isPlayDefaultAudio = false; }

 private:
  Part<Text> text{this, "Text"};
  Part<Animator> animator{this, "", Optional};
};

// A hand that points at something until it is taken back.
class MergeResourceController : public UIWindowController {
 protected:
  void PrivateAwake() override { isPlayDefaultAudio = false; }
};

class MergePromptManager : public Manager<MergePromptManager> {
 public:
  void ShowTextPrompt(std::string_view key, const Vec3& position, float scale = 1);

  MergeResourceController* ShowPrompt(const Vec3& position, float scale = 1, Node* parent = nullptr);
  void HidePrompt();
};

class MergeEffectManager : public Singleton<MergeEffectManager> {
 public:
  // Shows a pooled effect at a place of a parent. None when there is no such effect.
  Ref<Node> Play(std::string_view pool, Ref<Node> parent, const Vec3& localPosition, double seconds = 1);
  // Something was put down with a puff.
  Ref<Node> PlayBombEffect(Ref<Node> parent, const Vec3& localPosition = {}) {
    return Play(ObjectPoolName::CommonOpen, parent, localPosition);
  }
};

// FocusLogic frames the selected cell, in grey at the end of a chain.
class FocusLogic : public View {
 public:
  void Focus(const Vec3& localPosition, bool isMax);
  void Hide() { GetNode()->SetActive(false); }

 private:
  Part<Node> styleNormal{this, "Style"};
  Part<Node> styleGray{this, "StyleGray"};
  Part<Animator> animator{this, ""};
};
