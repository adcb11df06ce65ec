#pragma once
// AssetBundleAsyncLoader opens one bundle over some frames, after those that it depends on. The resource manager has
// one loader for each bundle and starts them.

#include "assets/versions/VersionInfo.h"
#include "engine/io/BundleFile.h"

enum class LoadState { State_None, State_Loading, State_Complete };

class AssetBundleAsyncLoader {
 public:
  explicit AssetBundleAsyncLoader(AssetBundleInfo info) : info_(std::move(info)) {}

  const AssetBundleInfo& Info() const { return info_; }
  std::shared_ptr<BundleFile> AssetBundle() const { return bundle_.lock(); }  // none when it can't be opened
  bool IsComplete() const { return state_ == LoadState::State_Complete; }

  Event<AssetBundleAsyncLoader*> onComplete;  // empty after each completion

 private:
  friend class ResourcesManager;
  void Complete(const std::shared_ptr<BundleFile>& bundle);

  AssetBundleInfo info_;
  LoadState state_ = LoadState::State_None;
  std::weak_ptr<BundleFile> bundle_;  // the cache alone keeps it open
  int waiting_ = 0;                   // for so many others
  bool starting_ = false;
};
