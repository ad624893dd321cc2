#include "sample/SampleWorld.h"

#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"

void SampleWorld::Open() {
  RenderWorld::Register();
  Interface::RegisterTypes();
  Scenes::LoadAsync("SampleWorld").Forget();
}
