#pragma once
// Templates are XML. An element with a name is a node, its tag naming the main component ("Node" for none); an element
// without a name is a further component of the node around it. Attributes of a node: name, active, position, size,
// anchors, pivot, scale, rotation. All other attributes set the component's fields; a field that refers to another node
// or component names it by its path from the template's root.
//   <Image name="UIShop" size="640 480" sprite="UI/Panel">
//     <Animator clips="Common/Window"/>
//     <Text name="Title" anchors="top" position="0 -40" text="&amp;key.UI_shop_title" style="Title"/>
//     <Use template="Common/GreenButton" name="ButtonBuy" Text.text="&amp;key.button_buy"/>
//   </Image>
// Anchors are two or four numbers, or words: left, right, top, bottom; wide, tall and fill stretch with the parent.
//
// <Use> copies another template. Its attributes and children change the copy: a child element with the name of a node
// that is there already goes on with that node. "Text.text" sets a field of the child "Text", "Text.style" its style
// and "Text.name" its name.
//
// A mistake is reported with file and line, and the rest of the template loads.

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/TypeName.h"
#include "engine/io/Assets.h"
#include "engine/scene/Component.h"

namespace engine {

class Components {
 public:
  // Makes a component known to templates by the name of its type, without namespaces.
  template <class T> static void Register() {
    constexpr auto full = TypeName<T>();
    Register(full.substr(full.rfind(':') + 1), TypeOf<T>());
  }
  static void Register(std::string_view name, const ComponentType& type);
  static const ComponentType* Find(std::string_view name);
};

// The engine's own components, those of `ui/` included.
void RegisterEngineComponents();

// Look is the palette and the styles of the game, defined once in the asset "Look" and named by every template:
// color="@cream" takes a colour, style="Title" a set of attributes. What an element says itself counts more.
//   <Look>
//     <Color name="cream" value="#fff6e0"/>
//     <Style name="Title" fontSize="44" color="@cream"/>
//     <Style name="BigTitle" style="Title" fontSize="60"/>
//   </Look>
struct Look : Asset {
  using Attributes = std::vector<std::pair<std::string, std::string>>;
  std::map<std::string, engine::Color, std::less<>> colors;
  std::map<std::string, Attributes, std::less<>> styles;

  static std::shared_ptr<Look> Current();
  // A colour or a style by its name, or none.
  template <class T> static const T* Find(const std::shared_ptr<Look>& look,
                                          std::map<std::string, T, std::less<>> Look::*map, std::string_view name) {
    if (!look) return nullptr;
    const auto found = ((*look).*map).find(name);
    return found != ((*look).*map).end() ? &found->second : nullptr;
  }
  // White, after a log line, when the palette has no such colour.
  static engine::Color Color(std::string_view name);
  static constexpr std::string_view kAsset = "Look";
};

// The file's name is for the reports; the template is named after it.
std::shared_ptr<NodeTemplate> ParseTemplate(std::string_view xml, std::string_view file);
std::shared_ptr<Look> ParseLook(std::string_view xml, std::string_view file);

// Clips are curves over a node and those below it. An element names a value: position, size, scale, rotation, alpha,
// color, fill or active, and the node by its path from the animator's. Each key is a time in seconds, the value there
// and, if wanted, the easing of the way to it.
//   <Clips>
//     <Clip name="appear">
//       <scale node="Root" keys="0 0.6, 0.25 1 OutBack"/>
//       <alpha keys="0 0, 0.15 1"/>
//       <Mark time="0.25" name="open"/>
//     </Clip>
//     <Clip name="idle" loop="true" length="2"/>
//   </Clips>
std::shared_ptr<AnimationClips> ParseClips(std::string_view xml, std::string_view file);

}  // namespace engine
