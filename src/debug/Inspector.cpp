/*
 * Walks a value by its schema and lays out widgets for it: Inspect picks a method by the kind, the
 * methods call Inspect again for what lies inside, and each passes up whether something changed.
 * Lists and maps are gathered, filtered, sorted and split into pages before their elements are
 * laid out. A path grows from its parent's and serves as the key of folds, searches and widgets,
 * so it has to stay the same from frame to frame.
 */
#include "debug/Inspector.h"

#include <imgui.h>

#include "debug/ImGuiSheet.h"
#include "debug/Widgets.h"
#include "engine/core/ClassName.h"

namespace DataInspector {
namespace {

constexpr double kPauseSeconds = 0.5, kRefilterSeconds = 1;
constexpr int kLargestList = 100'000;

// Unindents in the destructor, so that every way out of a scope restores the margin. The width is
// at least 1 because ImGui takes 0 as a request for its default indent.
class Indent {
 public:
  explicit Indent(int width) : width_(static_cast<float>(std::max(width, 1))) { ImGui::Indent(width_); }
  ~Indent() { ImGui::Unindent(width_); }

 private:
  const float width_;
};

Json ToJson(const Schema& schema, const void* value) { return Json::Parse(WriteJson(schema, value)); }

using Visit = std::function<void(const void* key, void* element)>;
// The schema takes a plain function and a context pointer, so the visitor travels as the context.
// The const is cast away because the inspector edits elements in place.
void Each(Slot collection, Visit visit) {
  collection.schema.each(collection.value, &visit, [](void* context, const void* key, const void* element) {
    (*static_cast<Visit*>(context))(key, const_cast<void*>(element));
  });
}

// Fields of the base come first, from the root of the inheritance down.
void CollectFields(const Schema& record, std::vector<Field>& fields) {
  if (record.base) CollectFields(record.base(), fields);
  fields.insert(fields.end(), record.fields.begin(), record.fields.end());
}

// Features rely on it that no record in a list is absent.
void Append(Slot list) {
  void* added = list.schema.add(list.value, nullptr);
  const auto& element = list.schema.element();
  if (element.kind == Schema::Holder) element.add(added, nullptr);
}

}  // namespace

// With keys at 10.0, 10.4, 10.8 and 11.1 seconds, the text is applied at 11.1, more than a second
// after the start. If the typing then stops, inputStart_ is cleared once over 0.5 seconds have
// passed, and the last text is applied at once. This must therefore run on frames without a key
// too.
void Search::Update(bool wasEdited, double now) {
  if (wasEdited) {
    lastTextChange_ = now;
    inputStart_ = inputStart_.value_or(now);
  } else if (now - lastTextChange_ > kPauseSeconds) {
    inputStart_.reset();
  }
  const bool isDue = !inputStart_ || now - std::max(*inputStart_, lastFilterChange_) > kRefilterSeconds;
  if (text == filter_ || !isDue) return;
  filter_ = text;
  lastFilterChange_ = now;
}

bool Inspector::Inspect(const std::string& name, const std::string& path, Slot slot) {
  const auto kind = slot.schema.kind;
  // A holder gets no fold of its own: its content appears under the same name and path.
  if (kind == Schema::Holder) return InspectHolder(name, path, slot);
  if (kind != Schema::Record && kind != Schema::List && kind != Schema::Map) return InspectScalar(name, path, slot);

  const bool isOpen = Foldout(name, path);
  const bool isRecord = kind == Schema::Record;
  Widgets::Hint(isRecord ? std::string(slot.schema.name) : Format("Count: {0}", {slot.schema.size(slot.value)}));
  if (!isOpen) return false;
  const Indent indent(options.indentOffset);
  return isRecord ? InspectFields(path, slot) : InspectElements(path, slot);
}

bool Inspector::Inspect(const std::string& path, Node& node) {
  const bool isOpen = Foldout(CutName(node.Name()), path);
  if (!node.Active()) Widgets::Hint("hidden");
  if (!isOpen) return false;

  const Indent indent(options.indentOffset);
  bool isActive = node.Active();
  bool wasChanged = Inspect("active", path + ".active", {&isActive, GetSchema<bool>()});
  // The checkbox edits a copy, and the node is switched after the widgets, when this walk over its
  // components and children is over.
  if (wasChanged) ImGuiSheet::Composing().Later({&node, [&node, isActive] { node.SetActive(isActive); }});
  for (auto* component : node.Components()) {
    const auto name = ClassName(typeid(*component));
    // The cast to void* gives the start of the whole object, whatever its class, and the field
    // offsets are added to that address.
    if (const auto schema = component->Type().schema)
      wasChanged |= Inspect(name, path + "." + name, {dynamic_cast<void*>(component), schema()});
    else
      Widgets::Label(name);
  }
  for (auto* child : node.Children()) wasChanged |= Inspect(Format("{0}.{1}", {path, child->Id()}), *child);
  return wasChanged;
}

// Returns the state from before the press, so that the sign on the button agrees with what is laid
// out in this frame. The contents appear or vanish in the next one.
bool Inspector::Foldout(const std::string& label, const std::string& path) {
  const bool wasOpen = open_.contains(path);
  ImGui::PushStyleColor(ImGuiCol_Button, 0);
  const bool wasPressed = Widgets::Button((wasOpen ? "- " : "+ ") + label, path);
  ImGui::PopStyleColor();
  if (wasPressed && wasOpen) open_.erase(path);
  if (wasPressed && !wasOpen) open_.insert(path);
  return wasOpen;
}

bool Inspector::InspectScalar(const std::string& name, const std::string& path, Slot slot) {
  Widgets::Label(name);
  Widgets::Column(static_cast<float>(options.labelWidth));
  // A link is shown but not edited. A component is represented by the name of its node.
  if (slot.schema.kind == Schema::Link) {
    auto* linked = slot.schema.linked(slot.value);
    auto* node = dynamic_cast<Node*>(linked);
    if (auto* component = dynamic_cast<Component*>(linked)) node = component->GetNode();
    Widgets::Label(node ? node->Name() : "-");
    return false;
  }
  const auto written = Widgets::Edit(path, slot.schema, ToJson(slot.schema, slot.value));
  return written && ReadText(slot.schema, slot.value, *written);
}

bool Inspector::InspectHolder(const std::string& name, const std::string& path, Slot slot) {
  void* held = nullptr;
  // An empty holder has nothing to visit, which leaves held null and leads to the "+" button.
  Each(slot, [&](const void*, void* value) { held = value; });
  if (held) return Inspect(name, path, {held, slot.schema.element()});
  Widgets::Label(name);
  Widgets::Hint("null");
  ImGui::SameLine();
  if (!Widgets::Button("+", path + "+")) return false;
  slot.schema.add(slot.value, nullptr);
  return true;
}

bool Inspector::InspectFields(const std::string& path, Slot record) {
  std::vector<Field> fields;
  CollectFields(record.schema, fields);
  if (options.sortFields) std::ranges::sort(fields, {}, &Field::name);
  bool wasChanged = false;
  for (auto& field : fields) {
    const std::string name(field.name);
    // The offset is added to the start of the whole record, also for fields that come from a base.
    wasChanged |= Inspect(name, path + "." + name, {static_cast<char*>(record.value) + field.offset, field.schema()});
  }
  return wasChanged;
}

bool Inspector::InspectElements(const std::string& path, Slot slot) {
  // After a change of size the elements are left out until the next frame.
  if (slot.schema.kind == Schema::List && InspectSize(path, slot)) return true;
  Collection collection{.path = path, .slot = slot};
  const bool wasChanged = InspectPages(collection, ShownElements(path, slot));
  if (!collection.removed) return wasChanged;
  // Removal waits until all rows are laid out, because the elements gathered before hold raw
  // pointers into the collection.
  slot.schema.remove(slot.value, *collection.removed);
  return true;
}

// Entering 5 for a list of 3 appends two records; entering -1 is clamped to 0 and removes the
// indices 2, 1 and 0. Going from the back keeps the remaining indices valid. An entry that clamps
// to the present size counts as no change.
bool Inspector::InspectSize(const std::string& path, Slot list) {
  const auto size = list.schema.size(list.value);
  int entered = static_cast<int>(size);
  if (!Inspect("Size", path + ".Size", {&entered, GetSchema<int>()})) return false;
  const auto wanted = static_cast<std::size_t>(std::clamp(entered, 0, kLargestList));
  for (auto left = size; left > wanted; --left) list.schema.remove(list.value, left - 1);
  while (list.schema.size(list.value) < wanted) Append(list);
  return wanted != size;
}

std::vector<Inspector::Element> Inspector::ShownElements(const std::string& path, Slot collection) {
  std::vector<Element> elements;
  Each(collection, [&](const void* key, void* value) {
    const auto index = elements.size();
    // A list gives no keys, so the position serves as one. The index is kept beside the key
    // because filtering and sorting move the elements, while removal needs the original position.
    if (!key) return elements.push_back({std::to_string(index), index, value});
    const auto& kind = collection.schema.key();
    elements.push_back({Widgets::Written(kind, ToJson(kind, key)), index, value});
  });

  // The size is taken before filtering, so a search that leaves few matches does not remove its
  // own box.
  if (std::ssize(elements) < options.showSearchAtSize) {
    searches_.erase(path);
  } else {
    auto& search = searches_[path];
    Widgets::Label("Search: ");
    Widgets::Column(static_cast<float>(options.labelWidth));
    search.Update(Widgets::TextField(path + ".Search", search.text), Clock::UnscaledTime());
    std::erase_if(elements, [&](const Element& each) { return each.key.find(search.Filter()) == std::string::npos; });
  }

  // Numbers by their value, and after them texts.
  const auto rank = [](const Element& each) { return std::pair(Json(each.key).Get<double>(HUGE_VAL), each.key); };
  // By value 9 comes before 10, which a comparison of texts would reverse.
  if (options.sortFields) std::ranges::sort(elements, {}, rank);
  return elements;
}

// With 30 rows and 1000 elements, the page size grows from 30 to 900, giving pages of 900 and 100.
// The first splits again into 30 pages of 30, the second into 30, 30, 30 and 10. At least 2 rows
// are needed, or the page size would never grow and the loop would not end.
bool Inspector::InspectPages(Collection& collection, std::span<const Element> elements) {
  const auto rows = static_cast<std::size_t>(std::max(options.listBucketSize, 2));
  bool wasChanged = false;
  if (elements.size() <= rows) {
    for (auto& element : elements) wasChanged |= InspectElement(collection, element);
    return wasChanged;
  }
  auto pageSize = rows;
  while (pageSize * rows < elements.size()) pageSize *= rows;
  for (std::size_t first = 0; first < elements.size(); first += pageSize) {
    const auto page = elements.subspan(first, std::min(pageSize, elements.size() - first));
    // The page's path holds its first and last keys, so a page with other ends has a fold of its
    // own. Elements take their paths from the collection, so their folds do not depend on the
    // paging.
    const auto path = Format("{0}[{1}~{2}]", {collection.path, page.front().key, page.back().key});
    if (!Foldout(CutName(page.front().key) + ", ...", path)) continue;
    const Indent indent(options.indentOffset);
    wasChanged |= InspectPages(collection, page);
  }
  return wasChanged;
}

bool Inspector::InspectElement(Collection& collection, const Element& element) {
  const auto path = collection.path + "." + element.key;
  const auto& schema = collection.slot.schema.element();
  if (schema.kind == Schema::Holder) {
    ImGui::PushStyleColor(ImGuiCol_Button, IM_COL32(170, 50, 50, 255));  // unlike the "-" that only folds
    if (Widgets::Button("-", path + "-")) collection.removed = element.index;
    ImGui::PopStyleColor();
    ImGui::SameLine();
  }
  // Only the label is shortened; the path keeps the full key, so that long keys with equal ends
  // stay apart.
  return Inspect(CutName(element.key), path, {element.value, schema});
}

// Counts UTF-8 characters by skipping continuation bytes, so that a cut never splits one. Up to 27
// characters stay whole; 40 become the first 12, three dots and the last 12, which is 27 again.
std::string CutName(std::string key) {
  constexpr std::size_t kLongest = 27, kKept = 12;
  std::erase(key, '\n');
  std::vector<std::size_t> letters;  // where each begins
  for (std::size_t at = 0; at < key.size(); ++at)
    if ((key[at] & 0xc0) != 0x80) letters.push_back(at);
  if (letters.size() <= kLongest) return key;
  return key.substr(0, letters[kKept]) + "..." + key.substr(letters[letters.size() - kKept]);
}

}  // namespace DataInspector
