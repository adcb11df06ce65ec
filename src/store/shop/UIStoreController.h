#pragma once
// The shop: diamonds and the events' cells on one tab, energy and the finds of the day on the other. The currency bar
// stands above it, so that the player sees what they have.
//   UIStoreController::OpenUI("diamond_main", ShowArea::Gem);

#include "economy/StoreHooks.h"
#include "ui/UIWindow.h"

class GiftTitleItem;
class UIStoreBaseItem;
class UIStoreFlashItem;

class UIStoreController : public UIWindowController {
 public:
  static bool OpenUI(std::string_view source, ShowArea area);
  static UIStoreController* Instance();  // while it is open

  const std::string& Source() const { return source_; }  // who has opened it; purchases from its cells carry it
  void SelectArea(ShowArea area);

 private:
  struct Tab {
    ShowArea area;
    Ref<Node> normal, selected, page, content;
  };
  struct Borrowed {
    std::string_view pool;
    Ref<UIStoreBaseItem> view;
  };

  Part<Button> close{this, "Root/CloseButton"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool destroy) override;

  Tab MakeTab(ShowArea area);
  void FillGems();
  void FillToday();
  void ShowDiamonds();
  GiftTitleItem& AddSection(const Tab& tab, ShowArea area);
  template <class T> T& Borrow(std::string_view pool, Node& parent);
  void Refresh();
  void RefreshFlashShop();
  void OnCloseButton();

  std::string source_;
  Tab gems_, today_;
  std::vector<Borrowed> borrowed_;
  std::vector<Ref<UIStoreFlashItem>> flashShopItems_;
};
