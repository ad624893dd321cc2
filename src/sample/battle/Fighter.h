#pragma once
#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "sample/battle/Blow.h"

ENUM(Side, Heroes, Monsters)

/// The life of a figure and how hard it hits. How it moves, strikes and looks is the work of the components beside it,
/// which listen to its events.
class Fighter : public Component {
public:
  Side GetSide() const { return _side; }
  bool IsAlive() const { return _health > 0; }
  int32_t Health() const { return _health; }
  float HealthShare() const { return float(_health) / float(_maxHealth); }
  bool IsBig() const { return _isBig; }
  /// The free ground between the two.
  float GapTo(const Fighter& other) const;
  Vec3 Head() const { return GetNode().Position() + Vec3(0, _height, 0); }

  /// The toy that it wears, which plays its movements.
  Animator& Figure() const { return *_figure; }

  /// Whom it is after; its behaviour tree decides.
  const Handle<Fighter>& Foe() const { return _foe; }
  void SetFoe(Handle<Fighter> foe) { _foe = foe; }

  /// A blow of this fighter, critical by chance. `strength` 1 is a plain one.
  Blow MakeBlow(float strength = 1) const;
  void Take(const Blow& blow);
  void Heal(int32_t amount);
  /// Back on its feet, with all its health.
  void Rise();

  Observable<Blow>& OnHurt() { return _subjectHurt; }
  Observable<int32_t>& OnHeal() { return _subjectHeal; }
  Observable<>& OnFall() { return _subjectFall; }
  Observable<>& OnRise() { return _subjectRise; }

protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

private:
  void SwitchBody(bool on);

  Side _side = Side::Heroes;
  int32_t _maxHealth = 1000, _power = 100;
  int32_t _critical = 150;  // chance in thousandths
  float _height = 2.5f;     // of the top of its head
  float _radius = 0.45f;
  bool _isBig = false;
  FIELDS(_side, _maxHealth, _power, _critical, _height, _radius, _isBig)

private:
  int32_t _health = 0;
  Handle<Fighter> _foe;
  Handle<Animator> _figure;
  Subject<Blow> _subjectHurt;
  Subject<int32_t> _subjectHeal;
  Subject<> _subjectFall, _subjectRise;
};
