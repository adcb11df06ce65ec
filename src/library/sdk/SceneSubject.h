#pragma once
// SceneSubject gives a node events of its own, which only those hear who listen to this node.
//   node->GetOrAdd<SceneSubject>()->Of<Opened>() += {this, &Door::OnOpened};
//   node->Get<SceneSubject>()->Of<Opened>()(Opened{});

#include <typeindex>

#include "engine/scene/Component.h"

class SceneSubject : public Component {
 public:
  template <class T> Event<const T&>& Of() {
    auto& event = events_[typeid(T)];
    if (!event) event = std::make_shared<Event<const T&>>();
    return *static_cast<Event<const T&>*>(event.get());
  }

 private:
  std::map<std::type_index, std::shared_ptr<void>> events_;
};
