#pragma once
#include "engine/core/Asset.h"
#include "engine/render/world/Material.h"
#include "engine/scene/Component.h"

/// Mixes up the order of its node's children, once.
class SuffleTransformChild : public Component {
protected:
  void Start() override;
};

/// Passes every picture of its node's camera through a material.
class ForceCameraDepthTextureMode : public Component {
  Asset<Material> _mat;
  FIELDS(_mat)

protected:
  void Start() override;
};
