#pragma once
// What all designs share: the clips by which their parts come and go, and the effects that fly about then.

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

namespace BuildingAnimationDefine {
inline constexpr std::string_view NORMAL = "normal", FIRST_BUILD_BUILDING_SUCCESS_ANIMATION = "first_confirm",
                                  REMOVE = "appear", SHOW = "appear";
}

// Libraries of clips in Decoration/Animations/, each loaded when it is first wanted.
class RuntimeAnimatorManager : public Singleton<RuntimeAnimatorManager> {
 public:
  std::shared_ptr<AnimationClips> GetRuntimeAnimator(std::string_view name);  // none for any other name
  std::shared_ptr<AnimationClips> GetCommonAppearAnimator() { return GetRuntimeAnimator("CommonMapAppear"); }
  std::shared_ptr<AnimationClips> GetCommonDisappearAnimator() { return GetRuntimeAnimator("CommonMapDisappear"); }
  std::shared_ptr<AnimationClips> GetCommonClick() { return GetRuntimeAnimator("Common_click"); }

 private:
  std::map<std::string_view, std::shared_ptr<AnimationClips>> loaded_;
};

class RuntimeEffectManager : public Manager<RuntimeEffectManager> {
 public:
  // "vexLeaf01", "vexLeaf02", "vexSmoke", "vexFlower" or "vexClean". It plays on when its place is gone.
  void PlayEffect(const Node& place, std::string_view effectName);
  void PlaySmoke(Vec3 middle, float width);

 private:
  Task<> Play(std::string_view pool, Vec3 position, float scale = 1);
};
