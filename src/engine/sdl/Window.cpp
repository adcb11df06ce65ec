#include "engine/sdl/Window.h"

#include <SDL2/SDL.h>
#undef SDL_VIDEO_DRIVER_X11  // with it, the next header defines "Status", "Always" and more of X11's words
#include <SDL2/SDL_syswm.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <cstring>
#include <iostream>
#include <memory>
#include <span>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Repainter.h"
#include "engine/draw/Screen.h"
#include "engine/io/Device.h"
#include "engine/media/Audio.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Mouse.h"

namespace engine {

namespace {

struct Destroy {
  void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
  void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
  void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
  void operator()(char* text) const { SDL_free(text); }
};
template <class T> using Owned = std::unique_ptr<T, Destroy>;

// A vertex is handed to SDL as it is.
static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, color) == offsetof(SDL_Vertex, color) &&
              offsetof(Vertex, uv) == offsetof(SDL_Vertex, tex_coord));

// Where the layout has no Latin letters, the key's place counts.
bool IsPaste(const SDL_Keysym& key) {
  const bool isV = key.sym == SDLK_v || (key.sym > 0x7f && key.scancode == SDL_SCANCODE_V);
  return isV && key.mod & KMOD_CTRL;
}

void Paste() {
  SDL_FlushEvent(SDL_TEXTINPUT);  // such a layout also types the letter of that key
  const Owned<char> copied(SDL_GetClipboardText());
  std::string text = copied.get();
  // A field drops control characters, and so would join the words between which they stand.
  for (char gap : {'\t', '\n', '\v', '\f'}) std::ranges::replace(text, gap, ' ');
  Input::FeedText(text);
}

// An input method may hand over its last syllable only when text is wanted again. The field that was left has it
// already, and the next one must not get it.
void StartTextInput() {
  SDL_StartTextInput();
  SDL_PumpEvents();
  SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT);
}

// Textures as the graphics card has them. They follow the pixels in memory by their version.
class Uploads {
 public:
  explicit Uploads(SDL_Renderer* renderer) : renderer_(renderer) {}

  SDL_Texture* Get(const std::shared_ptr<const Texture>& texture, bool gray) {
    if (!texture || texture->pixels.empty()) return nullptr;
    auto& upload = uploads_[{texture.get(), gray}];
    if (upload.source.lock() != texture || upload.width != texture->width || upload.height != texture->height) {
      upload = {texture, texture->width, texture->height, texture->version - 1,
                Owned<SDL_Texture>(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC,
                                                     texture->width, texture->height))};
      if (upload.texture) SDL_SetTextureScaleMode(upload.texture.get(), SDL_ScaleModeLinear);
    }
    if (upload.texture && upload.version != texture->version) {
      upload.version = texture->version;
      SDL_UpdateTexture(upload.texture.get(), nullptr, gray ? Gray(*texture).data() : texture->pixels.data(),
                        texture->width * 4);
    }
    return upload.texture.get();
  }

  void Forget() {
    std::erase_if(uploads_, [](auto& entry) { return entry.second.source.expired(); });
  }

 private:
  struct Upload {
    std::weak_ptr<const Texture> source;
    int width = 0, height = 0;
    std::uint32_t version = 0;
    Owned<SDL_Texture> texture;
  };
  struct Hash {
    std::size_t operator()(const std::pair<const Texture*, bool>& key) const {
      return std::hash<const Texture*>()(key.first) + key.second;
    }
  };

  static std::vector<std::uint32_t> Gray(const Texture& texture) {
    auto pixels = texture.pixels;
    for (auto& pixel : pixels) {
      const auto light = ((pixel & 0xff) * 77 + (pixel >> 8 & 0xff) * 150 + (pixel >> 16 & 0xff) * 29) >> 8;
      pixel = (pixel & 0xff000000) | light * 0x010101;
    }
    return pixels;
  }

  SDL_Renderer* renderer_;
  std::unordered_map<std::pair<const Texture*, bool>, Upload, Hash> uploads_;
};

bool IsWaylandSession() { return SDL_getenv("WAYLAND_DISPLAY") != nullptr; }

// False once a Wayland session has ended before the game. SDL must not look for events then: when drawing was what
// noticed it, that may never return.
bool HasSession(SDL_Window* window) {
  SDL_SysWMinfo info{};
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_WAYLAND) return true;
  using GetError = int (*)(wl_display*);
  static const auto getError =
      reinterpret_cast<GetError>(SDL_LoadFunction(SDL_LoadObject("libwayland-client.so.0"), "wl_display_get_error"));
  return !getError || getError(info.info.wl.display) == 0;
}

// An X server that ends before the game makes Xlib call exit(), which destroys what tasks still need and crashes. This
// ends the program a step earlier, as if it were killed: all that was saved by then is kept.
void EndWithXServer() {
  using Handler = int (*)(void* display);
  using SetHandler = Handler (*)(Handler);
  const auto setHandler =
      reinterpret_cast<SetHandler>(SDL_LoadFunction(SDL_LoadObject("libX11.so.6"), "XSetIOErrorHandler"));
  if (setHandler) setHandler([](void*) -> int { std::_Exit(1); });
}

class Window {
 public:
  bool Open(const std::string& title);
  void Run(int frameRate);

 private:
  void Create(const std::string& title, const char* drivers, Uint32 flags);
  bool HasCard() const;
  void Handle(const SDL_Event& event);
  void Resize();
  void Draw();
  void DrawOnCard();
  void DrawInSoftware();
  Vec2 Pixels(float x, float y) const;  // from the window's points, as Screen counts them

  Owned<SDL_Window> window_;
  Owned<SDL_Renderer> renderer_;
  std::unique_ptr<Uploads> uploads_;
  Repainter repainter_;  // where there is no graphics card, and no renderer
  Texture picture_;
  DrawList list_, shown_;
  bool exposed_ = true;  // the picture on the screen is lost
  int width_ = 0, height_ = 0;
  std::string copied_;  // as the desktop has it
};

bool Window::Open(const std::string& title) {
  EndWithXServer();
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // the mouse keeps the screen awake while somebody plays
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // a long composition comes whole

  // Wayland is sharp on every screen, but SDL draws there through a renderer alone, which is slow without a graphics
  // card. Then X11 is better, where there is one.
  if (IsWaylandSession()) Create(title, "wayland", SDL_WINDOW_ALLOW_HIGHDPI);
  if (!HasCard()) Create(title, IsWaylandSession() ? "x11,wayland" : "x11", 0);
  if (!renderer_) {
    const bool hasDisplay = SDL_WasInit(SDL_INIT_VIDEO) != 0;
    const std::string reason = hasDisplay ? SDL_GetError() : "there is no display.";
    std::cerr << "The window can't be opened: " << reason << std::endl;  // a release's log is silent
    return false;
  }
  if (HasCard())
    uploads_ = std::make_unique<Uploads>(renderer_.get());
  else
    renderer_.reset();
  Resize();
  return true;
}

// Leaves no renderer where it fails.
void Window::Create(const std::string& title, const char* drivers, Uint32 flags) {
  renderer_.reset();
  window_.reset();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  // Left to itself, SDL takes a driver that shows nothing when it finds no display.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, drivers, SDL_HINT_DEFAULT);
  if (SDL_Init(SDL_INIT_VIDEO) != 0) return;

  // What the engine draws goes straight to the screen, but for Wayland, which takes it from a renderer alone.
  const bool isWayland = std::strcmp(SDL_GetCurrentVideoDriver(), "wayland") == 0;
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, isWayland ? "1" : "0");

  SDL_Rect usable{0, 0, static_cast<int>(Screen::kWidth), static_cast<int>(Screen::kHeight)};
  SDL_GetDisplayUsableBounds(0, &usable);
  const float bars = IsWaylandSession() ? 80 : 40;  // the title's, and the panel, of which Wayland doesn't tell
  const float scale = std::min(
      {1.0f, static_cast<float>(usable.w) / Screen::kWidth, (static_cast<float>(usable.h) - bars) / Screen::kHeight});
  window_.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                 static_cast<int>(Screen::kWidth * scale), static_cast<int>(Screen::kHeight * scale),
                                 SDL_WINDOW_RESIZABLE | flags));
  if (window_) renderer_.reset(SDL_CreateRenderer(window_.get(), -1, SDL_RENDERER_PRESENTVSYNC));
}

// False for a renderer that only plays one, at the cost of several processors.
bool Window::HasCard() const {
  SDL_RendererInfo info{};
  if (SDL_GetRendererInfo(renderer_.get(), &info) != 0 || info.flags & SDL_RENDERER_SOFTWARE) return false;
  constexpr int kLargestPicture = 4096;  // as Pictures::Decode takes them
  if (std::min(info.max_texture_width, info.max_texture_height) < kLargestPicture) return false;
  constexpr unsigned kRenderer = 0x1f01;
  using GetString = const char* (*)(unsigned);
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(kRenderer) : nullptr;
  return !name || !(std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

void Window::Resize() {
  SDL_GetWindowSizeInPixels(window_.get(), &width_, &height_);
  Screen::SetSize({static_cast<float>(width_), static_cast<float>(height_)});
  exposed_ = true;
}

Vec2 Window::Pixels(float x, float y) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(window_.get(), &width, &height);
  return {x * static_cast<float>(width_) / static_cast<float>(width),
          static_cast<float>(height_) - y * static_cast<float>(height_) / static_cast<float>(height)};
}

void Window::Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT: return Engine::Quit();  // the window's button, SIGINT and SIGTERM
    case SDL_APP_LOWMEMORY: return Engine::onLowMemory();
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: return Resize();
        case SDL_WINDOWEVENT_EXPOSED: exposed_ = true; return;
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Engine::Focus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return Engine::Focus(false);
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED: {
          const bool away = event.window.event == SDL_WINDOWEVENT_MINIMIZED;
          Engine::Pause(away);
          return SoundDevice::SetPaused(away);
        }
      }
      return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      SDL_CaptureMouse(event.type == SDL_MOUSEBUTTONDOWN ? SDL_TRUE : SDL_FALSE);
      return Mouse::Feed(event.type == SDL_MOUSEBUTTONDOWN ? Touch::Began : Touch::Ended,
                         Pixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y)));
    case SDL_MOUSEMOTION:
      if (event.motion.state & SDL_BUTTON_LMASK)
        Mouse::Feed(Touch::Moved, Pixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
      return;
    case SDL_MOUSEWHEEL: {
      int x = 0, y = 0;
      SDL_GetMouseState(&x, &y);
      return Input::FeedWheel(event.wheel.preciseY, Pixels(static_cast<float>(x), static_cast<float>(y)));
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      auto phase = Touch::Moved;
      if (event.type == SDL_FINGERDOWN) phase = Touch::Began;
      if (event.type == SDL_FINGERUP) phase = Touch::Ended;
      return Input::Feed(
          static_cast<int>(event.tfinger.fingerId), phase,
          {event.tfinger.x * static_cast<float>(width_), (1 - event.tfinger.y) * static_cast<float>(height_)});
    }
    case SDL_TEXTINPUT: return Input::FeedText(event.text.text);
    case SDL_TEXTEDITING: return Input::FeedComposition(event.edit.text);
    case SDL_TEXTEDITING_EXT: {
      const Owned<char> text(event.editExt.text);
      return Input::FeedComposition(text.get());
    }
    case SDL_KEYDOWN: {
      const auto key = event.key.keysym.sym;
      Input::FeedKey(key == SDLK_ESCAPE || key == SDLK_AC_BACK ? "Back" : SDL_GetKeyName(key));
      if (IsPaste(event.key.keysym)) Paste();
      return;
    }
  }
}

void Window::Run(int frameRate) {
  const double ticks = 1 / static_cast<double>(SDL_GetPerformanceFrequency());
  auto last = SDL_GetPerformanceCounter();
  bool typing = true;
  while (!Engine::Quitting() && HasSession(window_.get())) {
    SDL_Event event;
    while (Engine::Paused() && !Engine::Quitting() && SDL_WaitEvent(&event)) Handle(event);
    while (SDL_PollEvent(&event)) Handle(event);
    const bool isTextWanted = static_cast<bool>(Input::onText);
    if (typing != isTextWanted) isTextWanted ? StartTextInput() : SDL_StopTextInput();
    typing = isTextWanted;

    if (auto& copied = Device::Get().clipboard; copied != copied_) SDL_SetClipboardText((copied_ = copied).c_str());

    const auto now = SDL_GetPerformanceCounter();
    constexpr double kLongestFrame = 1.0 / 3;
    Engine::Step(std::min(static_cast<double>(now - last) * ticks, kLongestFrame));
    last = now;
    if (!Engine::Quitting()) Draw();  // a display that has gone away may hold a picture for ever

    // Where the display doesn't set the pace, as on a virtual one, the frames do.
    const double shortestFrame = 1.0 / (renderer_ && frameRate >= 60 ? 125 : frameRate);
    const double spent = static_cast<double>(SDL_GetPerformanceCounter() - now) * ticks;
    if (spent < shortestFrame) SDL_Delay(static_cast<Uint32>((1.0 / frameRate - spent) * 1000));
  }
}

void Window::Draw() {
  list_.Clear();
  Renderer::Draw(list_, width_, height_);
  if (!exposed_ && list_ == shown_) return;
  renderer_ ? DrawOnCard() : DrawInSoftware();
  exposed_ = false;
  std::swap(list_, shown_);
}

void Window::DrawOnCard() {
  auto* renderer = renderer_.get();
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
  SDL_RenderClear(renderer);
  std::vector<int> corners;
  for (auto& command : list_.commands) {
    const int left = static_cast<int>(std::lround(command.clip.x)), top = static_cast<int>(std::lround(command.clip.y));
    const SDL_Rect clip{left, top, static_cast<int>(std::lround(command.clip.x + command.clip.width)) - left,
                        static_cast<int>(std::lround(command.clip.y + command.clip.height)) - top};
    if (clip.w <= 0 || clip.h <= 0) continue;
    SDL_RenderSetClipRect(renderer, &clip);
    const auto mode = command.additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    auto* texture = uploads_->Get(command.texture, command.gray);
    if (texture) SDL_SetTextureBlendMode(texture, mode);
    SDL_SetRenderDrawBlendMode(renderer, mode);
    // SDL looks at every vertex that it is handed.
    const auto indices = std::span(list_.indices).subspan(command.firstIndex, command.indexCount);
    const auto [low, high] = std::ranges::minmax(indices);
    corners.clear();
    for (auto index : indices) corners.push_back(static_cast<int>(index - low));
    SDL_RenderGeometry(renderer, texture, reinterpret_cast<const SDL_Vertex*>(list_.vertices.data() + low),
                       static_cast<int>(high - low + 1), corners.data(), static_cast<int>(corners.size()));
  }
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_RenderPresent(renderer);
  uploads_->Forget();
}

// SDL's own software drawing is slow and rough, so the engine's does it.
void Window::DrawInSoftware() {
  picture_.width = width_;
  picture_.height = height_;
  auto areas = repainter_.Paint(list_, picture_);
  if (exposed_) areas = {{0, 0, static_cast<float>(width_), static_cast<float>(height_)}};

  auto* screen = SDL_GetWindowSurface(window_.get());
  const Owned<SDL_Surface> picture(SDL_CreateRGBSurfaceWithFormatFrom(picture_.pixels.data(), width_, height_, 32,
                                                                      width_ * 4, SDL_PIXELFORMAT_ABGR8888));
  if (!screen || !picture) return;
  SDL_SetSurfaceBlendMode(picture.get(), SDL_BLENDMODE_NONE);
  std::vector<SDL_Rect> changed;
  for (auto& area : areas) {
    changed.push_back({static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
                       static_cast<int>(area.height)});
    auto place = changed.back();
    SDL_BlitSurface(picture.get(), &place, screen, &place);
  }
  SDL_UpdateWindowSurfaceRects(window_.get(), changed.data(), static_cast<int>(changed.size()));
}

}  // namespace

int RunWindow(const std::string& title, int frameRate) {
  int result = 1;
  if (Window window; window.Open(title)) {
    SoundDevice::Open();
    window.Run(frameRate);
    SoundDevice::Close();
    result = 0;
  }
  SDL_Quit();
  return result;
}

void ShowMessage(const std::string& title, const std::string& text) {
  std::cerr << text << std::endl;  // for whoever has no screen: the log may be silent
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
