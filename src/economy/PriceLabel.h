#pragma once
// PriceLabel shows what a product costs, and follows when the phone's store starts and tells its own prices.
//   PriceLabel::Show(price, row.ShopId);

#include "engine/ui/Text.h"

class PriceLabel : public Component {
 public:
  static void Show(const Ref<Text>& text, int shopId);
  // The button around a price is yellow, or gray while nothing can be bought. It hears taps all the same, to say why.
  static void ColorButton(Text& price, bool canBuy);

 private:
  void Awake() override;
  void Refresh();

  int shopId_ = 0;
};
