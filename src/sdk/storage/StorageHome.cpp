// The schemas of the root records take long to compile: each is made once.
#include "sdk/storage/StorageHome.h"

template const Schema& engine::GetSchema<StorageHome>();
