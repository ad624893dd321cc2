#pragma once
#include "engine/core/Numbers.h"

class GoCharacterBase;

/// Points in front of a monster's health, which grow back when it has been left alone for a while.
class ShieldHp : public Object {
public:
  explicit ShieldHp(Handle<GoCharacterBase> parent) : _parent(std::move(parent)) {}

  /// Fills it. `regenSpeed` is in points a second; a size of 0 is no shield.
  void Initialize(int64_t maxHp, float regenSpeed, float regenDelayTime);
  void Start();
  void Stop() { _dispose.Dispose(); }
  /// Gives what passes.
  int64_t Damaged(int64_t damage);
  /// It stays empty.
  void Break();

  int64_t Current() const { return RoundEven64(_current); }
  bool IsBroken() const { return _current <= 0; }
  bool IsActive() const { return _maxHp >= 1 && _current > 0; }

  /// How full it is.
  Observable<float>& OnUpdateHp() { return _subjectUp; }
  Observable<>& OnBreakShield() { return _subjectShieldBreak; }
  Observable<>& OnRegen() { return _subjectRegen; }
  /// It has held a hit.
  Observable<>& OnDamage() { return _subjectDamaged; }

private:
  void Regenerate();

  Handle<GoCharacterBase> _parent;
  float _current = 0, _regenSpeed = 1, _regenDelayTime = 1, _curDelayTime = 0;
  int64_t _maxHp = 0;
  Subject<float> _subjectUp;
  Subject<> _subjectShieldBreak, _subjectRegen, _subjectDamaged;
  Subscription _dispose;
};
