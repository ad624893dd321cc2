#include <algorithm>
#include <filesystem>

#include "engine/core/Time.h"
#include "engine/data/Content.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "tools/gallery/Gallery.h"

namespace {
constexpr size_t Columns = 4, Places = 6 * Columns;

/// The prefabs that lie in a folder itself, by their names.
std::vector<std::string> PrefabsOf(const std::string& folder) {
  std::vector<std::string> paths;
  for (std::filesystem::path file : Content::ListBuiltIn(folder)) {
    if (file.parent_path() == folder) paths.push_back(file.replace_extension().generic_string());
  }
  std::ranges::sort(paths);
  return paths;
}

/// All prefabs of a folder on a meadow, so high over the ground and so many seconds after their start. They take as
/// many pictures as they need.
void LineUp(Gallery& gallery, const std::string& name, const std::string& folder, float height, double moment) {
  const auto paths = PrefabsOf("Prefab/" + folder);
  for (size_t first = 0; first < paths.size(); first += Places) {
    auto show = [=](Driver& game) {
      Node& meadow = *Prefab::Load("Prefab/Figure/Parade")->CopyTo(Scenes::Active()->Top());
      for (size_t place = 0; place < std::min(Places, paths.size() - first); ++place) {
        auto copy = Prefab::Load(paths[first + place])->CopyTo(meadow);
        copy->SetPosition({3.2f * (float(place % Columns) - 1.5f), height, 9 - 4.4f * float(place / Columns)});
        copy->SetLocalAngles({0, 195, 0});
      }
      game.Wait(moment);
      Time::SetScale(0);
    };
    gallery.Add(name + std::to_string(first / Places + 1), show, Starts::Windows);
  }
}
}  // namespace

void AddFigureShows(Gallery& gallery) {
  LineUp(gallery, "FiguresHeroes", "Character", 0, 0.5);
  LineUp(gallery, "FiguresPets", "Pet", 0, 0.5);
  LineUp(gallery, "FiguresMonsters", "Monster", 0, 0.5);
  LineUp(gallery, "FiguresWeapons", "EquipWeapon", 0.8f, 0.5);
  LineUp(gallery, "Missiles", "Missile", 0.6f, 0.12);
  LineUp(gallery, "EffectsEarly", "Effect", 0.6f, 0.15);
  LineUp(gallery, "EffectsLate", "Effect", 0.6f, 1.2);
}
