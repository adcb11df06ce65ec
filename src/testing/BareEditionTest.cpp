// Plays an edition that has no server, no store and no videos, as somebody who presses everything.
#include "app/localisation/LocalizationManager.h"
#include "economy/Offered.h"
#include "economy/level/ExperenceModel.h"
#include "sdk/ConfigurationController.h"
#include "testing/DiligentPlayer.h"
#include "testing/FingerPlayer.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

// What only a server, a store or a video that is out of reach should make the game say.
constexpr std::array kRefusals{"UI_no_internet_tips",       "UI_NTWORKXNET_Content",
                               "UI_purchase_failed",        "UI_cannot_connect_to_google_play",
                               "UI_button_loading_ADS",     "UI_contactus_panel_send_err_text",
                               "ui_delete_account_pending", "UI_download_resources_error"};

// Both tests play through this fixture. It builds on NotStartedTest so that Start can change the
// settings before the game runs.
class BareEditionTest : public NotStartedTest {
 protected:
  explicit BareEditionTest(Player player = Settled) : NotStartedTest(player) {}

  void Start() override {
    auto& settings = ConfigurationController::Instance();
    settings.version = VersionStatus::RELEASE;
    settings.API_Server_URL_Release = "";
    Trial::Start();
  }

  // Whether he can always go on: without a refusal, and never in one window or scene for long.
  void PressEverything(int deeds) {
    // So many deeds in a row without a Played one count as being stuck.
    constexpr int kMostDeedsElsewhere = 400;
    FingerPlayer player({.spends = true, .whims = 25});
    // With playedAt at 100, deed 499 is the 400th without play: it reports the failure, and the
    // condition ends the loop at 500. The report has to stand inside, since the loop itself ends
    // silently.
    for (int deed = 0, playedAt = 0; deed < deeds && deed - playedAt < kMostDeedsElsewhere; ++deed) {
      if (player.Act() == FingerPlayer::Played) playedAt = deed;
      // Gives the game time to answer the deed, so that a notice can be open when ExpectNoRefusal
      // looks.
      Pass(0.4);
      ExpectNoRefusal();
      if (deed + 1 - playedAt == kMostDeedsElsewhere) ADD_FAILURE() << "stuck in " << NameOfTopWindow();
    }
  }

  static std::string NameOfTopWindow() {
    const auto* window = FingerPlayer::WindowInTheWay();
    return window ? window->WindowName() : "no window";
  }

  static void ExpectNoRefusal() {
    for (auto path : {UINameConst::UINotice, UINameConst::UINotice1})
      if (auto* notice = UIManager::Instance().GetOpenedWindowByPath<UIPopupNoticeController>(path))
        for (auto* refusal : kRefusals) {
          auto& said = notice->Data().DescString;
          // A notice may hold the key with its prefix or the finished text, so both forms are
          // compared: "&key.UI_purchase_failed" and its translation.
          EXPECT_FALSE(said == std::string("&key.") + refusal ||
                       said == LocalizationManager::Instance().GetLocalizedString(refusal))
              << refusal;
        }
  }
};

// googletest creates fixtures without arguments, so passing Newcomer on takes a class of its own.
class BareNewcomerTest : public BareEditionTest {
 protected:
  BareNewcomerTest() : BareEditionTest(Newcomer) {}
};

// The services are checked first, because a run with one of them present would prove nothing about
// this edition.
TEST_F(BareNewcomerTest, NothingInTheFirstMinutesLeadsToADeadEnd) {
  Start();
  for (auto service : {Service::Server, Service::Store, Service::Videos, Service::Vibration})
    ASSERT_FALSE(EditionHas(service));
  PressEverything(1500);
  EXPECT_TRUE(Tutorial().isFinished(127)) << "he has got through the first repairs";
}

TEST_F(BareEditionTest, NothingInAnEveningAtLevel16LeadsToADeadEnd) {
  Start();
  // The DiligentPlayer covers the way to level 16. Refusals are looked for after the restart,
  // during the 1500 deeds of the finger.
  for (DiligentPlayer player; ExperenceModel::Instance().GetLevel() < 16;) player.Move();
  Restart();
  PressEverything(1500);
}

}  // namespace
