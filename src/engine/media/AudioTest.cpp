/*
 * Steps the engine with no sound device opened, so that the frames alone move a source's time.
 */
#include <gtest/gtest.h>

#include "engine/media/Audio.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

TEST(AudioTest, SoundsTakeTheirTimeWithoutADevice) {
  auto* source = Node::Create("Source")->Add<AudioSource>();
  source->clip = std::make_shared<AudioClip>();
  source->clip->rate = 100;
  source->clip->samples.resize(200);  // two seconds
  auto pass = [](int tenths) {
    for (int i = 0; i < tenths; ++i) Engine::Step(0.1);
  };
  source->Play();
  pass(15);
  EXPECT_NEAR(source->Position(), 1.5, 0.01);
  source->Pause();
  pass(10);
  source->Resume();
  EXPECT_TRUE(source->Playing());
  // 1.5 and 0.6 seconds pass the end at 2; the paused second doesn't count.
  pass(6);
  EXPECT_FALSE(source->Playing());

  source->loop = true;
  source->SetPitch(2);
  source->Play();
  pass(15);
  EXPECT_TRUE(source->Playing());
  // 1.5 seconds at pitch 2 are 3, which is 1 into the second round.
  EXPECT_NEAR(source->Position(), 1, 0.01);
  source->GetNode()->SetActive(false);
  EXPECT_FALSE(source->Playing());
  Engine::Shutdown();
}

}  // namespace
}  // namespace engine
