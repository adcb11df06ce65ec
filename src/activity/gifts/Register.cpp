/*
 * Makes the three gift offers known to the game: the models to the activity manager, the
 * controllers to their window paths, and the tables to the list of families.
 */
#include "activity/gifts/Register.h"

#include "activity/ActivityManager.h"
#include "activity/gifts/GiftChainModel.h"
#include "activity/gifts/GiftOfferWindows.h"
#include "activity/gifts/MultipleGiftModel.h"
#include "activity/gifts/UIGiftBagLinkController.h"
#include "ui/ServeWindow.h"

void RegisterGifts() {
  auto& events = ActivityManager::Instance();
  events.Register(GiftBagLinkModel::Instance());
  events.Register(GiftBagSendOneModel::Instance());
  events.Register(MultipleGiftModel::Instance());
  ServeWindow<UIGiftBagLinkController>(UINameConst::UIPopupGiftBagLink);
  ServeWindow<UIPopupGiftBagSendOneController>(UINameConst::UIPopupGiftBagSendOne);
  ServeWindow<UIPopupThreeGiftController>(UINameConst::UIPopupMultipleGift);
}

// Adds plain pointers to the singletons, so the list owns nothing and must not delete them.
void ListGiftsTables(TableFamilies& families) {
  families.push_back(&GiftBagLinkConfigManager::Instance());
  families.push_back(&GiftBagSendOneConfigManager::Instance());
  families.push_back(&MultipleGiftConfigManager::Instance());
}
