#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"

/// Values for a shader by name. A material holds one set; a renderer may hold another, which overrides the material's
/// for it alone and copies nothing: read it, change it, write it back.
///
/// The shaders of the world know: `_AlbedoColor`, `_EmissionColor`, `_RimColor`, `_RimSize` (works inversely: 0.2
/// covers the whole figure, 1 is a clear edge, 5 practically none), `_RimMode` (0 off, 1 all round, 2 only on the lit
/// side),
/// `_IridescenceEnabled`, `_IridescenceColor`, `_IridescenceSize`, `_TransparentEnabled` and `_Tweak_transparency` (0
/// opaque to -1 invisible), `_OutlineWidth` (in units of a screen 1080 wide), `_Shine` (0 none to 1); of the ground
/// `_TileColor` and `_TileSize`. `_Nearness` draws a thing as if it stood so many world units nearer to an orthographic
/// camera, so that it isn't covered by what stands close before it.
class MaterialValues {
public:
  void SetFloat(std::string_view name, float value) { SetVector(name, Vec4(value)); }
  void SetInt(std::string_view name, int32_t value) { SetVector(name, Vec4(float(value))); }
  void SetColor(std::string_view name, Color value) { SetVector(name, {value.R, value.G, value.B, value.A}); }
  void SetVector(std::string_view name, Vec4 value);
  void SetFloats(std::string_view name, std::span<const float> values);
  void Remove(std::string_view name);

  float Float(std::string_view name, float absent = 0) const;
  Color GetColor(std::string_view name, Color absent = {}) const;
  Vec4 Vector(std::string_view name, Vec4 absent = Vec4(0)) const;

  /// Numbers names in the order in which they are first used; those of the world's shaders come first.
  static int IdOf(std::string_view name);
  static std::string_view NameOf(int id);

  struct Entry {
    int Id;
    Vec4 Value;
  };
  struct List {
    int Id;
    std::vector<float> Values;
  };
  const std::vector<Entry>& Entries() const { return _entries; }
  const std::vector<List>& Lists() const { return _lists; }

private:
  const Entry* Find(std::string_view name) const;

  std::vector<Entry> _entries;
  std::vector<List> _lists;
};
