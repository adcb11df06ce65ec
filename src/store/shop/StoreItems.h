#pragma once
// The goods on the shop's shelves: diamonds for money, and energy and the finds of the day for what the wallet has.
// All stand on the template "Shop/ShelfItem". They come from pools, so Init leaves nothing of an earlier use.

#include "config/tables/AdTables.h"
#include "config/tables/StoreTables.h"
#include "engine/ui/Controls.h"
#include "net/GameBIManager.h"
#include "store/shop/FlashSale.h"
#include "ui/View.h"

// Tells that the diamonds don't suffice, with a button that turns the shop to its diamonds.
void ShowLackOfDiamonds(int needed);

class UIStoreBaseItem : public View {
 public:
  virtual void Refresh() = 0;

 protected:
  virtual void OnClickBuy() = 0;
  void PrivateAwake() override;

  void ShowGoods(int id);                // a resource or an item of the board, which has its help
  void ShowPrice(const ResData& price);  // 0 is free
  void ShowMoney(const std::string& price);
  void ShowSoldOut();
  void GiveItem(int item, int count, const GameBIManager::Extras& extras);  // to the reward box
  Vec3 Place() const { return icon->GetNode()->Position(); }

  Part<Image> icon{this, "Icon"};
  Part<Button> buy{this, "ButtonBuy"};

 private:
  enum ButtonLook { Paid, Free, SoldOut };
  void ShowButton(ButtonLook look, const std::string& label, int currency = 0);

  Part<Button> help{this, "HelpButton"};
  Part<Image> buyBackground{this, "ButtonBuy/BG"};
  Part<Text> priceText{this, "ButtonBuy/Text"}, greyText{this, "ButtonBuy/GreyText"};
  Part<Node> coin{this, "ButtonBuy/Coin"}, diamond{this, "ButtonBuy/Diamond"}, blind{this, "SoldOut"};
};

class UIStoreNormalItem : public UIStoreBaseItem {
 public:
  void Init(const Global::Shop& row, std::string source);
  void Refresh() override;

 private:
  void OnClickBuy() override;

  Part<Text> amount{this, "Reward/ContentText"}, name{this, "TextName"};
  Part<Node> bestValue{this, "TagIcon"};

  const Global::Shop* row_ = nullptr;
  std::string source_;
};

class UIStoreEnergyItem : public UIStoreBaseItem {
 public:
  void InitItem(const AdConfigExtend::EnergyShop& row);
  void Refresh() override;

 private:
  void OnClickBuy() override;
  bool IsSoldOut() const;
  ResData Goods() const;
  void AddReward();

  Part<Text> number{this, "NumText"}, name{this, "ContentText"};

  const AdConfigExtend::EnergyShop* row_ = nullptr;
};

class UIStoreFlashItem : public UIStoreBaseItem {
 public:
  void SetItemId(std::shared_ptr<FlashSale::Offer> offer);
  void Refresh() override;
  void AddRewardItem(const std::string& paidWith);  // "free", "coin", "gem"; or "rv", one video towards its price

 private:
  void OnClickBuy() override;
  ResData Price() const;  // of videos the id is 0
  void ShowLack(const ResData& price) const;

  Part<Text> left{this, "NumberText"}, videos{this, "ButtonRv/Text"};
  Part<Node> rare{this, "RareBG"}, video{this, "ButtonRv"};

  std::shared_ptr<FlashSale::Offer> offer_;
};
