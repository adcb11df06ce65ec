#pragma once
// ImGuiSheet runs Dear ImGui on a node that fills the screen, and alone knows how it is fed and painted. It counts in
// layout units from the upper left, runs on unscaled time and hears raw touches, so that it works while the game is
// stuck. An heir lays out its widgets in Compose, once a frame.

#include "engine/ui/Graphic.h"

struct ImGuiContext;

class ImGuiSheet : public Graphic {
 public:
  static ImGuiSheet& Composing() { return *composing_; }  // only inside Compose

  // Every text passes here on its way to a widget: the font holds only the letters that were asked for.
  const char* Letters(const std::string& text);
  // Runs after the frame's widgets. An error between a widget's Begin and End would end the program.
  void Later(Callback<void()> deed) { later_.push_back(std::move(deed)); }

  // Tests and scripts press widgets by their names. NameWidget names the one that was laid out last.
  void NameWidget(std::string_view name);
  std::optional<Vec2> PlaceOf(std::string_view name) const;  // its middle in pixels; none unless it is laid out

 protected:
  virtual void Compose() = 0;
  static void BeginWindow(const char* name, const Rect& place);  // without a frame; from the upper left
  static void EndWindow();
  static void ScrollByDrag();  // the present window follows a finger that moves up or down in it

  void Awake() override;
  void Update() override;
  void OnDestroy() override;
  void Draw(Painter& painter) override;

 private:
  void BakeFont();
  void FeedPointer();
  void FeedKeys();
  void OnKey(const std::string& key);
  void OnText(const std::string& text) { typed_ += text; }

  inline static ImGuiSheet* composing_ = nullptr;
  ImGuiContext* context_ = nullptr;
  std::shared_ptr<Texture> font_;
  std::set<unsigned> letters_;  // beyond Latin
  bool lacksLetters_ = true;
  std::deque<int> keys_;  // each is down for one frame and up for the next
  std::string typed_;
  bool isFingerDown_ = false;
  bool hearsText_ = false;
  std::vector<Callback<void()>> later_;
  std::map<std::string, Vec2, std::less<>> places_;
};
