/*
 * Answers small questions from the save and the tables, and lets a task wait for the end of a
 * tutorial step.
 */
#include "app/PlayerUtils.h"

#include "config/tables/GlobalConfigManager.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

// The lower bound belongs to the higher step: 198 cents give 0, 199 give 5, 499 give 10 and 4999
// give 20.
int CommonUtils::GetPaymentCap() {
  const std::uint64_t cents = StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents;
  if (cents < 199) return 0;
  if (cents < 499) return 5;
  return cents < 4999 ? 10 : 20;
}

// Only steps that end after the call count; if the step has ended before, the task waits for the
// next time. Other steps' events are ignored.
Task<> XUtility::WaitGuideFinish(int guideTriggerPosition) {
  Signal finished;
  EventDispatcher::Listener listener = [=](const BaseEvent& event) {
    auto* guide = event.datas.Get<const Global::Guide*>(0);
    if (guide && guide->TriggerPosition == guideTriggerPosition) finished.Complete();
  };
  // Listens no longer than the task lives.
  struct Listening {
    EventDispatcher::Listener listener;
    ~Listening() { EventDispatcher::Instance().RemoveEventListener(EventEnum::GuideFinish, listener); }
  } listening{listener};
  EventDispatcher::Instance().AddEventListener(EventEnum::GuideFinish, listener);
  co_await finished;
}

std::shared_ptr<Sprite> XUtility::GetHeadIcon(int iconId) {
  // An id of -1 becomes 0 and finds the row of avatar 0, if the table has one.
  auto* row = GlobalConfigManager::Instance().AvatarList.Find(std::max(iconId, 0));
  return row ? LoadAsset<Sprite>(row->HeadIconAtlas + "/" + row->HeadIconName) : nullptr;
}

std::shared_ptr<Sprite> XUtility::GetHeadFrameIcon(int iconId) {
  auto* row = GlobalConfigManager::Instance().AvatarFrameList.Find(std::max(iconId, 0));
  return row ? LoadAsset<Sprite>(row->HeadIconFrameAtlas + "/" + row->HeadIconFrameName) : nullptr;
}
