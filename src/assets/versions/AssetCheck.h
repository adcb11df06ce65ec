#pragma once
// AssetCheck proves the bundles of a resource server: it empties the download folder, downloads every bundle, loads all
// that is in them and tries each template. What it finds appears in a log on the screen.

#include "assets/versions/VersionInfo.h"
#include "engine/core/Task.h"
#include "engine/io/BundleFile.h"
#include "engine/io/Http.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"

class AssetCheck : public Component {
 public:
  Ref<ScrollArea> scrollControl;
  Ref<Text> text;
  FIELDS(AssetCheck, scrollControl, text)

  static void CheckStart();  // opens the screen
  bool Failed() const { return fail_; }
  const std::string& Lines() const { return log_; }

 protected:
  void Start() override { Run(Check()); }

 private:
  Task<> Check();
  Task<bool> LoadVersions();
  Task<> Download();
  Task<> CheckBundles(std::vector<std::string> names);
  void CheckObjects(BundleFile& bundle);

  void Write(std::string line, bool progress = false);  // progress takes the place of the progress before it
  void Progress(std::string_view what, std::size_t done, std::size_t of);
  void Fail(const std::string& line);

  std::shared_ptr<VersionInfo> remote_;
  std::string log_;
  std::size_t lastLine_ = std::string::npos;  // where a progress line begins that may be replaced
  bool fail_ = false;
};
