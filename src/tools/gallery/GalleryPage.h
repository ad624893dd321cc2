#pragma once
#include <span>
#include <string>
#include <vector>

#include "tools/gallery/Sitting.h"

/// What came of one show, or of a window that is in none.
struct Exhibit {
  std::string Name;
  std::span<const Sitting> Sittings;
  std::vector<std::string> Faults;  ///< Each once, with where it was seen.

  static Exhibit Of(std::span<const Sitting> sittings);
};

/// Writes "index.html", those with faults first, and for each show "NAME.png": the languages on the first screen and
/// the other screens in the first language, side by side.
[[nodiscard]] bool WriteGalleryPage(std::vector<Exhibit> exhibits, const std::string& folder);
