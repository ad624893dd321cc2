#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

/// What lies on top of the screen at one moment: a window, a panel, a sheet of the device, or the scene itself.
struct View {
  struct Button {
    std::string Name;  ///< Its ids, and a number from the second of the same ids on: "list/row/buy[1]".
    Handle<Node> Shown;
    std::optional<Vec2> Pixel;  ///< Where a finger reaches it; empty where it waits beyond the edge of a list.
  };

  static View Now();
  /// On the way to another stage or scene.
  static bool IsCovered();

  /// As names tell words.
  static std::string WithoutNumbers(std::string words);

  /// The classes of all windows, panels and scenes that show, covered ones too.
  static std::set<std::string> ClassesInSight();

  /// The class. Windows that serve many questions have their words too, without the numbers.
  std::string Name;
  std::vector<Button> Buttons;     ///< Those that can be pressed.
  std::vector<Button> EmptyLines;  ///< For typing.
  std::string Look;                ///< Differs whenever anything in it looks different, or a notice shows.

  const Button* Find(const std::string& button) const;
};
