#pragma once
#include <functional>
#include <vector>

#include "engine/core/Subject.h"

enum class E_Team : int32_t;
class DamageParameter;
class DataTimeEffect;
class GoCharacterBase;
class GoCollisionAttacker;
class MissileShooter;
struct RadiusDamageMaster;

/// A visible area that hurts the foes inside it once in each of its cycles, and may put a timed effect on them. Without
/// its visual it hurts nobody.
class RadiusDamageArea : public Object {
public:
  ~RadiusDamageArea() override;

  /// Who is credited with its damage and its kills; null for nobody.
  void SetShooter(Handle<MissileShooter> shooter) { _shooter = std::move(shooter); }
  /// Hidden, it rests.
  void Hide() { SetHidden(true); }
  void Show() { SetHidden(false); }
  /// Also while its visual is still loading.
  void Dispose();

protected:
  RadiusDamageArea();
  /// False where there is no visual, or the area was disposed meanwhile.
  Task<bool> ShowVisualAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage, Handle<Node> parent);
  /// True in the frame in which a cycle ends.
  bool StepCycle(E_Team team);
  void ApplyTimeEffect(GoCharacterBase& character, int64_t attack) const;

  Ref<RadiusDamageMaster> _master;
  Ref<DamageParameter> _damageParameter;
  Handle<Node> _attachEffect;
  Handle<MissileShooter> _shooter;
  bool _isHide = false;
  Subscriptions _dispose;

private:
  void SetHidden(bool isHidden);

  Ref<DataTimeEffect> _timeEffect;
  int32_t _disposals = 0;
  float _curtime = 0;
};

/// Around a missile. It measures distances, so nothing is evaded and nobody is pushed.
class RadiusDamageHandler : public RadiusDamageArea {
public:
  Task<> InitializeAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage, Handle<Node> parent, E_Team team);

private:
  void Step(const Node& parent, float radius, E_Team team);
  void ApplyDamage(GoCharacterBase& character);

  std::vector<const GoCharacterBase*> _hashCharacters;  // hit in this cycle
};

/// Around a character. Its visual is a trigger, whose hits take the usual way.
class RadiusDamageHandlerGoAttacker : public RadiusDamageArea {
public:
  Task<> InitializeAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage, Handle<Node> parent, E_Team team,
                         std::function<bool(std::string_view)> isTargetTag);
};
