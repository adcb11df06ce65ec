#pragma once
// Aux_ItemBase is an entry in a side bar of the home screen, made of "Home/SideButton". It looks at its feature every
// second, also while it is hidden, so that an entry which hides itself can return.
//   class Aux_Well : public Aux_ItemBase {
//     void UpdateUI() override { GetNode()->SetActive(WellModel::Instance().Coins() > 0); }
//     void OnButtonClick() override { UIManager::Instance().OpenWindow("Well/UIWell"); }
//   };
// Its feature adds it to `Entries()`, under a key that has its rank in HomeBars.cpp.

#include "engine/ui/Controls.h"
#include "ui/View.h"

class Aux_ItemBase : public View {
 public:
  virtual void UpdateUI() = 0;

 protected:
  virtual void OnButtonClick() = 0;

  void Awake() override {
    View::Awake();
    Bind(button, &Aux_ItemBase::OnButtonClick);
    Every(1, &Aux_ItemBase::UpdateUI);
    UpdateUI();
  }

 private:
  Part<Button> button{this, "", Optional};
};
