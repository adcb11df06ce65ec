/*
 * Tries to hand out a coupon and the gifts for bound accounts, and gives up silently if a
 * condition isn't met, since the timer calls HandOut again. The coupon can be claimed in any
 * scene, but the gifts wait for home.
 */
#include "account/AccountGifts.h"

#include "account/DeepLinkModel.h"
#include "ads/AdSubSystem.h"
#include "ads/Interruption.h"
#include "app/SceneFsm.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "framework/helpers/Global.h"
#include "net/AccountManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

void PayForBinding(Stored<bool>& isPaid, std::string_view setting) {
  if (isPaid) return;
  // Marked before the reward is read, so a setting that can't be parsed pays nothing and isn't
  // tried again. Saving at the end keeps mark and reward together on the device.
  isPaid = true;
  const auto rewards =
      ResData::ParseList(GlobalConfigManager::Instance().GetGlobal_Config_Number_Value(std::string(setting)));
  if (rewards) CommonRewardManager::Instance().PopCommonReward(*rewards, ItemChangeReason::BindFacebook);
  StorageManager::Instance().SaveToLocal();
}

}  // namespace

void AccountGifts::HandOut() {
  auto& account = AccountManager::Instance();
  auto& save = StorageManager::Instance();
  if (!account.HasLogin() || save.RemoteVersionACK() == 0 || !MayInterruptPlayer()) return;
  if (AdSubSystem::Instance().PlayingAdState() != AdSubSystem::Playing::Nothing) return;
  DeepLinkModel::Instance().TryClaimCoupon();
  if (!SceneFsm::Instance().IsInSceneHome()) return;
  auto& home = save.GetStorage<StorageHome>();
  if (account.HasBindFacebook()) PayForBinding(home.buildReward_FB, GlobalStringConfigKey::link_fb_reward);
  if (account.HasBindApple()) PayForBinding(home.buildReward_Apple, GlobalStringConfigKey::bind_apple_reward);
}
