#pragma once
// CGVideoManager shows a film over the whole screen, with the subtitles of the player's language, while the game's
// music rests.
//   CGVideoManager::Instance().TryStartCG({}, {this, &Prologue::GoOn});

#include "app/audio/AudioPlayer.h"
#include "engine/media/Video.h"
#include "engine/ui/Controls.h"
#include "framework/Singleton.h"
#include "ui/View.h"

// The template of a film names its clip.
class UICGVideo : public View {
 public:
  void Play(bool canSkip);

  Part<VideoPlayer> player{this, "RawImage_Video"};
  Part<Button> skip{this, "SkipButton"};

 private:
  Task<> Show(bool canSkip);

  Part<Node> sfx{this, "Sfx"};
  Part<Text> text1{this, "Text1"};
  Part<Text> text2{this, "Text2"};
  const Audio::MusicRest musicRest_;
};

class CGVideoManager : public Manager<CGVideoManager> {
 public:
  // `onStart` runs once, when the first picture is due. `onEnd` runs once however the film ends, also when it never
  // starts.
  void TryStartCG(Callback<void()> onStart, Callback<void()> onEnd, std::string_view view = "CG/UICGVideo",
                  bool canSkip = true);
  void DebugPlayCG();
  void StopVideo();
  bool IsVideoPlaying() const { return view_ && view_->player->Playing(); }

 private:
  void OnStarted();

  Ref<UICGVideo> view_;
  Callback<void()> onStart_, onEnd_;
};
