/*
 * Follows the player through the scenes and checks their order, their timing and what each way
 * shows. The fixture writes every exit and entry into `story` as a sign and the number of the
 * StatusType, so "-3 +7" means that Game was left and LoadRoom entered. Hooks are replaced where a
 * test needs a home screen or a world of its own.
 */
#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "engine/scene/Input.h"
#include "testing/GameTest.h"

namespace {

class Scenes : public NotStartedTest {
 protected:
  // Listens before the first frame has passed, so that the story begins with the entry into
  // Loading.
  Scenes() {
    Launch();
    auto& events = EventDispatcher::Instance();
    events.AddEvent<EventExitFsmState>([this](const EventExitFsmState* e) { Tell("-", e->State); });
    events.AddEvent<EventEnterFsmState>([this](const EventEnterFsmState* e) { Tell("+", e->State); });
  }
  void Tell(const char* sign, IFsmState* state) {
    story += sign + std::to_string(static_cast<int>(state->Type())) + " ";
  }
  StatusType Scene() { return SceneFsm::Instance().GetCurrSceneType(); }
  bool ArrivesHome() {
    return PassUntil([this] { return Scene() == StatusType::Home; });
  }

  std::string story;
};

TEST_F(Scenes, TheStartLeadsThroughLoadingAndLoginHome) {
  EXPECT_EQ(Scene(), StatusType::Non);
  EXPECT_TRUE(ArrivesHome());
  EXPECT_EQ(story, "+1 -1 +2 -2 +7 -7 +4 ");
}

TEST_F(Scenes, ChangesComeAtTheEndOfTheFrameInTheOrderOfAsking) {
  GoIn();
  story.clear();
  auto& scenes = SceneFsm::Instance();
  scenes.ChangeState(StatusType::LoadRoom);
  scenes.ChangeState(StatusType::Home);
  // Dropped, because Game is still the current state at the time of asking. LoadRoom gets no
  // arguments and so starts no loading.
  scenes.ChangeState(StatusType::Game);
  EXPECT_EQ(Scene(), StatusType::Game);
  Engine::Step(Pointer::kFrame);
  EXPECT_EQ(std::exchange(story, ""), "-3 +7 -7 +4 ");

  scenes.ChangeState(StatusType::Home);
  Engine::Step(Pointer::kFrame);
  EXPECT_EQ(story, "");
  scenes.ChangeStateForce(StatusType::Home);
  Engine::Step(Pointer::kFrame);
  EXPECT_EQ(story, "-4 +4 ");
}

TEST_F(Scenes, TheWayHomeShowsWhatThePlayerComesFor) {
  std::set<AnimKey> shown;
  auto& home = SceneHooks::Instance().home;
  home.IsShow = [&](AnimKey key) { return shown.contains(key); };
  // Stands in for the home screen: it keeps the set of visible parts and is done at once, so the
  // times below come from the scripts alone.
  home.AnimShow = [&](AnimKey key, bool isShow, bool) {
    if (isShow)
      shown.insert(key);
    else
      shown.erase(key);
    return Task<>();
  };
  SceneHooks::Instance().popups.BackHome = nullptr;
  std::vector<bool> buildPoints;
  EventDispatcher::Instance().AddEventListener(
      EventEnum::SHOW_BUILD_BUBBLE, [&](const BaseEvent& event) { buildPoints.push_back(event.datas.Get<bool>(0)); });
  GoIn();
  buildPoints.clear();

  SceneFsm::Instance().BackHome({DecoOperationType::Buy, 101099});
  // The way home waits 0.5 s: at 0.45 s it still holds the touches, at 0.6 s it has arrived.
  Pass(0.45);
  EXPECT_EQ(Scene(), StatusType::Transition);
  EXPECT_TRUE(InputBlock::Any());
  Pass(0.15);
  EXPECT_EQ(Scene(), StatusType::BackHome);
  EXPECT_FALSE(InputBlock::Any());
  EXPECT_EQ(BackHomeControl::Instance().opType, DecoOperationType::Buy);
  EXPECT_EQ(BackHomeControl::Instance().doit.Get<int>(0), 101099);
  // With a decoration pending only the currency bar comes back and the build bubbles stay away;
  // without one, further down, the whole menu returns.
  EXPECT_EQ(shown, std::set{AnimKey::Main_ResBar});
  EXPECT_EQ(buildPoints, std::vector{false});

  SceneFsm::Instance().TransitionGame();
  Pass(1);
  EXPECT_EQ(Scene(), StatusType::Game);
  SceneFsm::Instance().BackHome();
  Pass(1);
  EXPECT_EQ(Scene(), StatusType::BackHome);
  EXPECT_EQ(BackHomeControl::Instance().opType, DecoOperationType::None);
  EXPECT_EQ(shown, (std::set{AnimKey::Main_ResBar, AnimKey::Main_Group, AnimKey::Main_Bottom}));
  EXPECT_EQ(buildPoints, (std::vector{false, true}));
}

TEST_F(Scenes, ALogoutInTheMiddleOfTheWayGivesTouchesBackAndLeadsIntoTheGameAgain) {
  GoIn();
  SceneFsm::Instance().BackHome();
  // Stops within the 0.5 s wait of the way home, while its task holds the InputBlock.
  Pass(0.2);
  ASSERT_TRUE(InputBlock::Any());
  SceneFsm::Instance().BackToLogin();
  Pass(0.5);
  Press("PlayButton");
  EXPECT_TRUE(ArrivesHome());
  EXPECT_FALSE(InputBlock::Any());
}

TEST_F(Scenes, TheHomeWorldIsEnteredOnceItIsReady) {
  bool ready = false;
  SceneHooks::Instance().world.IsWorldReady = [&] { return ready; };
  // Time before the world is ready doesn't count towards the 0.3 s: after `ready`, 0.25 s are too
  // few and 0.35 s are enough.
  Pass(3);
  EXPECT_EQ(Scene(), StatusType::LoadRoom);
  ready = true;
  Pass(0.25);
  EXPECT_EQ(Scene(), StatusType::LoadRoom);
  Pass(0.1);
  EXPECT_EQ(Scene(), StatusType::Home);
  EXPECT_TRUE(SceneFsm::Instance().ClientLogin);
}

}  // namespace
