#pragma once
// UIList shows a vector of entries through items of a class of the caller's, one of which can be selected. The group on
// the content tells where they stand. It is a plain object: its owner calls Update every frame.
//   struct LetterItem : UIListItem<Letter> {...};
//   UIList<LetterItem, Letter> list(scrollView, "Viewport/Content/Item", UIListLayout::Vertical);
//   list.SetDatas(&letters);

#include "engine/ui/Scroll.h"
#include "library/scene/UIGameObjectWrapper.h"

enum class UIListLayout { Vertical, Horizontal, Grid };

class UIListItemBase {
 public:
  virtual ~UIListItemBase() = default;
  Ref<Node> GetGameObject() const { return node_; }
  void SetScale(float scale) { GameObjectWrapper(node_).SetScale(scale); }

 protected:
  virtual void InitUI(const UIGameObjectWrapper& parts) = 0;  // once
  virtual void OnDispose() = 0;                               // whenever it leaves its entry
  virtual void OnSelected(bool selected) = 0;
  // 1 at the view's leading edge, and a half less for each width of the list from there.
  virtual void OnDistancePercentFromViewCenter(float) {}

  Value context;
  int index = 0;

 private:
  friend class UIListBase;
  Ref<Node> node_;
};

template <class D> class UIListItem : public UIListItemBase {
 public:
  virtual void OnBindData(const D& data) = 0;
};

// All that doesn't depend on the types.
class UIListBase : public Object {
 public:
  void Update();
  void ApplyData();  // after entries have changed in place
  void Select(int index);
  void Dispose();  // destroys the items

  void ScrollTo(int index, float duration) { Glide(std::min(GetItemPosition(index), GetLane().Most()), duration); }
  // A position is minus the content's own: it falls as a column scrolls on, and rises in a row.
  void ScrollTo(float position, float duration) { Glide(position * Sign(), duration); }
  float GetScrollPos() const { return GetLane().Scrolled() * Sign(); }
  float GetItemPosition(int index) const;
  float GetViewportSize() const { return GetLane().View(); }
  float GetContentSize() const { return GetLane().Along(area_->content->Size()); }
  float CellSize() const { return GetLane().Along(cell_); }
  float Spacing() const { return GetLane().Along(spacing_); }
  Ref<ScrollArea> ScrollRect() const { return area_; }
  void Bind(Callback<void(Vec2 normalised)> listener) { area_->onChanged += std::move(listener); }

 protected:
  using Item = std::shared_ptr<UIListItemBase>;
  // What the template lacks is logged, and the list stays empty.
  UIListBase(Ref<Node> scrollView, std::string_view itemUnderScrollView, UIListLayout layout, Value context);
  void Rebuild();
  virtual int Count() const = 0;
  virtual Item CreateItem() const = 0;
  virtual void BindItem(UIListItemBase& item, int index) const = 0;

  Recycler<Item> items;
  int selected = -1;

 private:
  void ReadLayout();
  void UpdateContent();
  void AddItem(int index);
  void RemoveItem(int index, const Item& item);
  void Glide(float to, float duration);
  Lane GetLane() const { return {area_, layout_ == UIListLayout::Horizontal ? Lane::Right : Lane::Down}; }
  float Sign() const { return layout_ == UIListLayout::Horizontal ? 1 : -1; }

  Ref<ScrollArea> area_;
  Ref<Node> pattern_;
  UIListLayout layout_;
  Value context_;
  Vec2 cell_, spacing_;
  float padding_ = 0;
  float side_ = 0;  // where the first column begins
  int columns_ = 1;
  Track rows_;
  Tween glide_;
  float waited_ = 0;
  bool ready_ = false;
};

template <class T, class D> class UIList final : public UIListBase {
 public:
  UIList(Ref<Node> scrollView, std::string_view itemUnderScrollView, UIListLayout layout, Value context = {})
      : UIListBase(scrollView, itemUnderScrollView, layout, std::move(context)) {}

  // The entries stay the caller's, and have to outlive the list.
  void SetDatas(std::vector<D>* datas) {
    datas_ = datas;
    Rebuild();
  }
  void ClearDatas() { SetDatas(nullptr); }
  void AddDataRange(std::vector<D> more) {
    if (datas_) datas_->insert(datas_->end(), more.begin(), more.end());
    Rebuild();
  }

  const D* GetSelectedData() const { return selected >= 0 && selected < Count() ? &At(selected) : nullptr; }
  T* TryGetItem(int index) const { return static_cast<T*>(items.At(index).get()); }  // none while it is far away

 private:
  const D& At(int index) const { return datas_->at(static_cast<std::size_t>(index)); }
  int Count() const override { return datas_ ? static_cast<int>(datas_->size()) : 0; }
  Item CreateItem() const override { return std::make_shared<T>(); }
  void BindItem(UIListItemBase& item, int index) const override {
    static_cast<UIListItem<D>&>(item).OnBindData(At(index));
  }

  std::vector<D>* datas_ = nullptr;
};
