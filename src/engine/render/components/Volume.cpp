#include "engine/render/components/Volume.h"

#include "engine/render/components/RenderWorld.h"
#include "engine/render/world/MaterialFiles.h"

void Volume::OnEnable() { RenderWorld::Add(*this); }
void Volume::OnDisable() { RenderWorld::Remove(*this); }

void ColorLookup::OnFieldsSet() {
  if (!Picture.empty()) _strip = MaterialFiles::LoadTexture(Picture);
}
