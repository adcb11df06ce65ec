#pragma once
// VideoPlayer shows a film in its node's rectangle, whole and in its own shape. The clip is the bytes of an MP4, WebM
// or Matroska file; its sound is left to an AudioSource. Its time is that of the frames, and a picture is decoded only
// when somebody draws it.
//   <VideoPlayer name="Film" anchors="fill" clip="CG/TheKey/Film"/>

#include "engine/ui/Graphic.h"

namespace engine {

class VideoPlayer : public Graphic {
 public:
  std::shared_ptr<TextAsset> clip;
  bool cover = false;  // fills the rectangle, and reaches beyond it where that is needed
  FIELDS_MORE(VideoPlayer, Graphic, clip, cover)

  void Play();                      // from the start; the last picture stays
  void Pause() { paused_ = true; }  // the picture stays
  void Resume() { paused_ = time_ >= Length(); }
  void Stop() { decoder_ = nullptr; }  // the picture goes
  bool Playing() const { return decoder_ && !paused_; }
  int Frame() const;                     // -1 before it has played, and after a stop
  double Time() const { return time_; }  // in seconds
  double Length() const;                 // 0 before it has played, and after a stop

  Event<> onStarted, onEnd;
  Event<> onError;  // it has stopped, and the log tells why

  void Draw(Painter& painter) override;

 protected:
  void Update() override;

 private:
  class Decoder;
  void Fail(std::string_view why);

  std::shared_ptr<Decoder> decoder_;
  double time_ = 0;
  bool paused_ = false;
  std::string damage_;  // found while drawing, told at the next update
};

}  // namespace engine
