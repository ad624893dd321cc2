/*
 * Soaks up damage until its points run out and hands the rest back to the caller. Initialize has
 * to come before Start, which begins no regrowth for a size of 0. Each hit starts the delay anew
 * before points return.
 */
#include "battle/character/effects/ShieldHp.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleTime.h"

void ShieldHp::Initialize(int64_t maxHp, float regenSpeed, float regenDelayTime) {
  _maxHp = maxHp;
  _current = float(maxHp);
  _regenSpeed = regenSpeed;
  _regenDelayTime = regenDelayTime;
}

void ShieldHp::Start() {
  Stop();
  if (_maxHp != 0) _dispose = EveryFrame().Subscribe(_parent.get(), [this] { Regenerate(); });
}

int64_t ShieldHp::Damaged(int64_t damage) {
  if (_maxHp == 0) return damage;
  _curDelayTime = 0;
  if (_current > float(damage)) {
    _current -= float(damage);
    _subjectDamaged.Send();
    _subjectUp.Send(_current / float(_maxHp));
    return 0;
  }
  // With 30 points left, a hit of 50 empties it and 20 pass; a hit of exactly 30 empties it too
  // and passes 0. Regrowth stays subscribed, unlike after Break.
  int64_t passing = ToInt64(double(damage) - double(std::exchange(_current, 0)));
  _subjectUp.Send(0);
  return passing;
}

void ShieldHp::Break() {
  _subjectShieldBreak.Send();
  _current = 0;
  _subjectUp.Send(0);
  Stop();
}

void ShieldHp::Regenerate() {
  if (_current >= float(_maxHp)) return _subjectUp.Send(1);
  float seconds = BattleTime::GetDeltaTime(_parent->MyTeam());
  if (_curDelayTime < _regenDelayTime) {
    _curDelayTime += seconds;
    return;
  }
  _current = std::min(_current + seconds * _regenSpeed, float(_maxHp));
  _subjectUp.Send(_current / float(_maxHp));
  _subjectRegen.Send();
}
