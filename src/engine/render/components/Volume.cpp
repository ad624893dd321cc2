/*
 * Has RenderWorld know a Volume just while it is enabled.
 */
#include "engine/render/components/Volume.h"

#include "engine/render/components/RenderWorld.h"

void Volume::OnEnable() { RenderWorld::Add(*this); }
void Volume::OnDisable() { RenderWorld::Remove(*this); }
