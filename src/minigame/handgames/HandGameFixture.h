#pragma once
// For tests of hand games: a player at home starts a shipped level, or one that the test writes.

#include "app/SceneHooks.h"
#include "config/tables/MiniGameConfigManager.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Input.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/time/CoroutineManager.h"
#include "minigame/handgames/ASMRSys.h"
#include "testing/GameTest.h"
#include "testing/HandGamePlayer.h"

class HandGameTest : public GameTest {
 protected:
  static constexpr int kWritten = 1;  // the id of the level that a test writes; its ResName is "Test"
  static constexpr double kLoaded = 0.55, kCurtainGone = 2, kIntroOver = 3.6;  // seconds from the start

  HandGameTest() {
    GoHome();
    SceneHooks::Instance().home.HideUI(HomeMove::Whole);
  }
  ~HandGameTest() override { playing.Stop(); }

  void Play(int levelId, HandGames::Options options = {}) {
    won.reset();
    playing = Tasks::Start(&CoroutineManager::Instance(), Await(levelId, options));
  }
  // Won or not, once the lights have gone down.
  std::optional<bool> Outcome() {
    Pass(0.4);
    return won;
  }
  void PlayToTheEnd() {
    for (int deed = 0; deed < 300 && !won; ++deed) HandGamePlayer::Act();
  }

  // The tables that the document leaves out are empty.
  void WriteLevel(std::string_view tables, std::string_view scene) {
    auto& config = MiniGameConfigManager::Instance();
    const auto written = Json::Parse(tables);
    Json::Object document;
    for (auto* table : config.Tables()) document.emplace_back(table->key, Json::List(written[table->key].Elements()));
    config.InitConfig(Json(document).Write());
    if (!scene.empty()) Provide("MiniGame/ASMR/Levels/Test/Prefabs/Test", ParseTemplate(scene, "Test.xml"));
  }

  // A thing of the level by its name.
  Node* Thing(std::string_view name) const { return &*Find("HandGame")->FindDeep(name); }
  static Vec2 PixelsAt(Vec2 place) { return Camera::Main()->ToScreen(Engine::Find("HandGame")->ToWorld(place)); }
  std::string Percent() const { return Find("Root/ScheduleBG/Title")->Get<Text>()->text; }
  float Fill() const { return Find("Root/Content/Progress")->Get<Image>()->amount; }
  // Those that are finished as "done", the one at hand with its numbers, the others as "-".
  std::string Cells() const {
    std::string cells;
    for (auto* cell : Find("Root/Content")->Children()) {
      if (!cell->Active() || !cell->Find("Image1")) continue;
      if (cell->Find("Image1")->Active()) cells += "done ";
      if (cell->Find("Image2")->Active()) cells += cell->Find("Image2/Title1")->Get<Text>()->text + " ";
      if (cell->Find("Image3")->Active()) cells += "- ";
    }
    return cells;
  }
  Json Entry(int levelId) const { return Saved("StoragePlot.aSMRLevelStorage." + std::to_string(levelId)); }

  std::optional<bool> won;  // none while it is played
  TaskHandle playing;

 private:
  Task<> Await(int levelId, HandGames::Options options) { won = co_await HandGames::Play(levelId, options); }
};
