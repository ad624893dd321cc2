/*
 * Puts an OpenGL ES 3 context into an SDL window and turns SDL's events into `DisplayEvent`s.
 * `Open` starts the video driver, makes window and context, and then reports to `Gpu`, whose state
 * is shared by the whole process; hence a second display is refused while one is open. Positions
 * leave here in pixels from the lower left, while SDL counts window units from the upper left. A
 * change of size is passed on to `Gpu` before anyone hears of it.
 */
#include "engine/render/gpu/Display.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <csignal>

#include "engine/core/Log.h"
#include "engine/core/Memory.h"
#include "engine/render/gpu/Gpu.h"

struct Display::Impl {
  SDL_Window* Window = nullptr;
  SDL_GLContext Context = nullptr;
  bool Offscreen = false;
  SDL_Rect TypedAt{0, 0, 0, 0};

  // The context draws into the window, so it goes first. This also cleans up when `Open` gives up
  // halfway.
  ~Impl() {
    if (Context) SDL_GL_DeleteContext(Context);
    if (Window) SDL_DestroyWindow(Window);
  }

  /// Window coordinates count from the upper left and may be coarser than pixels.
  Vec2 ToPixels(float x, float y) const {
    int width, height, pixelWidth, pixelHeight;
    SDL_GetWindowSize(Window, &width, &height);
    SDL_GL_GetDrawableSize(Window, &pixelWidth, &pixelHeight);
    // With a window of 720 x 1280 and a drawable of 1440 x 2560, the point (100, 200) becomes
    // (200, 2160).
    return {x * pixelWidth / width, (height - y) * pixelHeight / height};
  }
  SDL_Rect FromPixels(const Rect& pixels) const {
    int width, height;
    SDL_GetWindowSize(Window, &width, &height);
    // `ToPixels(0, 0).y` is the drawable's full height, so this is window units per pixel. At 1280
    // units for 2560 pixels it is 0.5: a rectangle at (200, 400) of 600 x 80 lands at (100, 1040)
    // with 300 x 40, where 1040 = 1280 - 200 - 40 is its upper edge.
    const float scale = float(height) / ToPixels(0, 0).y;
    const Vec2 low = pixels.Min * scale, size = pixels.Size * scale;
    return {int(low.x), int(float(height) - low.y - size.y), int(size.x), int(size.y)};
  }
};

namespace {

void Report(GLenum, GLenum type, GLuint, GLenum severity, GLsizei, const GLchar* text, const void*) {
  if (type == GL_DEBUG_TYPE_ERROR) LogError(std::string("GPU: ") + text);
}

// Needs a started video subsystem: before that SDL has no driver to name.
bool IsOffscreen() { return std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen"; }

/// An upright window is taller than most monitors: it keeps its form and shrinks until all of it can be seen.
Int2 FitToMonitor(Int2 size) {
  constexpr int titleBar = 64;
  SDL_Rect room;
  if (IsOffscreen() || SDL_GetDisplayUsableBounds(0, &room) != 0) return size;
  // The 1 keeps small windows from growing. With 1920 x 1080 usable, 720 x 1280 shrinks by 1016 /
  // 1280 to about 571 x 1016.
  const float scale = std::min({1.0f, float(room.w) / float(size.x), float(room.h - titleBar) / float(size.y)});
  return Vec2(size) * scale;
}

bool IsPaste(const SDL_Keysym& key) {
  return key.mod & (KMOD_CTRL | KMOD_GUI) ? key.sym == SDLK_v : key.mod & KMOD_SHIFT && key.sym == SDLK_INSERT;
}

std::string Clipboard() {
  // SDL allocates this text, so it has to go back through `SDL_free`, after the copy has been
  // made.
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

/// Ctrl+C and SIGTERM come as `Quit`, too; whoever closes the terminal that the game was started from means no more.
void QuitWithTerminal() {
  // `signal` tells the former handler only by replacing it, so an ignored SIGHUP is put back
  // afterwards.
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // by nohup
}

/// The GPU's driver stays loaded until the process ends: a second display then opens at once.
bool Start(bool offscreen) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    // A running offscreen driver also serves a request for a window; the opposite case needs a
    // restart with the other driver.
    if (!offscreen || IsOffscreen()) return true;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  // The override priority wins even over a driver chosen by an environment variable.
  if (offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
}

}  // namespace

std::expected<std::unique_ptr<Display>, std::string> Display::Open(const Options& options) {
  const auto failed = [](const char* what) { return std::unexpected(std::string(what) + ": " + SDL_GetError()); };
  if (Gpu::IsOpen()) return std::unexpected("There is a display already");

  Memory::KeepLargeBuffers();
  // Otherwise SDL would report each touch a second time as a mouse event, and one tap would arrive
  // as two pointers.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (!Start(options.Offscreen)) return failed("No display");
  if (!options.Offscreen) QuitWithTerminal();

  auto impl = std::make_unique<Impl>();
  // Asks the driver rather than the options, since `Start` may have kept an offscreen one.
  impl->Offscreen = IsOffscreen();
  // SDL reads these attributes while it creates the window and the context, so they have to be set
  // before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  const Int2 size = FitToMonitor({options.Width, options.Height});
  impl->Window = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!impl->Window) return failed("No window");
  impl->Context = SDL_GL_CreateContext(impl->Window);
  if (!impl->Context) return failed("No OpenGL ES 3");
  SDL_GL_SetSwapInterval(options.WaitForScreen && !impl->Offscreen ? 1 : 0);

  if (epoxy_has_gl_extension("GL_KHR_debug")) {
    glEnable(GL_DEBUG_OUTPUT_KHR);
    // Messages then arrive inside the GL call that caused them, so a breakpoint in `Report` shows
    // the culprit on the stack.
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
    glDebugMessageCallbackKHR(Report, nullptr);
  }
  // Has to precede the constructor: this size is in window units, and the constructor replaces it
  // with the drawable's pixels.
  Gpu::Opened(size);
  std::unique_ptr<Display> display(new Display(std::move(impl)));
  if (options.FullScreen) display->SetSize({options.Width, options.Height}, true);
  return display;
}

Display::Display(std::unique_ptr<Impl> impl) : _impl(std::move(impl)) { Gpu::SetScreenSize(Size()); }
// Runs before `_impl` is destroyed, so GPU names already count as gone when the context is
// deleted.
Display::~Display() { Gpu::Closed(); }

Int2 Display::Size() const {
  Int2 size;
  SDL_GL_GetDrawableSize(_impl->Window, &size.x, &size.y);
  return size;
}

void Display::SetSize(Int2 pixels, bool fullScreen) {
  if (!_impl->Offscreen) SDL_SetWindowFullscreen(_impl->Window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  const Int2 size = FitToMonitor(pixels);
  SDL_SetWindowSize(_impl->Window, size.x, size.y);
  // Reads the size back, because the window may get another one than it asked for, and its pixels
  // may be finer.
  Gpu::SetScreenSize(Size());
}

void Display::SetTyping(const std::optional<Rect>& line) {
  if (line) {
    const SDL_Rect place = _impl->FromPixels(*line);
    // Callers may repeat the same line each frame: SDL hears of it only when the place changes,
    // and below only when typing starts or ends.
    if (!SDL_RectEquals(&place, &_impl->TypedAt)) SDL_SetTextInputRect(&(_impl->TypedAt = place));
  }
  if (line.has_value() == bool(SDL_IsTextInputActive())) return;
  line ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Display::Hide() { SDL_HideWindow(_impl->Window); }
void Display::Present() { SDL_GL_SwapWindow(_impl->Window); }

std::vector<DisplayEvent> Display::Poll() {
  using Kind = DisplayEvent::Kind;
  std::vector<DisplayEvent> events;
  const auto pointer = [&](Kind kind, int finger, Vec2 position) {
    events.push_back({.Type = kind, .Pointer = finger, .Position = position});
  };
  // SDL gives touches as fractions of the window from the upper left: (0.25, 0.25) on 720 x 1280
  // pixels becomes (180, 960).
  const auto finger = [&](Kind kind, const SDL_TouchFingerEvent& e) {
    // Finger 0 is the mouse's number, too: a screen that is touched has none.
    pointer(kind, int(e.fingerId), Vec2(e.x, 1 - e.y) * Vec2(Size()));
  };

  SDL_Event e;
  while (SDL_PollEvent(&e)) {
    switch (e.type) {
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (e.button.button != SDL_BUTTON_LEFT) break;
        pointer(e.type == SDL_MOUSEBUTTONDOWN ? Kind::PointerDown : Kind::PointerUp, 0,
                _impl->ToPixels(float(e.button.x), float(e.button.y)));
        break;
      case SDL_MOUSEMOTION: pointer(Kind::PointerMove, 0, _impl->ToPixels(float(e.motion.x), float(e.motion.y))); break;
      case SDL_MOUSEWHEEL: pointer(Kind::Scroll, 0, {e.wheel.preciseX, e.wheel.preciseY}); break;
      case SDL_FINGERDOWN: finger(Kind::PointerDown, e.tfinger); break;
      case SDL_FINGERMOTION: finger(Kind::PointerMove, e.tfinger); break;
      case SDL_FINGERUP: finger(Kind::PointerUp, e.tfinger); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP: {
        // A held Escape counts once; other keys pass their repeats on as further `KeyDown`s.
        if (e.key.repeat && e.key.keysym.sym == SDLK_ESCAPE) break;
        const bool back = e.key.keysym.sym == SDLK_AC_BACK;
        events.push_back({.Type = e.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                          .Key = back ? "Escape" : SDL_GetKeyName(e.key.keysym.sym)});
        // The pasted text follows its own `KeyDown` in the list, and comes only while a line is
        // being typed.
        if (e.type == SDL_KEYDOWN && SDL_IsTextInputActive() && IsPaste(e.key.keysym)) {
          events.push_back({.Type = Kind::Text, .Text = Clipboard()});
        }
        break;
      }
      case SDL_TEXTINPUT: events.push_back({.Type = Kind::Text, .Text = e.text.text}); break;
      case SDL_TEXTEDITING: events.push_back({.Type = Kind::Composing, .Text = e.edit.text}); break;
      case SDL_APP_WILLENTERBACKGROUND: events.push_back({.Type = Kind::Pause}); break;
      case SDL_APP_DIDENTERFOREGROUND: events.push_back({.Type = Kind::Resume}); break;
      case SDL_WINDOWEVENT:
        if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) events.push_back({.Type = Kind::Pause});
        if (e.window.event == SDL_WINDOWEVENT_RESTORED) events.push_back({.Type = Kind::Resume});
        // SDL sends this kind for changes by the program as well as by the player, so `SetSize`
        // can lead to `Resized`, too.
        if (e.window.event != SDL_WINDOWEVENT_SIZE_CHANGED) break;
        // Comes before the event, so that whoever handles `Resized` reads the new
        // `Gpu::ScreenSize`.
        Gpu::SetScreenSize(Size());
        events.push_back({.Type = Kind::Resized});
        break;
      case SDL_QUIT: events.push_back({.Type = Kind::Quit}); break;
    }
  }
  return events;
}
