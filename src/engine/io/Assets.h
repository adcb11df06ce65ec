#pragma once
// Assets are what the game shows, plays and reads: pictures, sounds, texts, templates, clips. Whoever uses one holds
// the shared pointer; what nobody holds is freed. They come by path, whatever its case, from the source that the game
// sets up once.
//   auto sprite = LoadAsset<Sprite>("MergeIconAtlas/garden_3");     none when it is missing

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Math.h"
#include "engine/core/Schema.h"

namespace engine {

class Node;

struct Asset {
  std::string name;
  virtual ~Asset() = default;
  static constexpr std::string_view kAsset = "Asset";  // of any kind
};

// Pixels in memory, four bytes each: red, green, blue, alpha, not premultiplied, the top row first.
struct Texture : Asset {
  int width = 0, height = 0;
  std::vector<std::uint32_t> pixels;
  std::uint32_t version = 0;      // rises with every change of the pixels, so that a copy elsewhere can follow
  std::shared_ptr<Texture> half;  // itself in half the size, made when it is drawn small
  static constexpr std::string_view kAsset = "Texture";
};

struct Sprite : Asset {
  std::shared_ptr<Texture> texture;
  int x = 0, y = 0, width = 0, height = 0;  // its part of the texture, in pixels from the top left
  Vec2 pivot{0.5f, 0.5f};
  float left = 0, right = 0, top = 0, bottom = 0;  // the borders that keep their size when it is sliced, in pixels
  float pixelsPerUnit = 1;                         // of layout
  static constexpr std::string_view kAsset = "Sprite";
};

// Names of assets are equal whatever their case. Below 0 when `a` comes first.
int CompareNames(std::string_view a, std::string_view b);
std::string ToLower(std::string_view name);

struct SpriteAtlas : Asset {
  std::vector<std::shared_ptr<Sprite>> sprites;  // sorted by name, whatever its case
  std::shared_ptr<Sprite> Find(std::string_view sprite) const;
  static constexpr std::string_view kAsset = "SpriteAtlas";
};

struct TextAsset : Asset {
  std::string text;
  static constexpr std::string_view kAsset = "TextAsset";
};

struct AudioClip : Asset {
  int channels = 1, rate = 44100;
  std::vector<std::int16_t> samples;
  std::string encoded;       // stands for the samples of music, which is decoded while it plays
  double encodedLength = 0;  // in seconds
  double Length() const {
    return encoded.empty() ? static_cast<double>(samples.size()) / channels / rate : encodedLength;
  }
  static constexpr std::string_view kAsset = "AudioClip";
};

struct FontData;
struct Font : Asset {
  std::shared_ptr<FontData> data;
  static constexpr std::string_view kAsset = "Font";
};

// A tree of nodes that is no part of the scene, to be copied into it.
struct NodeTemplate : Asset {
  ~NodeTemplate() override;
  Node* prototype = nullptr;
  Node* Create(Node* parent = nullptr) const;
  static constexpr std::string_view kAsset = "NodeTemplate";
};

// One value of one node over time.
struct AnimationCurve {
  enum Value { Position, Size, Scale, Rotation, Alpha, Tint, Fill, Active };
  std::string path;  // of the node, from the animator's; empty for its own
  Value value = Position;
  struct Key {
    float time = 0;
    std::array<float, 4> values{};
    Ease ease = Ease::InOutSine;  // of the way to this key
  };
  std::vector<Key> keys;  // by time; one at least
  std::array<float, 4> At(float time) const;
};
struct AnimationClip {
  std::string name;
  float length = 0;
  bool loop = false;
  std::vector<AnimationCurve> curves;
  struct Mark {
    float time = 0;
    std::string name;
  };
  std::vector<Mark> marks;
};
// A library of named states. The first one is where an animator begins.
struct AnimationClips : Asset {
  std::vector<AnimationClip> clips;
  const AnimationClip* Find(std::string_view clip) const;
  static constexpr std::string_view kAsset = "AnimationClips";
};

class AssetSource {
 public:
  virtual ~AssetSource() = default;
  // `kind` is the asset type's kAsset. Gives none, after one log line, when there is nothing of that name and kind.
  virtual std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) = 0;
  virtual bool Has(std::string_view path, std::string_view kind) { return Load(path, kind) != nullptr; }
};
void SetAssetSource(AssetSource* source);
std::shared_ptr<Asset> LoadAsset(std::string_view path, std::string_view kind);
template <class T> std::shared_ptr<T> LoadAsset(std::string_view path) {
  return std::static_pointer_cast<T>(LoadAsset(path, T::kAsset));
}
// Whether there is one, without a log line when there isn't.
bool HasAsset(std::string_view path, std::string_view kind);
template <class T> bool HasAsset(std::string_view path) { return HasAsset(path, T::kAsset); }

// What came with the game and lies in no bundle of its own, such as settings. None, after a log line, when it is
// missing.
std::shared_ptr<Asset> LoadBuiltIn(std::string_view path, std::string_view kind);
template <class T> std::shared_ptr<T> LoadBuiltIn(std::string_view path) {
  return std::static_pointer_cast<T>(LoadBuiltIn(path, T::kAsset));
}

// In a template an asset is written as its path.
template <class T>
requires std::derived_from<T, Asset>
struct SchemaFor<std::shared_ptr<T>> {
  static const Schema& Get() {
    static constexpr Schema schema{.kind = Schema::Text,
                                   .name = T::kAsset,
                                   .parse =
                                       [](void* held, std::string_view path) {
                                         auto& asset = *static_cast<std::shared_ptr<T>*>(held);
                                         asset = path.empty() ? nullptr : LoadAsset<T>(path);
                                         return path.empty() || asset;
                                       },
                                   .print =
                                       [](const void* held) {
                                         auto& asset = *static_cast<const std::shared_ptr<T>*>(held);
                                         return asset ? asset->name : std::string();
                                       },
                                   .assign = &detail::Assign<std::shared_ptr<T>>};
    return schema;
  }
};

}  // namespace engine
