#pragma once
#include "engine/render/world/MaterialValues.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/RawImage.h"

/// Fog that lies over the whole screen.
class FogCanvas : public Component {
  Handle<RawImage> _fogImage;
  FIELDS(_fogImage)

public:
  /// From 0 to 1.
  void SetIntensity(float intensity) {
    MaterialValues values = _fogImage->Values();
    values.SetFloat("_FogIntensity", intensity);
    _fogImage->SetValues(std::move(values));
  }
};
