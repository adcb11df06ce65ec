/*
 * Follows MayPretend through one sequence of changes to the environment and the settings, where
 * each step builds on what the earlier ones have left. The order of the steps therefore matters.
 */
#include "sdk/ConfigurationController.h"
#include "testing/GameTest.h"

namespace {

using StandIns = GameTest;

TEST_F(StandIns, PlayOnlyWhenAskedForAndFarFromRealServers) {
  EXPECT_FALSE(ConfigurationController::MayPretend());
  UseStandIns();
  EXPECT_TRUE(ConfigurationController::MayPretend());

  for (auto [url, isLocal] : {std::pair{"http://127.0.0.1:4711", true},
                              {"http://127.0.0.1:1@quillbarrow-dene.example", false},
                              {"https://quillbarrow-dene.example", false}}) {
    setenv("QUILLBARROW_SERVER_URL", url, 1);
    EXPECT_EQ(ConfigurationController::MayPretend(), isLocal) << url;
  }
  // From here on the variable names no server, so the answers depend on the settings.
  unsetenv("QUILLBARROW_SERVER_URL");

  auto& settings = ConfigurationController::Instance();
  settings.API_Server_URL_Release = "https://quillbarrow-dene.example";  // to which only a release speaks
  EXPECT_TRUE(ConfigurationController::MayPretend());
  settings.API_Server_URL_Beta = "https://quillbarrow-dene.example";
  EXPECT_FALSE(ConfigurationController::MayPretend());
  // Takes back the address that caused the last refusal, so that the next one can only come from
  // the version.
  settings.API_Server_URL_Beta = "";
  settings.version = VersionStatus::RELEASE;
  EXPECT_FALSE(ConfigurationController::MayPretend());
}

}  // namespace
