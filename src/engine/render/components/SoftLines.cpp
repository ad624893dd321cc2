/*
 * Hands Strength to the mesh renderers below as a value of their own.
 */
#include "engine/render/components/SoftLines.h"

#include "engine/render/components/MeshRenderer.h"

void SoftLines::Start() {
  for (auto& part : GetNode().GetAllBelow<MeshRenderer>(true)) part->EditValues().SetFloat("_LineTint", Strength);
}
