#include "home/UIPopupSetController.h"

#include "app/Pages.h"
#include "app/SettingManager.h"
#include "app/localisation/LocalizationManager.h"
#include "assets/versions/VersionManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/HeadIconUtils.h"
#include "engine/io/Device.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/text/StringUtils.h"
#include "home/NewAvatarPoint.h"
#include "sdk/ConfigurationController.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

StorageAvatar& Avatar() { return StorageManager::Instance().GetStorage<StorageHome>().avatarData; }
std::string PlayerId() {
  return Utils::PlayerIdToString(StorageManager::Instance().GetStorage<StorageCommon>().playerId);
}
bool IsName(std::string_view name) { return !StringUtils::Trim(name).empty() && name != "none"; }
bool MayChoose(const Global::Avatar& avatar) {
  return !avatar.IsNeedCollect || Avatar().collectedAvatarList.Contains(avatar.Id);
}

void SetFuncEnable(const Ref<Button>& button, bool isDisable) {
  const auto on = button->Find("OpenIcon"), off = button->Find("CloseIcon");
  on->SetActive(!isDisable);
  off->SetActive(isDisable);
  button->target = (isDisable ? off : on)->Get<Image>();
}

}  // namespace

// --- The settings ---

void UIPopupSetController::PrivateAwake() {
  BindClose(close);
  BindPlayer();
  BindSwitches();
  BindWays();
  UpdateUI();
  UpdateHeadIcon();
}

void UIPopupSetController::BindPlayer() {
  if (!IsName(Avatar().userName())) Avatar().userName = "Player " + PlayerId();
  userName->limit = MaxInputLength;
  userName->SetValue(Avatar().userName, false);
  userName->onChanged += {this, [this] { isRenamed_ = true; }};
  headPoint->Add<NewAvatarPoint>()->Init();
  Bind(editName, [this] { userName->Focus(); });
  Bind(copyId, &UIPopupSetController::CopyId);
  Bind(head, [this] { AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupSetHead); }); });
  EventDispatcher::Instance().AddEventListener(EventEnum::UPDATE_HEAD, {this, &UIPopupSetController::UpdateHeadIcon});
}

void UIPopupSetController::BindSwitches() {
  auto bind = [this](const Ref<Button>& button, void (*flip)(SettingManager&)) {
    Bind(button, [this, flip] {
      flip(SettingManager::Instance());
      UpdateUI();
    });
  };
  bind(music, [](SettingManager& settings) { settings.SetMusicClose(!settings.MusicClose()); });
  bind(sound, [](SettingManager& settings) { settings.SetSoundClose(!settings.SoundClose()); });
  bind(shake, [](SettingManager& settings) {
    settings.SetShakeClose(!settings.ShakeClose());
    ShakeManager::Instance().ShakeMedium();
  });
}

// A way that leads nowhere is hidden.
void UIPopupSetController::BindWays() {
  auto toWindow = [this](const Ref<Button>& button, std::string_view path, bool leaves) {
    button->GetNode()->SetActive(UIManager::Instance().CanOpen(path));
    const Callback<void()> open = [path] { UIManager::Instance().OpenWindow(path); };
    Bind(button, [=, this] { leaves ? AnimCloseWindow(open) : open(); });
  };
  toWindow(contact, UINameConst::UIContactUs, true);
  toWindow(language, UINameConst::UIPopupLanguage, true);
  toWindow(deleteArchive, UINameConst::UIPopupDeleteArchive1, false);
  ways->SetActive(std::ranges::any_of(ways->Children(), &Node::Active));

  auto toPage = [this](const Ref<Button>& button, const std::string& address) {
    button->GetNode()->SetActive(!address.empty());
    Bind(button, [address] { Pages::Show(address); });
  };
  toPage(privacy, ConfigurationController::Instance().PrivacyPolicyURL);
  toPage(terms, ConfigurationController::Instance().TermsOfServiceURL);
}

void UIPopupSetController::OnCloseWindow(bool) {
  SaveName();
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::UPDATE_NAME);
}

// A phone may never come back from a pause.
void UIPopupSetController::OnPause(bool paused) {
  if (paused) SaveName();
}

void UIPopupSetController::UpdateUI() {
  playerId->SetTerm("UI_setting_user_id", {PlayerId()});
  version->SetTerm("UI_setting_version", {VersionManager::Instance().GetResDesplayVersion()});
  auto& settings = SettingManager::Instance();
  SetFuncEnable(music, settings.MusicClose());
  SetFuncEnable(sound, settings.SoundClose());
  SetFuncEnable(shake, settings.ShakeClose());
}

void UIPopupSetController::UpdateHeadIcon() {
  const auto me = HeadIconUtils::GetMyViewState();
  if (!HeadIconUtils::GetUserAvatar(me)) return;
  headImage->SetSprite(HeadIconUtils::GetHeadIcon(me));
  headFrame->SetSprite(HeadIconUtils::GetHeadIconFrame(me));
}

// Only what was typed: the name that the window opened with may be that of a save which has since been replaced.
void UIPopupSetController::SaveName() {
  if (std::exchange(isRenamed_, false) && IsName(userName->Value())) Avatar().userName = userName->Value();
}

void UIPopupSetController::CopyId() {
  Device::Get().clipboard = PlayerId();
  CommonUtils::OpenCommonConfirmWindow(
      {.DescString = LocalizationManager::Instance().GetLocalizedString("&key.ui_id_copied")});
}

// --- The choice of an avatar ---

void UIPopupSetHeadCell::Show(const Global::Avatar& avatar, bool isChosen, Callback<void()> choose) {
  const AvatarViewState look{avatar.Id, avatar.DefaultHeadIconFrameId};
  head->SetSprite(HeadIconUtils::GetHeadIcon(look));
  frame->SetSprite(HeadIconUtils::GetHeadIconFrame(look));
  choice->SetActive(isChosen);
  point->GetOrAdd<NewAvatarPoint>()->Init(avatar.Id);
  Bind(button, std::move(choose));
}

void UIPopupSetHeadController::ClickUIMask() {
  if (std::exchange(canClickMask, false)) OnCloseClick();
}

void UIPopupSetHeadController::PrivateAwake() {
  Bind(close, &UIPopupSetHeadController::OnCloseClick);
  Bind(ok, &UIPopupSetHeadController::Confirm);
}

void UIPopupSetHeadController::OnOpenWindow(const Args&) {
  headIconId_ = Avatar().avatarIconId;
  Refresh();
  const float rows = std::min(grid->Preferred(Axis::Y), kMostRowsHeight);
  panel->SetSize({panel->Size().x, kFrameHeight + rows});
}

void UIPopupSetHeadController::Refresh() {
  std::vector<const Global::Avatar*> avatars;
  for (auto& avatar : GlobalConfigManager::Instance().AvatarList)
    if (MayChoose(avatar)) avatars.push_back(&avatar);
  cells.Show(avatars, [this](UIPopupSetHeadCell& cell, const Global::Avatar* avatar) {
    cell.Show(*avatar, avatar->Id == headIconId_, [this, avatar] { Choose(avatar->Id); });
  });
}

void UIPopupSetHeadController::Choose(int avatarId) {
  headIconId_ = avatarId;
  if (Avatar().unViewedAvatarList.Remove(avatarId))
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::VIEW_NEW_HEAD, {avatarId});
  Refresh();
}

void UIPopupSetHeadController::Confirm() {
  auto* chosen = GlobalConfigManager::Instance().AvatarList.Find(headIconId_);
  if (chosen && MayChoose(*chosen) && Avatar().avatarIconId != headIconId_) {
    Avatar().avatarIconId = headIconId_;
    EventDispatcher::Instance().DispatchEvent(EventEnum::UPDATE_HEAD, {HeadIconUtils::GetMyViewState()});
  }
  OnCloseClick();
}

void UIPopupSetHeadController::OnCloseClick() {
  AnimCloseWindow([] { UIManager::Instance().OpenWindow(UINameConst::UIPopupSet, {false}); });
}
