#pragma once
// AnimControlManager slides the groups of the home screen in and out, each under its key. Callers name the key and the
// state that they want.
//   AnimControlManager::Instance().AnimShow(AnimKey::Main_Bottom, /*isShow=*/false, /*isImmediately=*/false, &GoOn);
// A continuation runs exactly once: when the move is over or replaced, and at once when there is nothing to move.

#include "app/SceneHooks.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"

struct AnimStruct {
  Ref<Node> animGameObj;
  float moveTime = 0.3f;
  Vec2 initPositon, endPosition;  // anchored, shown and hidden
  bool isShow = true;
  bool isAnimator = false;  // plays "appear" and "disappear" instead of moving
};

class AnimControlManager : public Manager<AnimControlManager> {
 public:
  // The first group of a key keeps it for as long as it lives. Every group begins shown. None without a node.
  AnimStruct* InitAnimControl(AnimKey key, Ref<Node> group, bool isAnimator = false, float moveTime = 0.3f);
  void AnimShow(AnimKey key, bool isShow, bool isImmediately = false, Callback<void()> endCall = {});
  Task<> AnimShowAsync(AnimKey key, bool isShow, bool isImmediately = false);
  bool IsShow(AnimKey key) const;

  void RemoveAnim(AnimKey key);
  void Destory();  // forgets every key

 private:
  struct Group : AnimStruct {
    TaskHandle move;
  };
  static Task<> Move(AnimStruct group);
  static void Jump(const AnimStruct& group);
  static Task<> CallAfter(TaskHandle move, Callback<void()> endCall);

  std::map<AnimKey, Group> groups_;
};
