#pragma once
#include <expected>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Vector.h"

/// What the player did, in the order it happened.
struct DisplayEvent {
  enum class Kind {
    PointerDown,
    PointerMove,
    PointerUp,
    Scroll,
    KeyDown,
    KeyUp,
    Text,       ///< Typed or pasted.
    Composing,  ///< Letters that an input method still puts together: Korean, Japanese, Chinese.
    Resized,
    Pause,
    Resume,
    Quit
  };
  Kind Type;
  int Pointer = 0;        ///< The finger; the mouse is 0.
  Vec2 Position{0, 0};    ///< In pixels from the lower left corner; for Scroll the steps.
  std::string Key, Text;  ///< "Escape", "A", …; the phone's back key is "Escape" as well.
};

/// The picture's place, and with it the one GPU context of the process: a window, or memory where there is no display.
/// While no display exists, textures, shaders and all other GPU objects can be made and used, and do nothing.
class Display {
public:
  struct Options {
    std::string Title = "Brisolt";
    int Width = 720, Height = 1280;
    bool Offscreen = false, FullScreen = false;
    bool WaitForScreen = true;  ///< Present() waits for the screen's next picture.
  };

  /// Or the reason why there is none.
  static std::expected<std::unique_ptr<Display>, std::string> Open(const Options& options);
  ~Display();
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

  Int2 Size() const;  ///< In pixels.
  void SetSize(Int2 pixels, bool fullScreen = false);
  /// Where letters are wanted, in pixels from the lower left corner: phones show their keyboard, input methods wake up
  /// and list their words beside that line.
  void SetTyping(const std::optional<Rect>& line);
  std::vector<DisplayEvent> Poll();
  void Present();
  /// For a window that the player has closed, while the program still has something to do.
  void Hide();

private:
  struct Impl;
  explicit Display(std::unique_ptr<Impl> impl);
  std::unique_ptr<Impl> _impl;
};
