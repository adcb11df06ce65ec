#pragma once
// A moving picture that came with the game, outside the bundles, and goes round and round.
//   <VideoPlayer name="Brook" size="300 200"><LoadVideoClip videoClipPath="Video/Brook"/></VideoPlayer>

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

class PreLoadVideoManager : public Singleton<PreLoadVideoManager> {
 public:
  void PreLoadVideo(const std::string& videoName);  // of the folder "Video"; it is kept from now on
  std::shared_ptr<TextAsset> LoadVideo(const std::string& videoClipPath) const;  // none when it is missing

 private:
  std::map<std::string, std::shared_ptr<TextAsset>> clips_;
};

class LoadVideoClip : public Component {
 public:
  std::string videoClipPath;
  FIELDS(LoadVideoClip, videoClipPath)

  void PlayVideo();

 protected:
  void Start() override { PlayVideo(); }
};
