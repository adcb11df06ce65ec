/*
 * Writes the prefabs, atlases and tables of the decoration maps from short descriptions of their
 * areas. For each world in the table WriteMap takes the descriptions out of the content and lets
 * an AreaWriter write each one, while World gathers blocks, paths and far things from them all.
 * Only then are the far things painted into the grounds, as they may reach into a neighbour's
 * land, and the blocks sorted into chunks. A mistake in one element is reported and the others go
 * on.
 */
#include "Map.h"

#include <cmath>
#include <list>
#include <set>
#include <sstream>

#include "Convert.h"
#include "engine/core/Xml.h"
#include "engine/scene/Engine.h"

namespace {

using Xml = pugi::xml_node;

constexpr float kPixels = 100;             // to a unit of the map
constexpr float kDepth = 0.577;            // for each unit up the map
constexpr float kFlat = 20, kGround = 50;  // further back
constexpr float kPartDepth = 0.001;        // nearer, for each part of a design
constexpr Vec2 kLeastChunk{9.5, 12.5};     // more than half of what the camera ever shows

// A missing attribute and one that can't be read both give the other value.
Vec2 Numbers(pugi::xml_attribute attribute, Vec2 otherwise = {}) {
  Vec2 value;
  return value.Parse(attribute.value()) ? value : otherwise;
}

// Descriptions count downwards, as pictures do.
Vec2 Up(Vec2 place) { return {place.x, -place.y}; }

Rect Around(const Rect& a, const Rect& b) {
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)},
                       {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)});
}

void Set(Xml element, const char* name, const std::string& value) {
  (element.attribute(name) ? element.attribute(name) : element.append_attribute(name)).set_value(value.c_str());
}

Xml Add(Xml parent, const char* tag, const std::string& name) {
  auto element = parent.append_child(tag);
  Set(element, "name", name);
  return element;
}

// The depth follows from the height, so that what stands higher up lies behind: at 2, 10 with 20
// further back gives "2.000 10.000 25.770".
Xml Place(Xml element, Vec2 at, float back = 0) {
  Set(element, "position", Format("{0:F3} {1:F3} {2:F3}", {at.x, at.y, at.y * kDepth + back}));
  return element;
}

// Without a declaration, because PaintFarThings puts such text into the middle of another file.
std::string Print(const pugi::xml_document& document) {
  std::ostringstream text;
  document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
  return text.str();
}

// A sprite as its atlas describes it.
struct Drawing {
  std::string atlas;
  // Belongs to a file that World keeps, and is valid as long as that World.
  Xml element;

  std::string Name() const { return element.attribute("name").value(); }
  bool Flat() const { return element.attribute("flat").as_bool(); }
  // In units of the map, around the point where the sprite is placed. A sprite without a size has
  // its atlas's, and without a pivot it is centred: 200 by 100 pixels at 0, 0 reach from -1, -0.5
  // to 1, 0.5.
  Rect Bounds(Vec2 at = {}) const {
    const auto size = Numbers(element.attribute("size"), Numbers(element.parent().attribute("size"))) / kPixels;
    const auto corner = at - size * Numbers(element.attribute("pivot"), {0.5, 0.5});
    return Rect::Between(corner, corner + size);
  }
};

// Everything that the description of one world needs to know, and what is gathered from its areas.
struct World {
  Content& content;
  Json tables;
  std::string folder;
  // Copies, so that elements and their offsets keep to the text as it was read while the content's
  // own sources move or change.
  std::map<std::string, std::pair<Source, std::unique_ptr<XmlFile>>> files;  // by their names without ending
  struct Block {
    int area, point;  // point 0 is the area's scenery
    Rect bounds;
  };
  std::vector<Block> blocks;
  Json::List paths;
  struct FarThing {
    Drawing drawing;
    Vec2 at;
    Xml thing;
  };
  std::multimap<float, FarThing, std::greater<>> far;  // the hindmost first

  // Searches the table from its start and throws if the id isn't there, which the callers' Try
  // turns into a report.
  const Json& Row(std::string_view table, int id) const {
    for (auto& row : tables[table].Elements())
      if (row["Id"].Get<int>() == id) return row;
    throw std::runtime_error(Format("the table {0} has no row {1}", {table, id}));
  }

  // Gives the content's own source, which may be changed through the pointer. Adding to its folder
  // can move it, so the pointer is for use at once.
  Source* SourceOf(const std::string& name) {
    for (auto& [path, sources] : content.folders)
      for (auto& source : sources)
        if (path.starts_with(folder) && source.name == name + ".xml") return &source;
    return nullptr;
  }

  Xml Read(const std::string& name) {
    // An unknown name leaves an empty entry and gives an empty element. The next call looks for it
    // again.
    auto& [kept, xml] = files[name];
    if (const auto* source = xml ? nullptr : SourceOf(name)) {
      kept = *source;
      xml = std::make_unique<XmlFile>(kept.bytes, kept.file);
    }
    return xml ? xml->Root() : Xml();
  }

  Drawing Find(const std::string& sprite, std::initializer_list<std::string> atlases) {
    // The first atlas that has the sprite wins, so the order is one of preference. Pieces are
    // passed over, since they aren't drawn as sprites of their own.
    for (auto& atlas : atlases)
      if (const auto element = Read(atlas).find_child_by_attribute("name", sprite.c_str());
          element && !element.attribute("piece").as_bool())
        return {atlas, element};
    throw std::runtime_error("there is no sprite '" + sprite + "' in " + *atlases.begin());
  }

  Vec2 Marker(const std::string& name) {
    // Searches the whole tree, however deep the node lies. A node without a readable position
    // counts as lying at zero.
    const auto marker = Read("WorldMap").find_node([&](Xml node) { return node.attribute("name").value() == name; });
    Vec3 place;
    if (!marker) throw std::runtime_error("the world's map has no node " + name);
    return place.Parse(marker.attribute("position").value()) ? place : Vec3();
  }
};

// Copies a sprite into another atlas, after all that it copies itself.
Xml AddPiece(Xml atlas, Xml sprite) {
  const auto find = [](Xml in, pugi::xml_attribute name) { return in.find_child_by_attribute("name", name.value()); };
  // A sprite that several others copy is added once, by whichever comes first.
  if (const auto there = find(atlas, sprite.attribute("name"))) return there;
  // Only copies of sprites that stand earlier in the atlas are followed. The offsets thus fall
  // with each step, and the recursion ends even where sprites name each other.
  for (auto copy : sprite.children("Copy"))
    if (const auto piece = find(sprite.parent(), copy.attribute("sprite"));
        piece && piece.offset_debug() < sprite.offset_debug())
      AddPiece(atlas, piece);
  auto piece = atlas.append_copy(sprite);
  Set(piece, "piece", "true");
  return piece;
}

// Turns the description of one area into its prefabs and atlases. Write has to run for all areas
// of a world before PaintFarThings runs for any, as the first collects the far things and notes
// where the ground lies, and the second needs both.
class AreaWriter {
 public:
  AreaWriter(World& world, const Source& source)
      : world_(world), source_(source), xml_(source.bytes, source.file), id_(xml_.Root().attribute("id").value()) {}

  void Write() {
    // First of all, because blocks, far things and paths are reckoned from the origin. Without a
    // marker it stays as it was made, and the rest is still written so that its mistakes are told
    // too.
    Try(xml_.Root(), [&] { origin_ = world_.Marker(id_); });
    pugi::xml_document document;
    auto area = Add(document, "AreaScenery", id_);
    Set(area, "path", world_.folder + "/Prefabs/Area/" + id_ + "_Scenery");
    Set(area, "atlas", "Ground" + id_);
    // Each point has a Try of its own, so a broken one is left out and the area is saved with the
    // others.
    for (auto point : xml_.Root().children("Point")) Try(point, [&] { WritePoint(area, point); });
    Save("Prefabs/Area", id_, document);
    Try(xml_.Root(), [&] { WriteScenery(); });
    for (auto thing : Elements(xml_.Root().child("Far")))
      Try(thing, [&] {
        const auto at = origin_ + Up(Numbers(thing.attribute("at")));
        world_.far.emplace(at.y, World::FarThing{world_.Find(thing.name(), {"Plants"}), at, thing});
      });
  }

  // Nothing ever stands behind the far woods, so they cost nothing as a part of the ground, also those of a neighbour.
  void PaintFarThings() {
    // Empty if WriteScenery failed, which has been reported by then.
    if (!ground_) return;
    const auto& [ground, land] = *ground_;
    // Pixels of the ground's picture to a unit of the world: a picture 2000 wide that is stretched
    // over 40 units has 50.
    const float scale = ground.Bounds().width * kPixels / land.width;
    pugi::xml_document pieces, layers;
    for (auto& [height, far] : world_.far) {
      const auto bounds = far.drawing.Bounds(far.at);
      // Far things of all areas come by here; those that don't overlap this land are none of its
      // business.
      if (bounds.Intersection(land).width <= 0) continue;
      // Once is enough, as all far things come from the same atlas, Plants.
      if (!pieces.first_child()) pieces.append_copy(far.drawing.element.parent().child("defs"));
      AddPiece(pieces, far.drawing.element);
      auto layer = layers.append_child("Copy");
      Set(layer, "sprite", far.drawing.Name());
      Set(layer, "size", (bounds.Size() * scale).Print());
      // From the upper left corner of the land, counted downwards: a centre 3 units to the right
      // of it and 2 below comes to 150, 100 at 50 pixels a unit.
      Set(layer, "at", (Up(bounds.Center() - Vec2{land.x, land.Max().y}) * scale).Print());
      for (auto* name : {"flip", "color"}) layer.append_copy(far.thing.attribute(name));
    }
    if (!layers.first_child()) return;
    // Without new lines, so that a mistake in the ground is still told with its own.
    auto& text = world_.SourceOf(ground.atlas)->bytes;
    // The offset points at the tag's name, one behind its bracket. It was taken from the copy that
    // World read, and fits because the ground's text hasn't been changed since.
    const auto begin = static_cast<std::size_t>(ground.element.offset_debug()) - 1;
    // The later place comes first, so that "begin" still holds for the second insertion. The
    // layers go to the end of the ground sprite, and the pieces before it, since copied sprites
    // have to stand earlier.
    text.insert(std::min(text.find("</Sprite>", begin), text.size()), Print(layers));
    text.insert(begin, Print(pieces));
  }

 private:
  // Runs one step and tells its exception with the line of the element. What the step had done
  // until then stays.
  void Try(Xml element, const std::function<void()>& step) const {
    try {
      step();
    } catch (const std::exception& error) {
      xml_.Report(element, "{0}", error.what());
    }
  }

  // The description's file goes along with the new source, so a mistake found in it later leads
  // back to what a person wrote.
  void Save(const std::string& folder, const std::string& name, const pugi::xml_document& document) {
    world_.content.Add(world_.folder + "/" + folder,
                       {name + ".xml", Print(document), source_.file + " (" + name + ")"});
  }

  // The area's own atlas comes before the shared one, so an area can have its own version of a
  // plant.
  Drawing Plant(Xml thing) { return world_.Find(thing.name(), {"Build" + id_ + "Atlas", "Plants"}); }
  Drawing Design(int item) {
    return world_.Find(world_.Row("item", item)["BuildingIcon"].Get<std::string>(), {"Area" + id_ + "Atlas"});
  }

  static Xml Show(Xml parent, const char* name, const Drawing& drawing, Xml thing) {
    auto picture = Add(parent, "SpriteRenderer", name);
    Set(picture, "sprite", drawing.atlas + "/" + drawing.Name());
    if (thing.attribute("flip").as_bool()) Set(picture, "flipX", "true");
    if (const auto color = thing.attribute("color")) Set(picture, "color", color.value());
    return picture;
  }

  void WriteScenery() {
    pugi::xml_document document;
    auto scenery = Add(document, "Node", "Scenery");
    const auto ground = world_.Find("ground", {"Ground" + id_});
    const auto size = Numbers(xml_.Root().attribute("ground"));
    // The ground has its anchor at the area's origin and lies behind the flat things, which are 20
    // back, not 50.
    auto picture = Place(Show(scenery, "Ground", ground, {}), {}, kGround);
    picture.set_name("AreaGround");
    Set(picture, "extent", size.Print());
    for (auto thing : Elements(xml_.Root().child("Always")))
      Try(thing, [&] {
        const auto drawing = Plant(thing);
        // Flat things lie 20 further back than upright ones, so a path doesn't cover a tree that
        // stands higher up.
        Place(Show(scenery, thing.name(), drawing, thing), Up(Numbers(thing.attribute("at"))), drawing.Flat() * kFlat);
      });
    Save("Prefabs/Area", id_ + "_Scenery", document);
    const Vec2 overhang{2, 0};  // of its trees
    // The pivot tells which point of the ground lies at the origin: with a size of 40 by 30, the
    // pivot 0 1 and the origin 10, 50 the lower left corner is 10, 20.
    const auto corner = origin_ - size * Numbers(ground.element.attribute("pivot"));
    ground_.emplace(ground, Rect::Between(corner, corner + size));
    world_.blocks.push_back({std::stoi(id_), 0, Rect::Between(corner - overhang, corner + size + overhang)});
  }

  // Writes a prefab for the neglected state and for each item to choose from, and the node where
  // they appear. The block takes in all of them, so that it needn't change with the choice.
  void WritePoint(Xml area, Xml point) {
    const int id = point.attribute("id").as_int();
    auto& row = world_.Row("nodes", id);
    const auto at = Up(Numbers(point.attribute("at")));
    const int before = row["DefaultItem"].Get<int>();
    auto bounds = WriteDesign(before, 0, point, point.child("Neglected"));
    // Choices count from 1, as 0 is the neglected state.
    for (int choice = 0; auto& item : row["ItemList"].Elements())
      bounds = Around(bounds, WriteDesign(item.Get<int>(), ++choice, point, point.child("Restored")));
    const auto corner = origin_ + at + bounds.Min();
    // Bounds are relative to the point until here; chunks compare them in the world.
    world_.blocks.push_back({std::stoi(id_), id, Rect::Between(corner, corner + bounds.Size())});

    auto node = Place(Add(area, "Node", std::to_string(id)), at);
    const auto neglected = Design(before).Bounds(), built = Design(row["ItemList"][0].Get<int>(before)).Bounds();
    // Negative because Up turns it around: if the neglected design reaches 3 units up, the tip is
    // at 2.4.
    Place(Add(node, "Node", "Tip"), Up(Numbers(point.attribute("tip"), {0, -neglected.Max().y * 0.8f})));
    Place(Add(node, "Node", "CameraTip"), {0, built.y + built.height / 3});
  }

  // Returns how far it reaches around its point.
  Rect WriteDesign(int item, int choice, Xml point, Xml around) {
    const auto name = std::to_string(item), folder = "Prefabs/Building/" + id_ + "/" + name;
    const auto drawing = Design(item);
    const auto own = drawing.Bounds();
    pugi::xml_document atlas, document;
    const auto sprite = CutOut(atlas.append_child("Atlas"), drawing.element);
    // Saved while the layers still tell their parts, which the next line takes away for the atlas
    // that shows the design whole. The neglected state isn't built up from parts and gets no such
    // atlas.
    if (choice > 0) Save(folder, "Parts" + name, atlas);
    for (auto layer : Elements(sprite)) layer.remove_attribute("part");
    Save(folder, "Design" + name, atlas);

    auto design = Add(document, "PolygonCollider", name);
    Set(design, "points", Format("{0} {1}, {2} {1}, {2} {3}, {0} {3}", {own.x, own.y, own.Max().x, own.Max().y}));
    // What was neglected sinks away in one piece, between two rings of weeds.
    auto whole = Place(Add(design, "Node", choice > 0 ? "Whole" : "2"), {}, -kPartDepth);
    // With no part named any more everything belongs to part 1, hence the "-1".
    Set(Add(whole, "SpriteRenderer", "Picture"), "sprite", Format("Design{0}/{1}-1", {name, drawing.Name()}));
    Add(design, "Node", "vexSmoke_2");
    // Things come after the last part: a design of four parts has its first ring at step 5. The
    // neglected state has no parts, so its weeds begin at 1.
    const int steps = choice > 0 ? AddParts(design, drawing, "Parts" + name) : 0;
    const auto bounds = AddThings(design, point, around, choice, steps + 1);
    Save(folder, name, document);
    return Around(own, bounds);
  }

  // Makes an atlas of one sprite, with the settings and definitions of the atlas it comes from and
  // the pieces it copies. The mark that AddPiece set is removed again, or the sprite itself would
  // count as a piece.
  static Xml CutOut(Xml atlas, Xml sprite) {
    for (auto attribute : sprite.parent().attributes()) atlas.append_copy(attribute);
    atlas.remove_attribute("icon");
    Set(atlas, "parts", "true");
    for (auto definitions : sprite.parent().children("defs")) atlas.append_copy(definitions);
    auto copy = AddPiece(atlas, sprite);
    copy.remove_attribute("piece");
    return copy;
  }

  static Xml Group(Xml design, const char* controller) {
    const auto group = design.find_child_by_attribute("name", controller);
    return group ? group : Add(design, "Node", controller);
  }

  // The first part spreads on the ground, the others land on it. Returns the number of the last.
  static int AddParts(Xml design, const Drawing& drawing, const std::string& atlas) {
    // Part 1 is there even if no layer names it, and layers without a number belong to it. The set
    // sorts the numbers, so the last one is the highest.
    std::set<int> parts{1};
    for (auto layer : Elements(drawing.element)) parts.insert(layer.attribute("part").as_int(1));
    const auto bounds = drawing.Bounds();
    for (int part : parts) {
      auto node = Add(part == 1 ? Group(design, "Floor_Common") : design, "Node", std::to_string(part));
      // Part 3 lies 0.003 nearer than the design, so later parts cover earlier ones.
      Place(node, {}, -kPartDepth * static_cast<float>(part));
      Set(Add(node, "DesignPart", "Picture"), "picture", Format("{0}/{1}-{2}", {atlas, drawing.Name(), part}));
    }
    if (const int last = *parts.rbegin(); last > 2)
      Place(Add(design, "Node", "vexClean_" + std::to_string(last)), {0, bounds.Max().y / 2});
    return *parts.rbegin();
  }

  // What grows around a design comes in two rings after it, and weeds go before and after what was neglected.
  Rect AddThings(Xml design, Xml point, Xml around, int choice, int firstStep) {
    constexpr float kInnerRing = 2;
    Rect bounds;
    for (auto thing : Elements(around))
      Try(thing, [&] {
        // A thing without "with" takes the current choice as its own and so appears around all
        // designs of the point.
        if (thing.attribute("with").as_int(choice) != choice) return;
        const auto drawing = Plant(thing);
        // Descriptions give places within the area, but the prefab stands at its point.
        const auto at = Up(Numbers(thing.attribute("at")) - Numbers(point.attribute("at")));
        bounds = Around(bounds, drawing.Bounds(at));
        // Living things are there from the start and take no step, though their bounds count.
        if (thing.attribute("life")) return AddLife(design, thing, drawing, at);
        // Within two units a thing has the first step, beyond that the next. Around the neglected
        // state the steps are 1 and 3, which leaves 2 to the picture itself.
        const auto step = std::to_string(firstStep + (at.Length() > kInnerRing) * (choice > 0 ? 1 : 2));
        auto group = Group(design, choice == 0 ? "DisappearPlant_01" : drawing.Flat() ? "Floor_Common" : "Appear_01");
        Show(Place(Add(group, "Node", step), at, drawing.Flat() * kFlat), "Picture", drawing, thing);
        const auto effect = (choice > 0                     ? "vexFlower_"
                             : firstStep == std::stoi(step) ? "vexLeaf01_"
                                                            : "vexLeaf02_") +
                            step;
        // One effect for each step of a group is enough; it plays where the first thing of that
        // step stands.
        if (!group.find_child_by_attribute("name", effect.c_str())) Place(Add(group, "Node", effect), at);
      });
    return bounds;
  }

  void AddLife(Xml design, Xml thing, const Drawing& drawing, Vec2 at) {
    auto loop = Place(Add(design, "Animator", std::string("Loop_") + thing.name()), at);
    Set(loop, "clips", std::string("Map/") + thing.attribute("life").value());
    if (!thing.attribute("way")) {
      Show(loop, "Picture", drawing, thing);
      return;
    }
    Show(Add(loop, "Node", "Facing"), "Picture", drawing, thing);
    // The place is part of the id, so two animals of a kind in one area have paths of their own.
    const auto id = Format("{0} {1} {2}", {id_, thing.name(), thing.attribute("at").value()});
    Set(loop.append_child("PathMoveLogic"), "_pathId", id);
    // The same thing may appear around several designs of a point. All of them refer to one path,
    // which is recorded the first time.
    if (recorded_.insert(id).second)
      world_.paths.push_back(Json::Object{{"_pathId", id}, {"_segmentLists", Record(thing)}});
  }

  // From where it stands to each place of its way and back, with a point for every frame.
  Json::List Record(Xml thing) const {
    constexpr float kFrames = 60;
    std::vector<Vec2> places{Numbers(thing.attribute("at"))};
    std::istringstream way(thing.attribute("way").value());
    // Places are divided by commas, and blanks before each are skipped: "3 4, 5 6" gives two.
    for (std::string place; std::getline(way >> std::ws, place, ',');)
      if (!places.emplace_back().Parse(place)) throw std::runtime_error("'" + place + "' is no place");
    // The lower limit keeps a speed of zero from giving a division by zero and a path without end.
    const float speed = std::max(thing.attribute("speed").as_float(0.5), 0.05f);
    auto rounded = [](float number) { return std::round(number * 1000.0) / 1000; };
    Json::List segments;
    for (std::size_t i = 0; i < places.size(); ++i) {
      // After the last place comes the first again, which closes the round.
      const auto from = origin_ + Up(places[i]), to = origin_ + Up(places[(i + 1) % places.size()]);
      // Two units at speed 0.5 take 4 seconds, so 240 points. Even between equal places there is
      // one, so no segment is empty.
      const float frames = std::max(1.0f, std::ceil((to - from).Length() / speed * kFrames));
      Json::List points;
      // The end itself is left out, as the next segment begins with it.
      for (float frame = 0; frame < frames; ++frame) {
        const auto at = Lerp(from, to, frame / frames);
        points.push_back(Json::Object{{"_x", rounded(at.x)}, {"_y", rounded(at.y)}, {"_z", rounded(at.y * kDepth)}});
      }
      // Going left turns the figure around by 180 degrees; straight up or down counts as going
      // right.
      segments.push_back(Json::Object{{"_waitTime", thing.attribute("wait").as_double()},
                                      {"_playAnimName", "walk"},
                                      {"_defaultAnimName", "idle"},
                                      {"_rotateAngle", Json::Object{{"_y", to.x < from.x ? 180 : 0}}},
                                      {"_points", std::move(points)}});
    }
    return segments;
  }

  World& world_;
  // Only referred to, so the descriptions in WriteMap have to outlive the writers.
  const Source& source_;
  XmlFile xml_;
  std::string id_;
  Vec2 origin_;                                     // its upper left corner in the world
  std::optional<std::pair<Drawing, Rect>> ground_;  // and where it lies
  std::set<std::string> recorded_;
};

// Each chunk lists all that reaches into it.
Json Chunks(World& world, int id) {
  const auto map = Rect::Between(world.Marker("MinPosition"), world.Marker("MaxPosition"));
  // Rounded down, so that chunks come out no smaller than the least size: a map 40 wide has 4
  // columns of 10. A map below that size is a single chunk.
  const int columns = std::max(1, static_cast<int>(map.width / kLeastChunk.x));
  const int rows = std::max(1, static_cast<int>(map.height / kLeastChunk.y));
  const Vec2 size{map.width / static_cast<float>(columns), map.height / static_cast<float>(rows)};
  Json::List chunks;
  for (int index = 0; index < rows * columns; ++index) {
    const int row = index / columns, column = index % columns;
    // The index runs along the rows, beginning at the corner with the smallest coordinates.
    const auto corner = map.Min() + size * Vec2{static_cast<float>(column), static_cast<float>(row)};
    Json::List blocks;
    // A block is listed in as many chunks as it overlaps. Merely touching an edge gives an area of
    // zero and doesn't count.
    for (auto& [area, point, bounds] : world.blocks)
      if (const auto common = bounds.Intersection(Rect::Between(corner, corner + size));
          common.width * common.height > 0)
        blocks.push_back(Json::Object{{"_areaId", area}, {"_nodeId", point}});
    chunks.push_back(Json::Object{{"index", index},
                                  {"row", row},
                                  {"col", column},
                                  {"minX", corner.x},
                                  {"minY", corner.y},
                                  {"sizeW", size.x},
                                  {"sizeH", size.y},
                                  {"_blocks", std::move(blocks)}});
  }
  return Json::Object{{"_mapId", id}, {"_gridRow", rows}, {"_gridCol", columns}, {"_chunks", std::move(chunks)}};
}

}  // namespace

void WriteMap(Content& content) {
  constexpr char kTables[] = "Configs/Decoration";
  const auto* document = content.Find(kTables, "DecorationConfig.json");
  const auto tables = document ? ParseOrReport(*document) : std::nullopt;
  if (!tables) return;
  Json::List paths;
  for (auto& row : (*tables)["worlds"].Elements()) {
    const auto id = row["Id"].Get<std::string>();
    World world{content, *tables, "Decoration/Worlds/World" + id};
    // Taken out, because the descriptions themselves aren't to be packed. They are declared before
    // the writers, which refer to them.
    const auto descriptions = content.Take("Map/World" + id);
    // A list builds each writer in its place and doesn't move it when more are added.
    std::list<AreaWriter> areas;
    for (auto& source : descriptions) areas.emplace_back(world, source).Write();
    // A pass of its own, since an area's ground can show far things of areas written after it.
    for (auto& area : areas) area.PaintFarThings();
    Guarded(world.folder, [&] {
      content.Add(kTables, {"DynamicMap_" + id + ".json", Chunks(world, row["Id"].Get<int>()).Write(), "Map/"});
    });
    std::ranges::move(world.paths, std::back_inserter(paths));
  }
  // One file for the paths of all worlds, written even if there are none.
  content.Add(kTables, {"PathMap.json", Json(Json::Object{{"_pathInfos", std::move(paths)}}).Write(), "Map/"});
}
