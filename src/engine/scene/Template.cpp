/*
 * Turns XML text into node templates, animation clips and looks. TemplateReader walks the elements
 * from the top down, makes nodes and components and sets their values from attributes; links to
 * other nodes are only noted on the way, since their targets may come later, and are connected
 * once the tree stands. A template that uses another gets a copy of its tree and then changes it.
 * Colours and styles come from the current Look. Text that can't be read is reported and passed
 * over, so reading goes on.
 */
#include "engine/scene/Template.h"

#include <algorithm>
#include <charconv>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/core/Log.h"
#include "engine/core/Xml.h"

namespace engine {

namespace {

std::map<std::string, const ComponentType*, std::less<>>& Known() {
  static std::map<std::string, const ComponentType*, std::less<>> known;
  return known;
}

// Takes the next word off the front of text: "  a b" gives "a" and leaves " b". At the end the
// word is empty, which is what ends the callers' loops.
std::string_view NextWord(std::string_view& text) {
  const auto begin = std::min(text.find_first_not_of(' '), text.size());
  const auto end = std::min(text.find(' ', begin), text.size());
  const auto word = text.substr(begin, end - begin);
  text.remove_prefix(end);
  return word;
}

// A digit anywhere chooses numbers over words. The layout is written only after the whole text has
// been understood, so a bad word leaves it as it was.
bool ParseAnchors(std::string_view text, Node::Layout& layout) {
  Vec2 low{0.5f, 0.5f}, high{0.5f, 0.5f};
  if (text.find_first_of("0123456789") != text.npos) {
    // Two numbers place both anchors on one point; four give the low and the high corner, as in "0
    // 0 1 0.5".
    const std::string first(NextWord(text)), second(NextWord(text));
    if (!low.Parse(first + " " + second)) return false;
    high = low;
    if (text.find_first_not_of(' ') != text.npos && !high.Parse(text)) return false;
  } else {
    // Starting from the centre, each word sets its own axis and a later one wins: "top wide" gives
    // low (0, 1) and high (1, 1), a strip along the upper edge.
    for (auto word = NextWord(text); !word.empty(); word = NextWord(text)) {
      if (word == "left")
        low.x = high.x = 0;
      else if (word == "right")
        low.x = high.x = 1;
      else if (word == "bottom")
        low.y = high.y = 0;
      else if (word == "top")
        low.y = high.y = 1;
      else if (word == "wide") {
        low.x = 0;
        high.x = 1;
      } else if (word == "tall") {
        low.y = 0;
        high.y = 1;
      } else if (word == "fill") {
        low = {0, 0};
        high = {1, 1};
      } else if (word != "center")
        return false;
    }
  }
  layout.anchorMin = low;
  layout.anchorMax = high;
  return true;
}

class TemplateReader {
 public:
  TemplateReader(std::string_view xml, std::string_view file) : source_(xml, file), look_(Look::Current()) {}

  Node* Read() {
    const auto top = source_.Root();
    root_ = Begin(top, nullptr);
    if (root_->Name().empty()) root_->SetName(std::string(source_.Name()));
    Fill(top, root_);
    // These are the links written in this text alone; those inside a used template were connected
    // when it was read, and copying points them into the copy.
    for (auto& link : links_) Connect(link);
    return root_;
  }

 private:
  struct Link {
    const Schema* schema;
    // The raw address that Connect writes to, in a component or a list, so it has to stay valid
    // until the whole tree is read.
    void* value;
    std::string path;
    pugi::xml_node element;
  };

  // What the attributes of an element speak of: a node with its main component, if it has one, or a component alone.
  struct Target {
    pugi::xml_node element;
    Node* node;
    Component* component;
    // True lets placement names such as size go to the node before fields are searched; false
    // sends them straight to the component.
    bool isNode;
  };

  static bool IsUse(pugi::xml_node element) { return element.name() == std::string_view("Use"); }

  // Makes the node of an element: an empty one, or a copy of the template that it uses.
  Node* Begin(pugi::xml_node element, Node* parent) {
    const std::string name = element.attribute("name").value();
    if (IsUse(element)) {
      const auto* path = element.attribute("template").value();
      // The outermost reader runs at depth 1 and each template read for another adds one, so a
      // template that uses itself stops at 16 with a report.
      if (auto used = depth < 16 ? LoadAsset<NodeTemplate>(path) : nullptr) {
        auto* copy = parent ? used->prototype->Clone(parent) : used->prototype->ClonePrototype();
        if (!name.empty()) copy->SetName(name);
        return copy;
      }
      // After the report an empty node takes the place of the copy, so children and links of the
      // element still have a node to go to.
      source_.Report(element, depth < 16 ? "there is no template '{0}'" : "'{0}' uses itself", path);
    }
    return parent ? Node::Create(name, parent) : Node::CreatePrototype(name);
  }

  // Gives a node what its element says: attributes, components and children.
  void Fill(pugi::xml_node element, Node* node) {
    const std::string_view tag = element.name();
    Component* main = nullptr;
    if (!IsUse(element) && tag != "Node") main = GetOrAdd(element, node);
    // Attributes are set before the children are made, so a dotted name such as Icon.scale reaches
    // only nodes that came with a copied template.
    SetAll({element, node, main, true});

    // A copy of the list, because Begin adds to the node's own while the loop runs. It also keeps
    // two new children of the same name apart: only inherited ones are changed in place.
    const auto inherited = node->Children();
    for (auto child : Elements(element)) {
      if (!child.attribute("name")) {
        AddComponent(child, node);
        continue;
      }
      const auto same = std::ranges::find(inherited, child.attribute("name").value(), &Node::Name);
      Fill(child, same != inherited.end() ? *same : Begin(child, node));
    }
  }

  void AddComponent(pugi::xml_node element, Node* node) {
    if (IsUse(element) || element.name() == std::string_view("Node")) {
      source_.Report(element, "<{0}> needs a name", element.name());
      return;
    }
    auto* component = GetOrAdd(element, node);
    if (!component) return;
    SetAll({element, node, component, false});
    // A nameless element adds no node, so what stands inside it can only be clips, and just these
    // two components take them.
    if (!element.first_child()) return;
    if (auto* animator = dynamic_cast<Animator*>(component))
      animator->clips = ReadClips(element);
    else if (auto* skeleton = dynamic_cast<Skeleton*>(component))
      skeleton->clips = ReadClips(element);
    else
      source_.Report(element, "<{0}> needs a name to have children", element.name());
  }

  // The component that an element's tag names. A copied node may have it already.
  Component* GetOrAdd(pugi::xml_node element, Node* node) {
    const auto* type = Components::Find(element.name());
    if (!type) {
      source_.Report(element, "there is no component '{0}'", element.name());
      return nullptr;
    }
    // Types are compared by address, so a derived component does not count. A second element with
    // the same tag changes the first component instead of adding another.
    for (auto* component : node->Components())
      if (&component->Type() == type) return component;
    return node->Add(*type);
  }

  void SetAll(const Target& target) {
    // The style goes first so that the element's own attributes override it.
    if (const auto style = target.element.attribute("style")) SetStyle(target, style.value());
    // Parts get their new names last, when all other attributes have found them.
    for (const bool renames : {false, true})
      for (auto attribute : target.element.attributes())
        if (std::string_view(attribute.name()).ends_with(".name") == renames)
          Set(target, attribute.name(), attribute.value());
  }

  void SetStyle(const Target& target, std::string_view name) {
    if (const auto* style = Look::Find(look_, &Look::styles, name)) {
      for (auto& [attribute, value] : *style) Set(target, attribute, value);
    } else {
      source_.Report(target.element, "there is no style '{0}'", name);
    }
  }

  void Set(const Target& target, std::string_view attribute, std::string_view text) {
    auto name = attribute;
    const auto& [element, node, component, isNode] = target;
    if (name == "name" || name == "style" || (name == "template" && IsUse(element))) return;
    // Each round takes one name off: Views.Icon.scale looks for Views, then from there for Icon,
    // then sets scale. The part has no main component, so a field may go to any component on it.
    if (const auto dot = name.find('.'); dot != name.npos) {
      const auto child = node->Find(name.substr(0, dot));
      name.remove_prefix(dot + 1);
      const Target part{element, child.get(), nullptr, true};
      if (!child)
        source_.Report(element, "there is no node '{0}'", attribute.substr(0, dot));
      else if (name == "name")
        child->SetName(std::string(text));
      else if (name == "style")
        SetStyle(part, text);
      else
        Set(part, name, text);
      return;
    }
    bool readable = true;
    if (isNode && SetPlacement(node, name, text, readable)) {
      if (!readable) source_.Report(element, "{0}=\"{1}\" can't be read", name, text);
      return;
    }
    // Without a main component, as on a copied node, the first one that has such a field takes the value.
    for (auto* each : component ? std::vector{component} : node->Components())
      if (const auto* field = each->Type().schema ? FindField(each->Type().schema(), name) : nullptr)
        return SetField(element, field->schema(), reinterpret_cast<char*>(each) + field->offset, name, text);
    source_.Report(element, "{0} has no field '{1}'", component ? component->Type().name : node->Name(), name);
  }

  static bool SetPlacement(Node* node, std::string_view name, std::string_view text, bool& readable) {
    auto layout = node->GetLayout();
    Vec3 vector;
    if (name == "active") {
      readable = text == "true" || text == "false";
      node->SetActive(text != "false");
    } else if (name == "position") {
      readable = vector.Parse(text);
      if (node->HasRect())
        node->SetAnchoredPosition(vector);
      else
        node->SetLocalPosition(vector);
    } else if (name == "scale") {
      readable = vector.Parse(text);
      if (readable) node->SetLocalScale(vector);
    } else if (name == "rotation") {
      readable = vector.Parse(text);
      // One number turns about z: "90" becomes (0, 0, 90). A space or a comma means that the
      // angles are given for each axis.
      node->SetLocalRotation(Quat::FromEuler(text.find_first_of(" ,") == text.npos ? Vec3(0, 0, vector.x) : vector));
    } else if (name == "size") {
      // The layout began as the node's present one, so setting one part keeps the others.
      readable = layout.size.Parse(text);
      if (readable) node->SetLayout(layout);
    } else if (name == "pivot") {
      readable = layout.pivot.Parse(text);
      if (readable) node->SetLayout(layout);
    } else if (name == "anchors") {
      readable = ParseAnchors(text, layout);
      if (readable) node->SetLayout(layout);
    } else {
      return false;
    }
    return true;
  }

  void SetField(pugi::xml_node element, const Schema& schema, void* value, std::string_view name,
                std::string_view text) {
    if (schema.kind == Schema::Link) {
      links_.push_back({&schema, value, std::string(text), element});
      return;
    }
    if (schema.kind == Schema::List && schema.element().kind == Schema::Link)
      return AddLinks(element, schema, value, text);
    std::string color;
    // A text field takes a colour by name: the printed form of the colour replaces the @ name. The
    // string declared above keeps it alive, since text is only a view.
    if (schema.kind == Schema::Text && text.starts_with('@')) {
      const auto* found = Look::Find(look_, &Look::colors, text.substr(1));
      if (!found) {
        source_.Report(element, "there is no colour '{0}'", text);
        return;
      }
      text = color = found->Print();
    }
    if (ReadText(schema, value, text)) return;
    std::string choices;
    for (auto choice : schema.names)
      if (!choice.empty()) choices.append(choices.empty() ? ": it is one of " : ", ").append(choice);
    source_.Report(element, "{0}=\"{1}\" can't be read{2}", name, text, choices);
  }

  // Paths with commas. The list gets its whole length first, since its entries move while it grows.
  void AddLinks(pugi::xml_node element, const Schema& list, void* value, std::string_view text) {
    // "A/B, C" gives the paths A/B and C. The next search starts at the comma, where the path
    // ended, and skips it with the spaces after it.
    std::vector<Link> links;
    list.clear(value);
    for (std::size_t at = 0; (at = text.find_first_not_of(", ", at)) != text.npos; at += links.back().path.size()) {
      links.push_back({&list.element(), nullptr, std::string(text.substr(at, text.find(',', at) - at)), element});
      list.add(value, nullptr);
    }
    // The list was cleared and got one entry per path, so walking both in step gives each link the
    // address of its entry.
    auto* next = links.data();
    list.each(value, &next, [](void* context, const void*, const void* entry) {
      (*static_cast<Link**>(context))++->value = const_cast<void*>(entry);
    });
    links_.insert(links_.end(), links.begin(), links.end());
  }

  // Paths start at the top node. The node itself is tried first, then its components in order, and
  // the first that the schema accepts is taken; an empty path leaves the field alone.
  void Connect(const Link& link) {
    if (link.path.empty()) return;
    const auto node = root_->Find(link.path);
    if (!node) {
      source_.Report(link.element, "there is no node '{0}'", link.path);
      return;
    }
    if (link.schema->link(link.value, node.get())) return;
    for (auto* component : node->Components())
      if (link.schema->link(link.value, component)) return;
    source_.Report(link.element, "'{0}' has no such component", link.path);
  }

  std::shared_ptr<AnimationClips> ReadClips(pugi::xml_node element);

  friend std::shared_ptr<NodeTemplate> engine::ParseTemplate(std::string_view, std::string_view);
  inline static int depth = 0;  // templates that are being read, each for the one before

  XmlFile source_;
  // Held for the whole reading, so pointers to its styles and colours stay good even if another
  // look becomes current.
  std::shared_ptr<Look> look_;
  Node* root_ = nullptr;
  std::vector<Link> links_;
};

// --- Clips ---

constexpr std::pair<std::string_view, AnimationCurve::Value> kValues[] = {
    {"position", AnimationCurve::Position}, {"size", AnimationCurve::Size},    {"scale", AnimationCurve::Scale},
    {"rotation", AnimationCurve::Rotation}, {"alpha", AnimationCurve::Alpha},  {"color", AnimationCurve::Tint},
    {"fill", AnimationCurve::Fill},         {"active", AnimationCurve::Active}};

// The names of the Ease values 0 to 35, in that order, so that a name's index is its value.
constexpr auto kEases = detail::Enumerators<Ease>(std::make_integer_sequence<int, 36>());

// "0.25 1 OutBack": the time, the value, the easing.
bool ParseKey(std::string_view text, AnimationCurve::Value value, const std::shared_ptr<Look>& look,
              AnimationCurve::Key& key) {
  const auto time = NextWord(text);
  // An empty key, as between two commas, has no time and fails here.
  if (std::from_chars(time.data(), time.data() + time.size(), key.time).ec != std::errc()) return false;
  std::size_t count = 0;  // of the values
  for (auto word = NextWord(text); !word.empty(); word = NextWord(text)) {
    if (word[0] == '#' || word[0] == '@') {
      Color color;
      if (const auto* named = Look::Find(look, &Look::colors, word.substr(1)))
        color = *named;
      else if (!color.Parse(word))
        return false;
      key.values = {color.r, color.g, color.b, color.a};
      count = 4;
    } else if (const auto ease = std::ranges::find(kEases, word); ease != kEases.end()) {
      key.ease = static_cast<Ease>(ease - kEases.begin());
    } else if (count == key.values.size()) {
      return false;
    } else if (word == "true" || word == "false") {
      key.values[count++] = word == "true";
    } else {
      const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), key.values[count++]);
      if (error != std::errc() || end != word.data() + word.size()) return false;
    }
  }
  // One number scales evenly: "0.5 2" ends as (2, 2, 2), while "0.5 2 3" ends as (2, 3, 1).
  if (count == 1 && value == AnimationCurve::Scale) key.values = {key.values[0], key.values[0], key.values[0]};
  if (count == 2 && value == AnimationCurve::Scale) key.values[2] = 1;  // without depth it would catch every touch
  if (count == 1 && value == AnimationCurve::Rotation) key.values = {0, 0, key.values[0]};
  return count > 0;
}

AnimationCurve ReadCurve(const XmlFile& source, pugi::xml_node element, AnimationCurve::Value value,
                         const std::shared_ptr<Look>& look) {
  AnimationCurve curve{.path = element.attribute("node").value(), .value = value};
  std::string_view keys = element.attribute("keys").value();
  while (!keys.empty()) {
    const auto comma = std::min(keys.find(','), keys.size());
    AnimationCurve::Key key;
    if (ParseKey(keys.substr(0, comma), value, look, key))
      curve.keys.push_back(key);
    else
      source.Report(element, "the key '{0}' can't be read", keys.substr(0, comma));
    keys.remove_prefix(std::min(comma + 1, keys.size()));
  }
  // Keys may be written in any order. Those with the same time keep theirs, and the last one gives
  // the curve's end to ReadClipsBelow.
  std::ranges::stable_sort(curve.keys, {}, &AnimationCurve::Key::time);
  return curve;
}

std::shared_ptr<AnimationClips> ReadClipsBelow(const XmlFile& source, pugi::xml_node parent,
                                               const std::shared_ptr<Look>& look) {
  auto clips = std::make_shared<AnimationClips>();
  for (auto element : Elements(parent)) {
    if (element.name() != std::string_view("Clip") || !element.attribute("name")) {
      source.Report(element, "here should be a <Clip> with a name");
      continue;
    }
    auto& clip = clips->clips.emplace_back();
    clip.name = element.attribute("name").value();
    clip.loop = element.attribute("loop").as_bool();
    for (auto part : Elements(element)) {
      const std::string_view tag = part.name();
      if (tag == "Mark") {
        clip.marks.push_back({part.attribute("time").as_float(), part.attribute("name").value()});
        // The length grows with the latest mark or key: keys up to 0.5 and a mark at 0.8 make 0.8.
        clip.length = std::max(clip.length, clip.marks.back().time);
      } else if (const auto value = std::ranges::find(kValues, tag, [](auto& each) { return each.first; });
                 value != std::end(kValues)) {
        auto curve = ReadCurve(source, part, value->second, look);
        // A curve without a readable key is dropped, since back() needs one.
        if (curve.keys.empty()) continue;
        clip.length = std::max(clip.length, curve.keys.back().time);
        clip.curves.push_back(std::move(curve));
      } else {
        source.Report(part, "a clip can't change '{0}'", tag);
      }
    }
    std::ranges::stable_sort(clip.marks, {}, &AnimationClip::Mark::time);
    // A given length comes last and wins, whether it is longer or shorter than the keys.
    if (const auto length = element.attribute("length")) clip.length = length.as_float();
  }
  return clips;
}

std::shared_ptr<AnimationClips> TemplateReader::ReadClips(pugi::xml_node element) {
  return ReadClipsBelow(source_, element, look_);
}

}  // namespace

// Keeps only the address, so the type must outlive the registry. The same name again replaces the
// earlier type.
void Components::Register(std::string_view name, const ComponentType& type) { Known()[std::string(name)] = &type; }

const ComponentType* Components::Find(std::string_view name) {
  const auto found = Known().find(name);
  return found != Known().end() ? found->second : nullptr;
}

std::shared_ptr<Look> Look::Current() { return LoadAsset<Look>("Look"); }

Color Look::Color(std::string_view name) {
  if (const auto look = Current())
    if (const auto* found = Find(look, &Look::colors, name)) return *found;
  Log::Warning("There is no colour {0}", name);
  return {};
}

std::shared_ptr<NodeTemplate> ParseTemplate(std::string_view xml, std::string_view file) {
  // Counts down in its destructor, so the depth is right again even when reading throws.
  struct Deeper {
    Deeper() { ++TemplateReader::depth; }
    ~Deeper() { --TemplateReader::depth; }
  } deeper;
  TemplateReader reader(xml, file);
  auto made = std::make_shared<NodeTemplate>();
  made->prototype = reader.Read();
  return made;
}

std::shared_ptr<AnimationClips> ParseClips(std::string_view xml, std::string_view file) {
  const XmlFile source(xml, file);
  return ReadClipsBelow(source, source.Root(), Look::Current());
}

std::shared_ptr<Look> ParseLook(std::string_view xml, std::string_view file) {
  const XmlFile source(xml, file);
  auto look = std::make_shared<Look>();
  for (auto element : Elements(source.Root())) {
    const std::string name = element.attribute("name").value();
    if (element.name() == std::string_view("Color")) {
      if (!look->colors[name].Parse(element.attribute("value").value()))
        source.Report(element, "{0} is no colour", name);
    } else if (element.name() == std::string_view("Style")) {
      auto& style = look->styles[name];
      // A base style is copied in where its attribute stands, and SetStyle applies entries in
      // order. So with style before size the own size wins over that of the base; with size first,
      // the base's wins. Only styles above are known, and the address test keeps a style from
      // being inserted into itself.
      for (auto attribute : element.attributes()) {
        if (attribute.name() == std::string_view("name")) continue;
        if (attribute.name() != std::string_view("style"))
          style.emplace_back(attribute.name(), attribute.value());
        else if (const auto base = look->styles.find(attribute.value());
                 base != look->styles.end() && &base->second != &style)
          style.insert(style.end(), base->second.begin(), base->second.end());
        else
          source.Report(element, "there is no style '{0}' above", attribute.value());
      }
    } else {
      source.Report(element, "here should be a <Color> or a <Style>");
    }
  }
  return look;
}

}  // namespace engine
