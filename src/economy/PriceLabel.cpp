/*
 * Writes a product's price into a text, and writes it again at the event IAPInitialized.
 */
#include "economy/PriceLabel.h"

#include "economy/StoreHooks.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "sdk/SDKEvents.h"

// A text that already has a label keeps it and gets the new product, so reused cells can call this
// again.
void PriceLabel::Show(const Ref<Text>& text, int shopId) {
  const auto label = text->GetNode()->GetOrAdd<PriceLabel>();
  label->shopId_ = shopId;
  label->Refresh();
}

// The price must sit directly under the node that carries the button's Image.
void PriceLabel::ColorButton(Text& price, bool canBuy) {
  price.GetNode()->Parent()->Get<Image>()->SetSprite(canBuy ? "UI/ButtonYellow" : "UI/ButtonGray");
  price.outline = Look::Color(canBuy ? "toffee" : "slate");
}

void PriceLabel::Awake() { EventBus::Register<IAPInitialized>({this, &PriceLabel::Refresh}); }

void PriceLabel::Refresh() { Get<Text>()->SetText(StoreHooks::Instance().price(shopId_)); }
