#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "tools/gallery/Gallery.h"

void AddFigureShows(Gallery& gallery) {
  for (std::string sheet : {"FiguresFriends", "FiguresLateFriends", "FiguresMonsters", "FiguresBosses",
                            "FiguresFarMonsters", "FiguresFarBosses", "FiguresWeapons"}) {
    auto show = [sheet](Driver&) { Prefab::Load("Prefab/Gallery/" + sheet)->CopyTo(Scenes::Active()->Top()); };
    gallery.Add(sheet, show, Starts::Windows);
  }
}
