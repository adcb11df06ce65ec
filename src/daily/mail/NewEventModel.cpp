/*
 * Fetches the announcements, picks the first that may be shown now, and opens it at home with its
 * picture. GetUpdateInfo sends the request, OnList keeps the choice in data_, and LoadImage
 * fetches the picture into picture_. ShowWhenDue is a separate task that waits a short while for
 * that picture and then asks GetOpenState once more. The cool-down is counted from
 * lastPopWindowTime_, which is set when the window has closed.
 */
#include "daily/mail/NewEventModel.h"

#include "app/SceneFsm.h"
#include "app/localisation/LocalizationManager.h"
#include "assets/download/OnlineImgManager.h"
#include "engine/core/Json.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "protocol/others.pb.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "ui/UIManager.h"

namespace {

constexpr double kPictureSeconds = 2;  // that the arrival at home waits for a picture on its way

StorageCommon& Player() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

// "May the announcement pop up", and the answer.
void LogVerdict(std::string_view verdict) { Log::Note("New Event : 获得是否可以弹出公告 - {0}", verdict); }

// A value of the wrong kind throws, and Fits catches that. One faulty condition thus ends the
// whole check.
template <class T> T Read(const Json& value) {
  if (const auto read = value.TryGet<T>()) return *read;
  throw JsonError("the condition can't use " + value.Write());
}

bool IsInstalledWithin(const Json& range) {
  const auto from = Read<std::uint64_t>(range[0]), to = Read<std::uint64_t>(range[1]);
  // Both ends of the range belong to it.
  return from <= Player().installedAt() && Player().installedAt() <= to;
}
bool IsFacebook(const Json& wanted) { return Read<bool>(wanted) == AccountManager::Instance().HasBindFacebook(); }
// A single cent of revenue makes the player a payer.
bool IsPaid(const Json& wanted) { return Read<bool>(wanted) == (Player().revenueUSDCents() > 0); }
bool IsPlatform(const Json& wanted) { return Read<int>(wanted) == DeviceHelper::GetPlatform(); }

// The platforms are the members' names, as in {"3": "120"}: on platform 3 this fits version 119,
// but not 120. A platform that isn't named has no limit.
bool IsOlderThan(const Json& versionByPlatform) {
  LogVerdict("有版本信息,开始按照平台筛选;");  // "there are versions: looking for the platform's"
  for (auto& [platform, version] : versionByPlatform.Members()) {
    if (Read<int>(platform) != DeviceHelper::GetPlatform()) continue;
    LogVerdict("有版本信息,找到对应平台信息;");  // "found it"
    return Read<int>(version) > WrenlyNativeBridge::GetVersionCode();
  }
  return true;
}

struct Condition {
  std::string_view member;
  bool (*holds)(const Json&);
  std::string_view nameInLog;
};
// The conditions are checked in this order. The first that fails or is faulty decides, and later
// ones aren't looked at.
constexpr Condition kConditions[] = {{"createdTimeRange", &IsInstalledWithin, "注册时间"},
                                     {"isFacebook", &IsFacebook, "是否绑定facebook"},
                                     {"isPaid", &IsPaid, "是否付费"},
                                     {"platform", &IsPlatform, "平台"},
                                     {"maxNativeVersion", &IsOlderThan, "最大版本号"}};

}  // namespace

void NewEventModel::GetUpdateInfo() {
  APIManager::Instance().Send(
      Protocol::CListAnnouncements(), {this, &NewEventModel::OnList}, [](const APIError& error) {
        if (!APIManager::Instance().HasNetwork()) return;  // playing offline is no fault
        // "Fetching the announcements has failed"
        Log::Error("New Event : 获取版本升级公告 - 失败, error code : {0}, string : {1}", error.Name(), error.message);
      });
}

Task<> NewEventModel::ShowWhenDue() {
  // The wait ends early when the loading does, with or without a picture, and is skipped if
  // nothing is being loaded.
  for (const double end = Clock::UnscaledTime() + kPictureSeconds; isLoadingImage_ && Clock::UnscaledTime() < end;)
    co_await NextFrame();
  // All of this is asked after the wait, since the player may have left home in the meantime.
  if (!picture_ || !SceneFsm::Instance().IsInSceneHome() || !GetOpenState()) co_return;
  auto& windows = UIManager::Instance();
  windows.OpenWindow(UINameConst::UIPopupNewEvent, {picture_, GetCustomizeMsg()});
  while (windows.GetOpenedWindowByPath(UINameConst::UIPopupNewEvent)) co_await NextFrame();
  // The time is taken after the window has closed, so the cool-down doesn't run while the player
  // is reading.
  lastPopWindowTime_ = Clock::UtcMs();
}

bool NewEventModel::GetOpenState() const {
  if (!data_) {
    Log::Note("New Event : 没有公告");  // "there is no announcement"
    return false;
  }
  // The division drops fractions: after 3599.9 seconds, a cool-down of 3600 still holds.
  const auto secondsSince = (Clock::ServerMs() - lastPopWindowTime_) / 1000;
  // cmp_less compares the true values whatever the signs of the types, so -1 second counts as less
  // than 3600.
  if (std::cmp_less(secondsSince, data_->cdSeconds)) {
    LogVerdict("false - 弹出间隔CD");  // "cooling down"
    return false;
  }
  if (!Fits(data_->playerCondition)) return false;
  LogVerdict("true");
  return true;
}

std::string NewEventModel::GetCustomizeMsg() const {
  if (!data_) return {};
  // The player's language comes first, then English, and then the text without a language.
  for (const std::string& locale : {LocalizationManager::Instance().GetCurrentLocale(), std::string("en")})
    if (const auto found = data_->translations.find(locale); found != data_->translations.end()) return found->second;
  return data_->text;
}

bool NewEventModel::Fits(std::string_view playerCondition) try {
  // An announcement without conditions is for everybody.
  if (playerCondition.empty()) return true;
  const auto wanted = Json::Parse(playerCondition);
  if (!wanted.IsObject()) throw JsonError("the condition is no object");
  for (auto& condition : kConditions) {
    // A condition that isn't given can't fail, and members that the table doesn't know are
    // ignored.
    if (!wanted.Has(condition.member) || condition.holds(wanted[condition.member])) continue;
    LogVerdict(Format("false - 筛选条件,{0};", {condition.nameInLog}));  // "the condition ... fails"
    return false;
  }
  return true;
} catch (const JsonError& error) {
  // A faulty condition is logged and shuts nobody out.
  Log::Error("New Event : {0}", error.what());
  return true;
}

void NewEventModel::OnList(const Protocol::SListAnnouncements& reply) {
  // The old announcement goes first, so an empty reply leaves none.
  data_.reset();
  // "Fetched, but there is none"
  if (reply.announcement().empty()) Log::Note("New Event : 获取版本升级公告 - 获取成功,但内容为空,或0个公告");
  for (int position = 0; auto& sent : reply.announcement()) {
    ++position;
    // GetOpenState judges data_, so each candidate has to be stored before it is asked about. If
    // none qualifies, the last one stays there and no picture is requested.
    data_ = {.cdSeconds = sent.cd_seconds(),
             .playerCondition = sent.player_condition(),
             .imgUrl = sent.img_url(),
             .text = sent.msg_text(),
             .translations = {sent.locale_msg_infos().begin(), sent.locale_msg_infos().end()}};
    if (!GetOpenState()) continue;
    Log::Note("New Event : 获取版本升级公告 - 获取成功,保存数据 - 使用第{0}条消息", position);  // "number ... is used"
    return LoadImage();
  }
}

void NewEventModel::LoadImage() {
  auto log = [](std::string_view state) { Log::Note("New Event : 开始获取公告图片 - {0}", state); };  // "its picture"
  log("开始");                                                                                        // "begun"
  if (picture_) return log("有缓存的图片未弹出,不继续下载");                                          // "one is there"
  if (isLoadingImage_) return log("正在下载图片,不在发起新的下载");  // "one is on its way"
  // Set before the request, so that ShowWhenDue knows to wait and a second call starts no other
  // download.
  isLoadingImage_ = true;
  auto keep = [this](std::shared_ptr<Sprite> picture) {
    // Cleared after a failure as well, so the wait can end and a later list can try again. Without
    // a picture the window isn't opened.
    isLoadingImage_ = false;
    picture_ = std::move(picture);
    if (!picture_) Log::Error("New Event : the picture of the announcement can't be had");
  };
  OnlineImgManager::Instance().LoadSprite(data_->imgUrl, {this, keep});
}
