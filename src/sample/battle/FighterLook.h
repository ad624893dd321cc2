#pragma once
#include "engine/render/components/MeshRenderer.h"
#include "sample/battle/Fighter.h"

/// Shows what happens to a fighter: a hit flashes white, shakes it and makes it stagger, healing sparkles, a fall
/// throws it to the ground.
class FighterLook : public Component {
  std::string _hitEffect = "Sample/Battle/HitMark", _criticalEffect = "Sample/Battle/CriticalMark";
  std::string _healEffect = "Sample/Battle/HealMark";
  FIELDS(_hitEffect, _criticalEffect, _healEffect)

protected:
  void Awake() override;
  void OnEnable() override;
  void Update() override;

private:
  void ShowBlow(const Blow& blow);
  void SetWhite(bool isWhite);

  std::vector<Handle<MeshRenderer>> _parts;
  Handle<Node> _figure;
  Vec3 _place{0};    // of the figure, when nothing shakes it
  float _white = 0;  // seconds left
  double _flashAgain = 0;
};
