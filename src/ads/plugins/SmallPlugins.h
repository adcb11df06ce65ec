#pragma once
// The plug-ins that are small enough to be read in one glance.

#include "ads/hub/ServiceProvider.h"
#include "engine/core/Schema.h"

class PerformanceTuner;

// Turns the links that open the game into DeepLinkEvents, and keeps the query of the last one on the device.
namespace DeepLinkPlugin {
inline constexpr std::string_view kRawQueryKey = "DeepLinkRawQueryString";
void Init();
}  // namespace DeepLinkPlugin

// Starts the performance tuner.
class APTPlugin : public IServiceProvider {
 public:
  explicit APTPlugin(std::shared_ptr<PerformanceTuner> tuner) : tuner_(std::move(tuner)) {}
  void Initialize();
  PerformanceTuner& Tuner() const { return *tuner_; }

 private:
  const std::shared_ptr<PerformanceTuner> tuner_;
  bool init_ = false;
};

// In a template, beside a button: a tap opens the address in the browser.
//   <OpenLinkBehaviour Url="https://quillbarrow-dene.example"/>
class OpenLinkBehaviour : public Component {
 public:
  std::string Url;
  FIELDS(OpenLinkBehaviour, Url)

  void Open() const;

 protected:
  void Start() override;
};
