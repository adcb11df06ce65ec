#pragma once
// Every level of the decoration world, from the world down to an item, is a host that knows the rules and owns a
// DecoGraphic: what the scene shows of it. A graphic comes and goes any number of times, and the rules never need it.

#include "engine/draw/SpriteRenderer.h"
#include "engine/io/Assets.h"

class DecoGraphic : public Object {
 public:
  Node* GetNode() const { return node_.get(); }  // none while it isn't loaded
  void SetActive(bool active);

  // Copies the template under the parent, or under the parent of last time. Does nothing when it is loaded.
  void Load(Ref<Node> parent = nullptr);
  // The same over some frames; `onFinished` comes also when there is no template. A preview stays switched off.
  void AsyncLoad(Ref<Node> parent, bool isPreview, Callback<void()> onFinished);
  bool IsAsync() const { return isAsync_; }
  void Unload();  // what is still loading goes as soon as it has come

  const std::vector<Ref<SpriteRenderer>>& Renders() const { return renders_; }
  void ShowGraphic(bool show);  // its sprites and figures, while the nodes stay as they are

 protected:
  virtual std::string TemplatePath() const { return {}; }
  virtual void OnLoad() {}  // also when the template is missing
  virtual void OnUnload() {}

  Ref<Node> node_, parent_;

 private:
  void LoadInit(const std::shared_ptr<NodeTemplate>& prefab);

  std::vector<Ref<SpriteRenderer>> renders_;
  bool isAsync_ = false;
  bool isMarkUnLoad_ = false;
};

template <class T> class DecoGraphicHost : public Object {
 public:
  T& GetGraphic() const { return *graphic_; }

 protected:
  std::unique_ptr<T> graphic_;
};

// What a touch has hit. Smaller depths are in front.
struct DecoItemTouchResult {
  static constexpr float DefaultZ = std::numeric_limits<float>::max();
  bool result = false;
  float z = DefaultZ;

  bool InFrontOf(const DecoItemTouchResult& other) const { return result && z < other.z; }
};
