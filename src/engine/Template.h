#pragma once
// Templates are XML. An element with a name is a node, its tag naming the main component ("Node" for none); an element
// without a name is a further component of the node around it. Attributes of a node: name, active, position, size,
// anchors, pivot, scale, rotation. All other attributes set the component's fields; a field that refers to another node
// or component names it by its path from the template's root.
//   <Image name="UIShop" size="640 480" sprite="Common/Panel">
//     <Animator clips="Common/Window"/>
//     <Text name="Title" anchors="0.5 1" position="0 -40" text="&amp;key.UI_shop_title" size="40"/>
//   </Image>
// A mistake is reported with file and line, and the rest of the template loads.

#include <memory>
#include <string>
#include <string_view>

#include "engine/Assets.h"
#include "engine/Component.h"

namespace engine {

class Components {
 public:
  // Makes a component known to templates by the name of its type, or another one.
  template <class T> static void Register(std::string_view name = T::kName) { Register(name, TypeOf<T>()); }
  static void Register(std::string_view name, const ComponentType& type);
  static const ComponentType* Find(std::string_view name);
};

// The engine's own components, those of `ui/` included.
void RegisterEngineComponents();

std::shared_ptr<NodeTemplate> ParseTemplate(std::string_view xml, std::string_view file);
std::shared_ptr<AnimationClips> ParseClips(std::string_view xml, std::string_view file);

}  // namespace engine
