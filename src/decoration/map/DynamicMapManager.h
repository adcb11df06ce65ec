#pragma once
// DynamicMapManager follows the camera over the map. What stands in the camera's chunk and in the eight around it is
// loaded, and whatever more a wide screen shows: at once where the player looks, over some frames further out. What the
// camera has left goes a little later.

#include "decoration/map/DynamicMap.h"
#include "engine/draw/Camera.h"
#include "framework/Singleton.h"

class DecoItem;
class DecoNode;

class DynamicMapManager : public Manager<DynamicMapManager> {
 public:
  using Block = DynamicMap::Block;
  using Chunk = DynamicMap::Chunk;

  // Nothing is loaded while the camera is switched off.
  void InitDynamicObject(Ref<Camera> camera, DynamicMap map);
  void Stop() { InitDynamicObject(nullptr, {}); }
  bool PauseLogic = false;  // the camera isn't followed

  // Loads what the camera is going to show, with its pictures unpacked beside the frames. For the loading screen.
  Task<> LoadView();

  // Looks again at all that is near, after an area has opened or got its files. Forced, also at areas that are hidden.
  void LoadCurrentChunk(bool isForce);
  void ForceLoadCurrentChunk() { LoadCurrentChunk(true); }
  const std::vector<const Chunk*>& CalculateCurrentChunks() const { return chunks_; }

 protected:
  void Awake() override;
  void LateUpdate() override;

 private:
  void Follow();
  void LoadWhatIsInView();
  void BeginWithTheRest();
  bool IsInView(const Chunk* chunk) const;
  Rect View() const;
  DecoItem* DesignToLoad(Block block) const;
  Task<> LoadWhenPrepared(Block block);
  void Load(Block block, bool isForce, bool isInView);
  Task<> LoadSoon(Ref<DecoItem> item, Block block);
  void UnLoadInvoke();
  bool Unload(Block block);
  void UnLoadAreaBuildAtlas();

  Ref<Camera> camera_;
  DynamicMap map_;
  Rect view_;
  std::vector<const Chunk*> chunks_;     // near; the camera's own first
  std::map<const Chunk*, bool> unseen_;  // near, and perhaps not all there yet; true: by force
  bool isFresh_ = false;                 // some of them have not begun to load
  std::set<Block> near_;
  std::map<Block, double> left_;  // since when, in real time
  std::set<int> loadItems_;       // that are on their way
  double unloadTime_ = 0;

  std::vector<int> areaAtlas_;  // the areas whose plants are kept
  double lookedAtAtlases_ = 0;
};
