#pragma once
#include "engine/render/world/CameraView.h"
#include "engine/render/world/DrawList.h"
#include "engine/render/world/Surface.h"

/// Works out the colours that a part shows under the lights of its layer and in the fog, once for the whole part. Only
/// where light and shade meet is left to the GPU.
class Lighting {
public:
  void Prepare(const DrawList& list, const CameraView& view);

  /// The strongest directional light of a layer, as its number in the list; -1 where none reaches it.
  int SunOf(int layer) const { return _layers[layer & 31].Sun; }
  /// The way towards it.
  Vec3 WayToSun(int sun) const;

  void ColorToon(MeshInstance& instance, const Surface& surface, Vec3 center, int layer) const;
  /// Of the line around it.
  uint32_t OutlineColor(const Surface& surface, Vec3 center) const;
  void ColorUnlit(MeshInstance& instance, const Surface& surface, Vec3 center) const;
  void ColorGround(MeshInstance& instance, const Surface& surface, int layer) const;

  static Vec3 SunColor(const LightItem& light) {
    return Vec3(light.Tint.R, light.Tint.G, light.Tint.B) * light.Intensity;
  }
  /// The fog's colour, and how much of a thing it hides.
  Vec4 FogAt(Vec3 place) const;

private:
  struct Layer {
    int Sun = -1;
    Vec3 Lit{1, 1, 1}, Shade{1, 1, 1};
  };
  /// What point lights, and directional ones beside the sun, add at a place.
  Vec3 LampsAt(Vec3 place, int layer) const;

  const DrawList* _list = nullptr;
  Layer _layers[32];
  Vec3 _camera{0, 0, 0}, _back{0, 0, -1};
  bool _hasLamps = false;
};
