#pragma once
// NpcManager keeps Wren, Barnaby, the dog and the street car where the player looks: at the building point nearest to
// the middle of the screen that has places for them. Movies borrow them.

#include "framework/Hook.h"
#include "story/Villager.h"

namespace EventEnum {
inline constexpr std::string_view MINIGAME_FIRST_CHAPTER_FINISHED = "MINIGAME_FIRST_CHAPTER_FINISHED";
}

class NpcManager : public Manager<NpcManager> {
 public:
  void OnLoad();  // nobody is seen until UpdateNpc finds a point
  void UnLoad();
  void UpdateNpc();

  Ref<Villager> GetNpc(NpcType type) const { return npcs_.at(static_cast<std::size_t>(type)); }
  void SetPause(NpcType type, bool isPause) const;
  void SetNpcStatus(NpcType type, bool isShown) const;  // who is hidden rests

  Hook<bool()> hasOldChief;  // the chapters know

 protected:
  void Awake() override;

 private:
  void Create(NpcType type);
  void OnChangeChief();
  void SwitchStatus() const;

  std::array<Ref<Villager>, static_cast<std::size_t>(NpcType::Count)> npcs_;
  const Decoration::NpcNode* node_ = nullptr;  // whose places they have taken
};
