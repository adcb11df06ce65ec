#pragma once
// UIPopupExtraView is a promotion that a popup may carry beside its own content. It tells whether it can be shown now,
// and its host when that has ended.

#include <typeindex>

#include "ui/View.h"

class UIPopupExtraView : public View {
 public:
  virtual bool CanShow() = 0;
  virtual void Init() = 0;

  void OnViewCanNotShow(Callback<void()> refresh) { onViewCanNotShow_ = std::move(refresh); }
  // True, after telling the host, when the panel is seen and must not be any more.
  bool CheckOpenState();
  // Asks all living panels of exactly this class.
  template <class T> static bool CheckExtraViewOpenState() { return CheckAll(typeid(T)); }

 protected:
  void Awake() override;

 private:
  static bool CheckAll(std::type_index type);
  inline static std::map<std::type_index, std::vector<Ref<UIPopupExtraView>>> views_;
  Callback<void()> onViewCanNotShow_;
};
