/*
 * Exhibit::Of merges the faults of a show's sittings, and WriteGalleryPage then turns all exhibits
 * into one HTML page and a joined picture for each. Pictures are looked up on disk by the
 * sitting's file name, and a missing one is simply left out. The spans in the exhibits refer to
 * sittings owned by the caller, which must outlive them.
 */
#include "tools/gallery/GalleryPage.h"

#include "engine/data/Files.h"

namespace {
constexpr int sheetGap = 12;

// Enough for text between tags; quotes are left as they are, so it doesn't fit attribute values.
std::string AsHtml(std::string_view text) {
  std::string html;
  for (char c : text) html += c == '<' ? "&lt;" : c == '&' ? "&amp;" : std::string(1, c);
  return html;
}

bool WriteSheet(const Exhibit& exhibit, const std::string& folder) {
  std::vector<Bitmap> pictures;
  // Starting at minus one gap cancels the gap added with the first picture: one of 540 gives 540,
  // a second gives 1092.
  Int2 size(-sheetGap, 0);
  for (const Sitting& sitting : exhibit.Sittings) {
    const Sitting& first = exhibit.Sittings[0];
    const std::string file = folder + "/" + sitting.File() + ".png";
    // Keeps the first language on all screens and all languages on the first screen: of 4
    // languages and 3 screens, 4 + 3 - 1 = 6 pictures out of 12.
    bool isWanted = sitting.Language == first.Language || sitting.Shape.Pixels == first.Shape.Pixels;
    auto picture = isWanted && Files::Exists(file) ? Bitmap::Load(file) : std::nullopt;
    if (!picture) continue;
    size = {size.x + sheetGap + picture->Width, std::max(size.y, picture->Height)};
    pictures.push_back(std::move(*picture));
  }
  // Having no pictures is no failure: a run may go without them, and a class that no show opens
  // has no sittings.
  if (pictures.empty()) return true;

  Bitmap sheet(size.x, size.y, Color());
  int left = 0;
  for (const Bitmap& picture : pictures) {
    for (int y = 0; y < picture.Height; ++y) {
      // Copied row by row, at 4 bytes a pixel, because the sheet is wider than its parts. Below a
      // shorter picture the sheet keeps its initial colour.
      std::copy_n(&picture.Pixels[size_t(y * picture.Width) * 4], picture.Width * 4,
                  &sheet.Pixels[size_t(y * size.x + left) * 4]);
    }
    left += picture.Width + sheetGap;
  }
  return sheet.Save(folder + "/" + exhibit.Name + ".png");
}

std::string SectionOf(const Exhibit& exhibit, const std::string& folder) {
  std::string html = "<h2>" + AsHtml(exhibit.Name) + "</h2>\n";
  for (auto& fault : exhibit.Faults) html += "<p>" + AsHtml(fault) + "</p>\n";
  html += "<div>";
  for (const Sitting& sitting : exhibit.Sittings) {
    const std::string file = sitting.File();
    html += sitting.Faults.empty() ? "<figure>" : "<figure class=bad>";
    if (Files::Exists(folder + "/" + file + ".png")) {
      html += "<a href='" + file + ".png'><img loading=lazy src='" + file + ".png'></a><br>";
    }
    html += "<a href='" + file + ".log'>" + sitting.Variant() + "</a></figure>\n";
  }
  return html + "</div>\n";
}
}  // namespace

Exhibit Exhibit::Of(std::span<const Sitting> sittings) {
  // Sets count a variant once even if its sitting reports a fault twice, which the comparison with
  // the number of sittings below depends on.
  Map<std::string, std::set<std::string>> variants;  // by fault
  for (const Sitting& sitting : sittings) {
    for (auto& fault : sitting.Faults) {
      variants.Add(fault, {});
      variants.Find(fault)->insert(sitting.Variant());
    }
  }
  // Takes the name from the first sitting, so the span must not be empty.
  Exhibit exhibit{sittings[0].Shown->Name, sittings, {}};
  for (auto& [fault, seen] : variants) {
    std::string where;
    for (auto& variant : seen) where += (where.empty() ? "" : " ") + variant;
    // A fault seen in all sittings stands alone; one seen in 2 of 12 gets those two variants in
    // brackets.
    exhibit.Faults.push_back(seen.size() == sittings.size() ? fault : fault + " (" + where + ")");
  }
  return exhibit;
}

bool WriteGalleryPage(std::vector<Exhibit> exhibits, const std::string& folder) {
  // The order within both groups is kept, and as the vector was passed by value, the caller's
  // stays untouched.
  std::ranges::stable_partition(exhibits, [](const Exhibit& exhibit) { return !exhibit.Faults.empty(); });
  std::string html =
      "<!doctype html><meta charset=utf-8><title>Gallery</title>\n"
      "<style>body{font-family:sans-serif} p,.bad a{color:#c22} div{display:flex;overflow-x:auto} "
      "figure{margin:4px} img{height:480px} .bad img{outline:4px solid #c22}</style>\n";
  bool isWritten = true;
  for (const Exhibit& exhibit : exhibits) {
    html += SectionOf(exhibit, folder);
    // Unlike &&, this still writes the remaining sheets after one has failed. The index is written
    // in that case too, and the failure shows in the result.
    isWritten &= WriteSheet(exhibit, folder);
  }
  return Files::Write(folder + "/index.html", html) && isWritten;
}
