#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "tools/gallery/Gallery.h"

void AddPieceShows(Gallery& gallery) {
  for (std::string name : {"Pieces", "Looks"}) {
    gallery.Add(
        name, [name](Driver&) { Prefab::Load("Prefab/Gallery/" + name)->CopyTo(Scenes::Active()->Top()); },
        Starts::Windows);
  }
}
