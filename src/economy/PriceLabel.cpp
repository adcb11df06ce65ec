#include "economy/PriceLabel.h"

#include "economy/StoreHooks.h"
#include "sdk/SDKEvents.h"

void PriceLabel::Show(const Ref<Text>& text, int shopId) {
  const auto label = text->GetNode()->GetOrAdd<PriceLabel>();
  label->shopId_ = shopId;
  label->Refresh();
}

void PriceLabel::Awake() { EventBus::Register<IAPInitialized>({this, &PriceLabel::Refresh}); }

void PriceLabel::Refresh() { Get<Text>()->SetText(StoreHooks::Instance().price(shopId_)); }
