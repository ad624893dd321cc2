/*
 * Decides whether an attack harms the character, and passes on what is left of it. A contact must
 * get past evasion, ignored types and interceptors, do at least 1 damage, and pass the repeat gate
 * and the timers. Then the attacker is told, and the hit goes to subscribers before and after the
 * character processes it. Damage given directly skips evasion, interceptors and all timing.
 * Reductions are kept here and summed on request.
 */
#include "battle/character/DamageIntake.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "battle/character/CharacterTexts.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/ICollisionAttacker.h"
#include "domain/data/character/DataDamageReduce.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
constexpr float GroundTrapPeriod = 0.5f;

bool IsDotDamage(E_DamageType type) {
  using enum E_DamageType;
  return type == DotDamage_Poison || type == DotDamage_Fire || type == DotDamage_Lightning;
}

size_t DotOf(std::string_view element) {
  if (element == "Fire") return size_t(E_DotDamageType::Fire);
  if (element == "Lightning") return size_t(E_DotDamageType::Lightning);
  if (element == "Poison") return size_t(E_DotDamageType::Poison);
  throw std::invalid_argument("invalid dot damage type");
}
}  // namespace

DamageIntake::DamageIntake(GoCharacterBase& character) : _character(&character) {
  _damageTimeChecker.AddCheck(E_DamageType::GroundTrap, GroundTrapPeriod);
}
DamageIntake::~DamageIntake() = default;

void DamageIntake::TakeHit(ICollisionAttacker& attacker) {
  // Attackers and subscribers run foreign code that may let go of this object; the reference keeps
  // it alive to the end.
  Ref<DamageIntake> keep(this);
  auto& character = *_character;
  auto attack = attacker.DamageParam();
  // Evasion comes first, so interceptors never see an attack that was evaded.
  if (!attack || Evades(attacker, *attack) || Ignores(attacker, *attack)) return;

  DamageResult result = attack->ResultDamage(character);
  // An attack too weak to count isn't logged, and so doesn't block a stronger one from the same
  // attacker.
  if (result.Damage < 1 || !PassesRepeatGate(attacker)) return;
  if (!_damageTimeChecker.IsReady(attack->DamageTypes()) ||
      !_damageTimeChecker.IsReady(attacker.KeyForDamageTimeCheck()))
    return;

  // The attacker learns of its hit even on the invincible, with 0 damage. Its answer may destroy
  // the character, hence the test that follows.
  attacker.OnHitConfirm(character, character.IsInvincibility() ? 0 : result.Damage);
  if (character.IsDestroyed()) return;
  // Leaves before the stamps, so a guarded hit starts no waiting period.
  if (character.IsInvincibility()) return CharacterTexts::ShowGuarded(character);
  _damageTimeChecker.Stamp(attack->DamageTypes());
  _damageTimeChecker.Stamp(attacker.KeyForDamageTimeCheck());
  character._life.EnemyTargetPositionForAI = attacker.AttackerNode().Position();

  DamageInfo hit{result,     attack->Executor, attack->HeroAttackType == E_HeroAttackType::Skill, attack->DamageTypes(),
                 _character, attack->Dealer};
  character._subjectCollisionDamage.Send(attacker);
  character._subjectDamage.Send(hit);
  character.OnDamageProcess(attacker, *attack, result);
  character._subjectDamageAfter.Send(hit);
}

bool DamageIntake::Evades(const ICollisionAttacker& attacker, const DamageParameter& attack) {
  if (!attacker.IsCheckEvasion() || !attack.IsMissile()) return false;
  int32_t evasion = _character->Status()->Evasion();
  if (evasion <= 0) return false;
  // With an evasion of 80 and a limit of 60 the chance is taken from 60.
  if (!Random::Shared().Chance(std::min(evasion, GlobalConfigMaster::GetInt(E_GlobalConfig::LimitEvasion))))
    return false;
  _character->_subjectEvasion.Send();
  CharacterTexts::ShowMiss(*_character);
  return true;
}

bool DamageIntake::Ignores(ICollisionAttacker& attacker, const DamageParameter& attack) const {
  for (auto type : attack.DamageTypes().Items()) {
    // One ignored type is enough to drop the whole attack, whatever other types it has.
    if (_ignoredTypes.at(size_t(type)) > 0) return true;
  }
  if (_ignoresHits) return true;
  if (_interceptors.empty()) return false;
  for (auto [owner, swallows] : _interceptors) {  // a copy: it may remove itself
    if (swallows && swallows(attacker)) return true;
  }
  return false;
}

bool DamageIntake::PassesRepeatGate(const ICollisionAttacker& attacker) {
  const double now = Time::Now();
  const int32_t hash = attacker.HashCode();
  const float pause = attacker.IgnoreHitTimeByHashCode();
  // The log is in order of time, so the search runs back from the newest and ends at the first
  // entry outside the pause. With a pause of 0.5, a hit at 10.0 refuses the same attacker at 10.3
  // and lets it in at 10.6. Refused hits aren't logged, so they don't prolong the pause.
  for (auto& logged : std::views::reverse(_hitLog)) {
    if (float(now - logged.Time) >= pause) break;
    if (logged.Attacker == hash) return false;
  }
  // Old entries are cleared only when the list would have to grow; the order of the others is
  // kept.
  if (_hitLog.size() == _hitLog.capacity())
    std::erase_if(_hitLog, [now](auto& logged) { return now - logged.Time > LongestPause; });
  _hitLog.push_back({hash, now});
  return true;
}

int64_t DamageIntake::TakeManual(const DamageParameter& attack) {
  auto& character = *_character;
  // Returns the damage passed on, or 0 where nothing was done.
  if (character.IsInvincibility()) return 0;
  if (_ignoresDots && std::ranges::any_of(attack.DamageTypes().Items(), IsDotDamage)) return 0;
  DamageResult result = attack.ResultDamage(character);
  if (result.Damage < 1) return 0;  // a tenth of a scratch
  character.ForceDamage(result.Damage, attack.DamageTypes(), result.IsCritical,
                        attack.HeroAttackType == E_HeroAttackType::Skill, attack.Dealer);
  return result.Damage;
}

void DamageIntake::RemoveDamageReduce(const DataDamageReduce& reduction) {
  // The key is copied first, since `reduction` may be the very entry that is removed.
  _reductions.RemoveIf([key = std::string(reduction.Key())](auto& other) { return other->Key() == key; });
}

// A count, not a flag: if two effects switch a type on and one ends, 1 is left and it is still
// ignored. Each "on" therefore needs exactly one "off".
void DamageIntake::SetIgnoreDamageType(E_DamageType type, bool on) { _ignoredTypes.at(size_t(type)) += on ? 1 : -1; }

void DamageIntake::SetIgnoreDotDamage(std::string_view element, bool on) {
  // An empty name is passed over; an unknown one throws in `DotOf`.
  if (!element.empty()) _ignoredDots.at(DotOf(element)) += on ? 1 : -1;
}

bool DamageIntake::IsIgnoreDotDamage(std::string_view element) const {
  return !element.empty() && _ignoredDots.at(DotOf(element)) > 0;
}

float DamageIntake::Reduction(const DamageTypeSet& damageTypes, bool largestOnly) const {
  // Empty until the first match, so that a single negative rate isn't lost against 0 when only the
  // largest counts.
  std::optional<float> total;
  for (auto& reduction : _reductions.Items()) {
    if (!reduction->IsActive(damageTypes.Items(), _character->IsMoving())) continue;
    float rate = reduction->ReduceRate();
    // Active rates of 0.2 and 0.3 give 0.3 with `largestOnly`, else 0.5. The sum isn't limited
    // here.
    total = !total ? rate : largestOnly ? std::max(*total, rate) : *total + rate;
  }
  return total.value_or(0);
}
