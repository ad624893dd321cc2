/*
 * On start, one component reorders its node's children and the other hands its material to the
 * camera.
 */
#include "ui/kit/effects/StartEffects.h"

#include "engine/core/Random.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Node.h"

void SuffleTransformChild::Start() {
  auto& children = GetNode().Children();
  const auto count = int32_t(children.size());
  // Draws as many times as there are children; one may be drawn twice and another not at all.
  for (int32_t i = 0; i < count; ++i) children[size_t(Random::Shared().Range(0, count))]->SetAsLastSibling();
}

void ForceCameraDepthTextureMode::Start() { Get<Camera>()->SetImageMaterial(_mat); }
