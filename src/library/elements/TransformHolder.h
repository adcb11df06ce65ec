#pragma once
// TransformHolder is the base of plain objects that stand for one node of a window. Its tasks and callbacks end with
// it; the node may go first.

#include "library/elements/Relays.h"

class TransformHolder : public Object {
 public:
  explicit TransformHolder(Ref<Node> node) : transform(node) {}

  virtual void OnOpen() {}
  virtual Task<> OnClose() { return {}; }
  virtual void Hide() { transform->SetActive(false); }
  virtual void Show() { transform->SetActive(true); }
  virtual void Destroy() {
    if (transform) transform->Destroy();
  }

  void EnableUpdate() { Relay(updateProxy_, {this, &TransformHolder::Update}); }
  void DisableUpdate() { Relay(updateProxy_, {}); }
  void EnableDestroy() { Relay(destroyProxy_, {this, &TransformHolder::OnDestroy}); }
  void DisableDestroy() { Relay(destroyProxy_, {}); }

  const Ref<Node> transform;

 protected:
  virtual void Update() {}     // every frame in which the node is shown, once it is enabled
  virtual void OnDestroy() {}  // however the node goes, once it is enabled

 private:
  template <class Proxy> void Relay(Ref<Proxy>& proxy, Callback<void()> action) {
    if (!proxy && action) proxy = transform->Add<Proxy>();
    if (proxy) proxy->BindingAction(std::move(action));
  }

  Ref<MonoUpdateProxy> updateProxy_;
  Ref<MonoDestroyProxy> destroyProxy_;
};
