#pragma once
#include <optional>
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/Handle.h"

class MeshRenderer;
class Node;

/// Flashes, dyes and fades all parts that a character's model has at first; materials that others share stay as they
/// are. Works on an inactive model too.
class CharacterLook {
public:
  /// The smaller a rim's size, the more of the figure it covers; this one can't be seen.
  static constexpr float PlainRimSize = 5;
  /// What tells an opponent of the league, and his companions, from one's own.
  static constexpr float OpponentRimSize = 1;
  static constexpr Color OpponentRimColor{1, 0, 0, 1};

  explicit CharacterLook(Handle<Node> characterRoot, float originalRimSize = PlainRimSize);

  bool IsRim() const { return _isRim; }
  void SetRimLight(bool on);
  /// Flashes at its edge only.
  void KeepFace(bool keeps) { _keepsFace = keeps; }
  /// What it shows between two flashes, which are white.
  void SetRestingRim(float size, Color color);
  void SetColor(std::string_view name, Color color);
  void SetFloat(std::string_view name, float value);
  void SetCastsShadow(bool casts);
  /// Is added to the figure's own colours.
  void SetGlow(Color color);
  /// Ice glows by itself; the base colour alone would leave most figures nearly black.
  void SetIced(bool iced);
  void SetBaseColor(Color color) { SetColor("_AlbedoColor", color); }
  void ResetBaseColor() { SetBaseColor({}); }
  void SetTransparentMaterial();
  void SetAlpha(float alpha);
  bool IsTransparent() const { return _isTransparentMode; }

  /// Where bar and numbers stand: the child "AUTO_HEAD", which is made this far above the model where it is missing.
  Handle<Node> HeadPoint(float customHeight);

private:
  template <class Change>
  void ChangeValues(Change change);
  void ShowRim();
  void ShowGlow();

  Handle<Node> _root, _head;
  std::vector<Handle<MeshRenderer>> _meshRenderers;
  float _originalRimSize;
  Color _rimColor;
  std::optional<Color> _glow;  // else that of the materials
  bool _isRim = false, _keepsFace = false, _isIced = false, _isTransparentMode = false;
};
