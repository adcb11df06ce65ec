// The labels are the testers' own, in Chinese; the name of each row says the same in English.

#include "activity/coincompetition/CoinCompetitionModel.h"
#include "app/PrivacyModel.h"
#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/hub/ConfigHubManager.h"
#include "debug/DebugCmdExecute.h"
#include "debug/Rows.h"
#include "economy/energy/EnergyModel.h"
#include "economy/rewards/RewardWindows.h"
#include "engine/io/Preferences.h"
#include "framework/DebugRows.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/device/MobileNotificationManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "start/NotificationManager.h"
#include "story/CGVideoManager.h"
#include "story/StoryMovieSubSystem.h"
#include "story/StorySubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

using Category = DebugRows::Category;

constexpr auto kGeneral = "1_界面";

// The reference leads into the live record, so what a row assigns through it changes the save's
// data directly.
template <class T> T& Saved() { return StorageManager::Instance().GetStorage<T>(); }
StorageHome& Home() { return Saved<StorageHome>(); }

void TellTheBars() { EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate); }

// The command keeps only a view of the name, so the text must outlive the row. Pass constants, as
// the callers here do, and not a string built on the spot.
Callback<void()> Opening(std::string_view window) {
  return [window] { UIManager::Instance().OpenWindow(window); };
}

// The currencies share one table and one pair of getter and setter. The rows for the level, the
// energy and the guides follow one by one, as each needs steps of its own.
void AddWalletRows(const Category& page) {
  struct Resource {
    const char *name, *label;
    int id, priority;
  };
  constexpr Resource kResources[] = {
      {"coin", "修改装修币", ResourceId::Coin, -10},           {"key", "修改特殊装修币", ResourceId::RareDecoCoin, -9},
      {"DiamondNum", "修改钻石", ResourceId::Diamond, -8},     {"EnergyNum", "修改体力", ResourceId::Energy, -7},
      {"BagTokenNum", "修改背包卷", ResourceId::BagToken, -7}, {"ExpNum", "修改经验", ResourceId::Exp, -6},
  };
  for (auto& resource : kResources) {
    // The id is copied into both functions, because the table and the loop variable are gone when
    // a tester uses the row.
    const auto get = [id = resource.id] { return UserData::Instance().GetRes(id); };
    const auto set = [id = resource.id](int count) {
      if (id == ResourceId::Energy)  // the wallet would add to it
        EnergyModel::Instance().SetEnergy(std::max(count, 0), /*isEvent=*/true);
      else
        UserData::Instance().SetRes(id, count, {});
      TellTheBars();
    };
    page.Value<int>(resource.name, resource.label, get, set).priority = resource.priority;
  }
  // Without a setter the row can only be read.
  page.Value<int>("TotalCoin", "任务获得总装修币", [] { return Home().totalDecoCoin(); }).priority = -10;

  // The level is stored before either event goes out, so that listeners read the new one.
  // OnLevelUp is sent whatever the new level is, also when it is lower than the old.
  const auto setLevel = [](int level) {
    Home().level = level;
    TellTheBars();
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::OnLevelUp, {level});  // the board's buttons follow
  };
  page.Value<int>(
          "UserLevel", "修改等级", [] { return Home().level(); }, setLevel)
      .priority = -6;
  page.Command("ClearEnergy", "清体力", [] {
    // Spends exactly what there is, so the energy reaches zero by the model's ordinary way of
    // spending.
    EnergyModel::Instance().CostEnergy(EnergyModel::Instance().EnergyNumber(), {});
    TellTheBars();
  });
  // A command with closes set also shuts the panel, which would otherwise cover what the command
  // brings up.
  page.Command("ResetEnergyTorrent", "能量狂潮重置", [] { ClearStorage(Home().energyTorrent); }).closes = true;
  page.Command("ResetEn", "重置能量狂潮引导", [] {
    const std::vector frenzyGuides{125, 500, 501, 502, 505, 506};
    CoinCompetitionModel::Instance().Clear();
    Tutorial().CleanGuideList(frenzyGuides);
  });
  page.Command("TestRewawrdTips", "弹出奖励测试", [] {
    constexpr int kSomeItem = 101204;
    RewardTipsManager::Instance().ShowRewardTips({{ResourceId::Coin, 10}, {kSomeItem, 1}});
  });
}

// Quitting comes last, since the app must still be running to clear the save and the preferences.
// With the preferences goes also the choice of small atlases made below.
void DeleteAllStorage() {
  DebugCmdExecute::ClearStorage();
  Preferences::DeleteAll();
  DebugCmdExecute::QuitApp();
}

void SendTestNotification() {
  // Ten seconds, which leaves a tester time to put the app into the background.
  constexpr std::int64_t kDelayMs = 10'000;
  auto& notifications = MobileNotificationManager::Instance();
  // This is only told in the log: the notification is sent whether or not the manager is ready.
  Log::Note("MobileNotificationManager.inited->{0}", notifications.IsInited() ? "True" : "False");
  notifications.SendNotification(
      {.id = 99, .title = "title", .message = "test !!!!", .color = {1, 68 / 255.f, 68 / 255.f, 1}}, kDelayMs);
}

void AddDeviceRows(const Category& page) {
  // The choice is stored as a number, 1 for on and 0 for off. A missing entry or any other number
  // reads as off.
  const auto usesSmallAtlases = [] { return Preferences::GetInt("useSdAtlas") == 1; };
  const auto useSmallAtlases = [](bool isOn) { Preferences::SetInt("useSdAtlas", isOn); };
  page.Value<bool>("IsUseSdAtlas", "是否使用低清图集", usesSmallAtlases, useSmallAtlases).priority = -40;
  page.Command("DeleteAllStorage", "删档并退出", &DeleteAllStorage).priority = -30;
  // The command does nothing itself; the closes flag does all its work.
  auto& close = page.Command("CloseDebug", "关闭", [] {});
  close.priority = -20;
  close.closes = true;
  page.Command("UpdateRemoteConfig", "拉取AdConfig",
               [] { ConfigHubManager::Instance().UpdateRemoteConfig(/*onlyGroupConfig=*/true); });
  page.Command("RegistLocalNotifications", "注册推送 ",
               [] { NotificationManager::Instance().RegistLocalNotifications(); })
      .closes = true;
  page.Command("TestLocalNotifications", "测试推送 ", &SendTestNotification).closes = true;
}

// Offers the current save as if it were the server's profile, written out as JSON with the last
// acknowledged version, so the window for choosing can be looked at without a conflict.
void CompareTheSaveWithItself() {
  auto& save = StorageManager::Instance();
  const ServerProfile profile{.json = save.ToJson(), .version = save.RemoteVersionACK()};
  UIManager::Instance().OpenWindow(UINameConst::UIPopupChooseProgress, {profile});
}

void TellOfTheServersSave() {
  const auto backToLogin = [] {
    // Cleared before the return to login, so that the panel shows its note about loading instead
    // of the options until the client is ready again.
    SceneFsm::Instance().ClientInited = false;
    SceneFsm::Instance().BackToLogin();
    LocalizationManager::Instance().MatchLanguage();
  };
  // With no close button and the system's back locked, the OK button is the way out, and it leads
  // to the login.
  CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_profile_force_use_server_profile_desc",
                                        .OKCallback = backToLogin,
                                        .HasCloseButton = false,
                                        .IsLockSystemBack = true,
                                        .IsHighSortingOrder = true});
}

// Every row here closes the panel, because the panel stands above all windows and would hide the
// one that opens.
void AddWindowRows(const Category& page) {
  page.Command("ShowUISaveProgress", "显示SaveProgress", Opening(UINameConst::UISaveProgress)).closes = true;
  page.Command("TestSeleclStorage", "测试选档", &CompareTheSaveWithItself).closes = true;
  page.Command("OpenForceServerWindow", "强制服务器档界面", &TellOfTheServersSave).closes = true;
  page.Command("ShowPrivacy", "隐私协议", Opening(PrivacyModel::kWindow)).closes = true;
  page.Command("ShowCg", "Cg", [] { CGVideoManager::Instance().DebugPlayCG(); }).closes = true;
}

void AddStoryRows(const Category& page) {
  page.Command("ResetStory", "重置Story", [] { ClearStorage(Home().dialogData); });
  // Both start commands share this one input and read it only when they run, so they use what was
  // typed last. It begins at -1.
  const auto id = page.Input<int>("DebugStoryId", "Debug Story Id", -1);
  page.Command("StartStory", "Start Story", [id] { StorySubSystem::Instance().DEBUG_StartStory(*id); });
  page.Command("StartStoryMovie", "Start StoryMovie", [id] { StoryMovieSubSystem::Instance().DEBUG_StartStory(*id); });
  // Empties just the list of finished movies, while ResetStory clears the whole dialogue record.
  page.Command("CleanMovieStory", "Clean StoryMovie", [] { Home().storyMovieData.finishedId.Clear(); });
}

void AddUserGroupRows(const Category& page) {
  page.Value<int>("PlatformGroup", "国家-PlatformGroup", &AdConfigHandle::GetPlatformGroup);
  // Case doesn't matter when reading, so "US" and "us" both count. Switching off writes "NoUS", so
  // the country that stood there before is lost.
  const auto isInUs = [] { return ToLower(Saved<StorageCommon>().country()) == "us"; };
  page.Value<bool>("Country", "国家-是否美国", isInUs,
                   [](bool isUs) { Saved<StorageCommon>().country = isUs ? "US" : "NoUS"; });
  // Platform 0 counts as iOS and any other number doesn't; switching off writes 1.
  const auto isIos = [] { return Saved<StorageCommon>().platform == 0; };
  page.Value<bool>("IsIos", "国家-是IOS", isIos, [](bool isOn) { Saved<StorageCommon>().platform = isOn ? 0 : 1; });
  page.Value<int>("UserGroup", "大分组-UserGroup", [] { return Saved<StorageAd>().adData.userGroup(); });
  page.Value<int>("SubUserGroup", "小分组-SubUserGroup", [] { return Saved<StorageAd>().adData.subUserGroup(); });
  const auto dearest = [] { return Home().payMaxAmount(); };
  page.Value<float>("PayMaxAmount", "当前最大充值金额", dearest, [](float price) { Home().payMaxAmount = price; });
}

void AddEnergyPackRows(const Category& page) {
  // Clears the whole record, and with it the counters that EnergyGiftInfo reports.
  page.Command("ClearEnergyGift", "重置", [] { ClearStorage(Home().energyPackage); }).closes = true;
  page.Command("EnergyGiftUI", "显示UI", Opening(UINameConst::UIPopupEnergyBuy)).closes = true;
  page.Command("EnergyGiftInfo", "礼包信息", [] {
    auto& pack = Home().energyPackage;
    // How often it was shown, how often this pack, when its pause began, whether it was bought.
    Log::Note("体力礼包信息 :弹出次数 {0},单个礼包弹出次数 {1},上次CD时间 {2},是否购买 {3}", pack.popTimes(),
              pack.onPackPopTimes(), pack.lastInCdTime(), pack.isPurchase());
  });
}

// Zero becomes 0.01, so this row can slow the game but not stop it, and 250 becomes 100. NaN and
// infinity are ignored: clamp would let NaN through to the clock.
void SetTimeScale(float scale) {
  constexpr float kSlowest = 0.01f, kFastest = 100;
  if (std::isfinite(scale)) Clock::SetTimeScale(std::clamp(scale, kSlowest, kFastest));
}

}  // namespace

// Rows are grouped by the category's text alone, so the first three calls fill the same page
// although each makes its own Category.
void AddGeneralRows() {
  AddWalletRows({kGeneral});
  AddDeviceRows({kGeneral});
  AddWindowRows({kGeneral});
  AddStoryRows({"4_Story"});
  AddUserGroupRows({"6_关卡动态控制"});
  AddEnergyPackRows({"体力礼包"});
  Category{"9_Common"}.Value<float>("SetTimeScale", "游戏加速", &Clock::TimeScale, &SetTimeScale);
  Category{"A_背包引导"}.Command("CleanMergePackageClean", "背包引导清空", [] {
    const std::vector bagGuides{568, 771, 772};
    Tutorial().CleanGuideList(bagGuides);
  });
}
