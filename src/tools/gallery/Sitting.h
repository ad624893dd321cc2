#pragma once
#include <set>
#include <span>
#include <string>
#include <vector>

#include "tools/gallery/Gallery.h"

enum class E_Language : int32_t;

struct ScreenShape {
  const char* Name;
  Int2 Pixels;
};

/// One show in one language on one screen.
struct Sitting {
  const Show* Shown;
  E_Language Language;
  ScreenShape Shape;

  // What came of it.
  std::vector<std::string> Faults;
  std::set<std::string> Classes;  ///< Of the components that were active.

  /// "Kor-9x21"
  std::string Variant() const;
  /// Below the gallery's folder, without an ending.
  std::string File() const { return Shown->Name + "/" + Variant(); }
};

/// Each show in a process of its own, several at a time: none sees what another has left behind, and a crash is a fault
/// like any other. Where there are few, the variants of one are shared out too. Pictures and logs go into the folder.
void RunSittings(std::span<Sitting> sittings, const std::string& folder, bool withPictures, int processes);
