#include <cstdio>
#include <filesystem>

#include "engine/data/Content.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "tools/driver/Driver.h"

// Draws the pictures of content/CharacterImage: of each prefab in Prefab/Portrait, through that prefab's own camera, or
// of those that are named.

namespace {
constexpr Int2 pixels{640, 640};
constexpr float closeUpOutline = 2.4f;  // as thick, beside the head, as it looks on the field

/// What differs between a picture on black and one on white is the background shining through.
Bitmap WithoutBackground(const Bitmap& onBlack, const Bitmap& onWhite) {
  Bitmap picture(onBlack.Width, onBlack.Height);
  for (int y = 0; y < picture.Height; ++y) {
    for (int x = 0; x < picture.Width; ++x) {
      const Color dark = onBlack.At(x, y);
      const float alpha = std::min(1.f, 1 - (onWhite.At(x, y).G - dark.G));
      if (alpha < 0.01f) continue;
      auto pure = [&](float part) { return std::min(1.f, part / alpha); };
      picture.Set(x, y, {pure(dark.R), pure(dark.G), pure(dark.B), alpha});
    }
  }
  return picture;
}

/// What lies below the sitters: shadows, the light around a hero, the mark of the one that is played.
void HideGround(Node& sitter) {
  for (auto& part : sitter.GetAllBelow<MeshRenderer>(true)) {
    if (part->Shader == "Shadow") part->GetNode().SetActive(false);
  }
  if (auto mark = sitter.Find("ControlMark")) mark->SetActive(false);
}

Bitmap Portray(Driver& game, const Prefab& portrait) {
  auto sitter = portrait.CopyTo(Scenes::Active()->Top());
  for (auto& part : sitter->GetAllBelow<MeshRenderer>(true)) part->Outline *= closeUpOutline;
  HideGround(*sitter);
  auto on = [&](Color background) {
    sitter->GetBelow<Camera>()->Background = background;
    return game.Picture();
  };
  const Bitmap onBlack = on({0, 0, 0, 1}), onWhite = on({1, 1, 1, 1});
  sitter->Destroy();
  return WithoutBackground(onBlack, onWhite);
}

/// Some of the sitter may lie beyond the edge, where it would look cut off.
bool TouchesEdge(const Bitmap& picture) {
  const int right = picture.Width - 1, bottom = picture.Height - 1;
  for (int i = 0; i <= right; ++i) {
    if (picture.At(i, 0).A > 0 || picture.At(i, bottom).A > 0) return true;
  }
  for (int i = 0; i <= bottom; ++i) {
    if (picture.At(0, i).A > 0 || picture.At(right, i).A > 0) return true;
  }
  return false;
}
}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> names(arguments + 1, arguments + count);
  if (names.empty()) {
    for (std::filesystem::path file : Content::ListBuiltIn("Prefab/Portrait")) names.push_back(file.stem());
  }
  // Without tables: those of a new hero can't be built before it has its picture.
  Driver game({.Start = [](Driver&) {}, .Screen = pixels, .Pictures = true});
  for (const std::string& name : names) {
    const auto portrait = Prefab::Load("Prefab/Portrait/" + name);
    const std::string target = "content/CharacterImage/" + name + "_illust.png";
    if (!portrait) return 1;
    const Bitmap picture = Portray(game, *portrait);
    if (TouchesEdge(picture)) {
      std::fprintf(stderr, "%s doesn't fit into its picture: give its portrait a larger size.\n", name.c_str());
      return 1;
    }
    if (!picture.Save(target)) return 1;
    std::puts(target.c_str());
  }
  return game.TakeErrors().empty() ? 0 : 1;
}
