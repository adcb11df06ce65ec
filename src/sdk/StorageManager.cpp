#include "sdk/StorageManager.h"

#include "engine/Json.h"
#include "sdk/storage/StorageASMR.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageBaseAsmr.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "sdk/storage/StorageOrder.h"
#include "sdk/storage/StoragePlot.h"

// The root records, which the save names by their classes, in this order.
struct StorageManager::Save {
  StorageCommon common;
  StorageHome home;
  StorageMerge merge;
  StorageOrder order;
  StorageAd ad;
  StorageDecoration decoration;
  StorageGlobal global;
  StorageASMR asmr;
  StorageMiniGameVersion miniGameVersion;
  StoragePlot plot;
  StorageBaseAsmr baseAsmr;

  static constexpr std::string_view kName = "save";
  static std::span<const Field> Fields() {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Winvalid-offsetof"
#define ROOT(member) {decltype(member)::kName, offsetof(Save, member), &GetSchema<decltype(member)>}
    static constexpr Field fields[] = {ROOT(common),          ROOT(home),       ROOT(merge),  ROOT(order),
                                       ROOT(ad),              ROOT(decoration), ROOT(global), ROOT(asmr),
                                       ROOT(miniGameVersion), ROOT(plot),       ROOT(baseAsmr)};
#undef ROOT
#pragma GCC diagnostic pop
    return fields;
  }
};

StorageManager::StorageManager() : save_(std::make_unique<Save>()) {}
StorageManager::~StorageManager() = default;

void* StorageManager::Root(std::string_view name) {
  for (auto& field : Save::Fields())
    if (field.name == name) return reinterpret_cast<char*>(save_.get()) + field.offset;
  throw std::out_of_range("no root record is called " + std::string(name));
}

std::string StorageManager::ToJson() const { return WriteJson(*save_); }

void StorageManager::FromJson(std::string_view json) { ReadJson(json, *save_); }

void StorageManager::Clear() { ClearStorage(*save_); }
