/*
 * Runs the game on clips of silence and judges what would be heard by the state of each Audio: its
 * fade, whether it plays or is paused, and whether it is still there. The fixture provides the
 * clips by path and then starts the game; a test plays by name through Play() or by clip through
 * Player() and lets time go by with Pass. The times are set around the default fades of 1 second,
 * so 0.5 falls in the middle of one and 1.1 just after it.
 */
#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "app/audio/AudioPlayer.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "testing/GameTest.h"

namespace {

std::shared_ptr<AudioClip> Clip(double seconds) {
  auto clip = std::make_shared<AudioClip>();
  clip->samples.resize(static_cast<std::size_t>(seconds * clip->rate));
  return clip;
}

class Listening : public NotStartedTest {
 protected:
  Listening() {
    Provide("Audios/BGM/garden", Clip(60));
    Provide("Audios/BGM/party", Clip(60));
    Provide("Audios/Sounds/pop", Clip(0.5));
    Provide("Audios/Story/door", Clip(1));
    Start();
  }
  // What a source sounds like, 0 when it is silent or gone.
  float Loudness(int id) {
    auto* audio = Player().GetAudio(id);
    // Volume is the fade alone, without the global volumes. A paused Audio counts as silent once
    // an Update has seen its source paused.
    return audio && audio->Playing() ? audio->Volume() : 0;
  }
  Audio::AudioManager& Player() { return Audio::AudioManager::Instance(); }
  AudioManager& Play() { return AudioManager::Instance(); }
};

TEST_F(Listening, AClipThatWasFadingOutCanBePlayedAgain) {
  const auto clip = Clip(60);
  const int id = Player().PlayMusic(clip);
  Player().GetAudio(*clip)->SetVolume(0, 1, 0.8f);
  Pass(0.5);
  EXPECT_NEAR(Loudness(id), 0.4, 0.02);
  // This only begins a fade from 0.4, so the Audio is still there to be played again.
  Player().StopAll();
  Player().GetAudio(id)->Play(0.6f);
  Pass(2);
  EXPECT_FLOAT_EQ(Loudness(id), 0.6f);
  // About 2 and not 2.5, because Play began the clip anew.
  EXPECT_NEAR(Player().GetAudio(id)->Position(), 2, 0.05);
}

TEST_F(Listening, MusicFadesIntoTheNext) {
  EXPECT_TRUE(Player().AnyMusicPlaying()) << "the game begins with its own";
  const int garden = Play().PlayMusic("garden", true).id;
  Pass(1.1);
  EXPECT_EQ(Loudness(garden), 1);
  const int party = Play().PlayMusic("party", true).id;
  Pass(0.5);
  EXPECT_NEAR(Loudness(garden), 0.5, 0.03);
  EXPECT_NEAR(Loudness(party), 0.5, 0.03);
  Pass(0.6);
  EXPECT_EQ(Player().GetAudio(garden), nullptr);
  EXPECT_EQ(Loudness(party), 1);
}

TEST_F(Listening, EachScreensMusicGoesOnWhereItStopped) {
  auto playing = [this] {
    // By then the piece before has faded out and its source is destroyed, which leaves one.
    Pass(1.1);
    const auto sources = Player().GetNode()->AllBelow<AudioSource>();
    EXPECT_EQ(sources.size(), 1u);
    return std::pair(sources.at(0)->clip->name, sources.at(0)->Position());
  };
  Pass(3);
  const auto [board, stoppedAt] = playing();
  GoHome();
  // If this time counted, the position at the end would miss by more than the 1 second allowed.
  Pass(5);
  EXPECT_NE(playing().first, board);
  GoToBoard();
  const auto [again, position] = playing();
  EXPECT_EQ(again, board);
  EXPECT_NEAR(position, stoppedAt + 3, 1) << "the fades and the way home, but not the time there";
}

TEST_F(Listening, TheSwitchesHoldForWhatPlaysAndForWhatComes) {
  SettingManager::Instance().SetMusicClose(true);
  const int music = Play().PlayMusic("garden", true).id;
  Pass(1);
  EXPECT_EQ(Loudness(music), 0);
  SettingManager::Instance().SetMusicClose(false);
  // This is enough because the fade-in ran on while the music was paused.
  Pass(0.1);
  EXPECT_GT(Loudness(music), 0);

  // A loop doesn't end by itself, so only the switch can explain that it is gone below.
  const int sound = Play().PlaySound("pop", true).id;
  SettingManager::Instance().SetSoundClose(true);
  Pass(0.1);
  EXPECT_EQ(Player().GetAudio(sound), nullptr);
  EXPECT_EQ(Play().PlaySound("pop").id, -1);
  EXPECT_EQ(WrenlyNativeBridge::PlaySound("pop", false), -1);

  // Both switches must come back as they were left: sounds off, music on.
  Restart();
  EXPECT_TRUE(Player().SoundClose());
  EXPECT_FALSE(Player().MusicClose());
}

TEST_F(Listening, MusicRestsWhileTheGameIsAway) {
  const int music = Play().PlayMusic("garden", true).id;
  Pass(0.1);
  Engine::Pause(true);
  EXPECT_TRUE(Player().GetAudio(music)->Paused());
  Engine::Pause(false);
  EXPECT_FALSE(Player().GetAudio(music)->Paused());
}

TEST_F(Listening, MusicOutlastsASilenceThatEndsWhileTheGameIsAway) {
  const int music = Play().PlayMusic("garden", true).id;
  std::optional<Audio::MusicRest> silence(std::in_place);
  Pass(0.1);
  Engine::Focus(false);
  // The Update before has seen the source paused and set playing_ to false. Resume has to set it
  // again: out of focus the next Update doesn't ask the source, and would drop an Audio that is
  // neither playing nor paused.
  silence.reset();
  Pass(0.1);
  Engine::Focus(true);
  Pass(0.1);
  EXPECT_GT(Loudness(music), 0);
}

TEST_F(Listening, MusicThatIsReplacedInASilenceIsNotHeardAfterIt) {
  const int garden = Play().PlayMusic("garden", true).id;
  Pass(1.1);
  std::optional<Audio::MusicRest> silence(std::in_place);
  // This stops the garden's music while it is paused. Resume passes over whatever is stopping, so
  // it stays paused for the rest of its fade.
  const int party = Play().PlayMusic("party", true).id;
  Pass(0.5);
  silence.reset();
  Pass(0.1);
  EXPECT_EQ(Loudness(garden), 0);
  EXPECT_GT(Loudness(party), 0);
}

TEST_F(Listening, ASoundEndsWithItsClipButNotInTheBackground) {
  const auto pop = Play().PlaySound("pop");
  EXPECT_EQ(pop.length, 0.5f);
  Pass(0.3);
  EXPECT_EQ(Loudness(pop.id), 1);
  Engine::Focus(false);
  // Begun out of focus, this one is asked for its end in each Update. The first pop runs out as
  // well, but is kept until the focus returns.
  const auto later = Play().PlaySound("pop");
  Pass(0.7);
  EXPECT_NE(Player().GetAudio(pop.id), nullptr);
  EXPECT_EQ(Player().GetAudio(later.id), nullptr) << "sounds don't pile up there";
  Engine::Focus(true);
  Pass(0.1);
  EXPECT_EQ(Player().GetAudio(pop.id), nullptr);
}

TEST_F(Listening, ANewSceneKeepsTheGamesMusicOnly) {
  const int music = Play().PlayMusic("garden", true).id, sound = Play().PlaySound("pop", true).id;
  Pass(1);
  const int brief = Player().PlayMusic(Clip(9));
  // Long enough for the first Update of the brief piece, without which the scene change would
  // spare it, and too short for the garden's music to finish fading out.
  Pass(0.1);
  Engine::ChangeScene();
  EXPECT_NE(Player().GetAudio(music), nullptr);
  EXPECT_EQ(Player().GetAudio(sound), nullptr);
  EXPECT_EQ(Player().GetAudio(brief), nullptr);
}

TEST_F(Listening, NamesBecomePaths) {
  EXPECT_GT(Play().PlaySound("Story/door").id, 0);
  EXPECT_GT(Play().PlaySoundByPath("Audios/BGM/party").id, 0);
  EXPECT_EQ(Play().PlaySound("nothing").id, -1);
  EXPECT_EQ(Play().PlayMusic(0, true).length, -1);
  EXPECT_EQ(AudioManager::GetAudioPath(AudioManager::SOUND, "a/b/c"), "Audios/a/b");
}

}  // namespace
