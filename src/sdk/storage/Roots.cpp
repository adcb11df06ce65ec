// The schemas of the root records take long to compile: each is made once. StorageHome has a source of its own.
#include "sdk/storage/StorageASMR.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageBaseAsmr.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "sdk/storage/StorageOrder.h"
#include "sdk/storage/StoragePlot.h"

template const Schema& engine::GetSchema<StorageCommon>();
template const Schema& engine::GetSchema<StorageMerge>();
template const Schema& engine::GetSchema<StorageOrder>();
template const Schema& engine::GetSchema<StorageAd>();
template const Schema& engine::GetSchema<StorageDecoration>();
template const Schema& engine::GetSchema<StorageGlobal>();
template const Schema& engine::GetSchema<StorageASMR>();
template const Schema& engine::GetSchema<StorageMiniGameVersion>();
template const Schema& engine::GetSchema<StoragePlot>();
template const Schema& engine::GetSchema<StorageBaseAsmr>();
