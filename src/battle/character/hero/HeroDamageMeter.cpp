/*
 * Splits a hero's damage by skill and measures its damage per second. A skill's shooter is made
 * when it is first asked for and kept, passive ones under the group of the ability and active ones
 * under a key; damage that comes without a shooter goes into a third map by group. Rows adds up
 * all three for a group, and Clear sets them back but keeps the shooters. The damage per second is
 * counted apart, from the enemies' damage events and the battle clock, and Clear doesn't touch it.
 */
#include "battle/character/hero/HeroDamageMeter.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/IBattleScreen.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_GlobalConfig.h"

namespace {

bool IsShownInMeter(const DataCharacterAbility& ability) {
  constexpr int32_t supportAbility = 2;
  return ability.SkillType() == E_AbilitySkillType::HeroSkill &&
         ability.Master()->RandomAbilityType != supportAbility && !ability.IsHideMeter();
}

}  // namespace

// The callback keeps a reference to the subject, so the subject has to live as long as the hero.
// Both callers pass a member of the hero.
Ref<MissileShooter> HeroDamageMeter::MakeShooter(const Subject<Handle<GoCharacterBase>>& kills) {
  auto shooter = _hero->CreateMissileShooter();
  shooter->OnKillEnemy().Subscribe(
      _hero.get(), [hero = _hero, &kills](Handle<GoCharacterBase> victim) { hero->SendKill(kills, victim); });
  return shooter;
}

Ref<MissileShooter> HeroDamageMeter::ActiveShooter(int32_t key) {
  if (auto shooter = _activeShooters.Get(key)) return shooter;
  return _activeShooters.Ensure(key) = MakeShooter(_hero->_subjectKillByActiveSkill);
}

// Skills of one group share a shooter, so their damage is counted together and can't be told apart
// later.
Ref<MissileShooter> HeroDamageMeter::PassiveShooter(const DataHeroSkill& skill) {
  int32_t group = skill.ConvertRandomAbilityIdGroup();
  if (auto shooter = _shootersForHeroSkill.Get(group)) return shooter;
  return _shootersForHeroSkill.Ensure(group) = MakeShooter(_hero->_subjectKillByHeroSkill);
}

Ref<MissileShooter> HeroDamageMeter::FindShooter(int32_t group) const {
  auto passive = _shootersForHeroSkill.Get(group);
  return passive ? passive : _activeShooters.Get(group);
}

List<Ref<MissileShooter>> HeroDamageMeter::ActiveShooters() const {
  List<Ref<MissileShooter>> shooters;
  for (auto& [key, shooter] : _activeShooters) shooters.Add(shooter);
  return shooters;
}

void HeroDamageMeter::AddCustom(int32_t group, int64_t damage) {
  // Group 0 is dropped here, so such damage appears in no row.
  if (group != 0) _customDamageCollector.Ensure(group) += damage;
}

// The same number is looked up in all three maps. With 50 collected, 200 from a passive shooter
// and no active one, the answer is 250.
int64_t HeroDamageMeter::DamageOf(int32_t group) const {
  int64_t damage = Custom(group);
  for (auto& shooter : {_shootersForHeroSkill.Get(group), _activeShooters.Get(group)}) {
    if (shooter) damage += shooter->DamageTotal();
  }
  return damage;
}

std::vector<std::pair<int32_t, int64_t>> HeroDamageMeter::Rows() const {
  const DataCharacterHero& hero = *_hero->DataHero();
  // The weapon's row is there even at 0. A weapon with 1000 and a dash with 300 give {0, 1300}.
  std::vector<std::pair<int32_t, int64_t>> rows{{0, _hero->MissileShooter()->DamageTotal() + DamageOf(DashKey)}};
  std::vector<int32_t> seen;
  // It also notes the group as seen, so its place in the conditions below matters.
  auto isNew = [&](int32_t group) {
    if (std::ranges::count(seen, group)) return false;
    seen.push_back(group);
    return true;
  };
  for (auto& ability : hero.MainSkills()) {
    const int32_t group = ability->ConvertRandomAbilityIdGroup();
    // Asked first, so that a main skill hidden from the meter still claims its group and can't
    // come back through the second loop.
    if (isNew(group) && IsShownInMeter(*ability)) rows.emplace_back(ability->IdForMainSKill(), DamageOf(group));
  }
  // Most of what the hero is born with and what the run has brought deals none.
  for (auto& ability : hero.Abilities()) {
    const int32_t group = ability->ConvertRandomAbilityIdGroup();
    // Asked last here, so that an ability of another type doesn't claim a group that a hero skill
    // shares with it.
    if (ability->SkillType() != E_AbilitySkillType::HeroSkill || DamageOf(group) == 0 || !isNew(group)) continue;
    rows.emplace_back(ability->EquipSkillId(), DamageOf(group));
  }
  return rows;
}

void HeroDamageMeter::Clear() {
  _customDamageCollector.Clear();
  // The shooters stay in their maps with their kill subscriptions; only their counters start
  // again.
  for (auto& [group, shooter] : _shootersForHeroSkill) shooter->ClearDamageMeter();
  _hero->MissileShooter()->ClearDamageMeter();
  for (auto& [key, shooter] : _activeShooters) shooter->ClearDamageMeter();
}

void HeroDamageMeter::CheckDps(bool enable) {
  auto battle = BattleManager::Instance();
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ShowDps) == 0) {
    if (battle) battle->UI()->SetDpsText("");
    return;
  }
  // Drops the earlier subscriptions, or a second call would count each hit twice.
  StopDps();
  if (!enable || !battle || !battle->EnemyManager()) return;
  _disposeFps.Add(battle->EnemyManager()->OnEnemyDamage().Subscribe(_hero.get(), [this, battle](const DamageInfo& hit) {
    _totalDamageForDps += hit.Damage;
    // A hit before any time has passed is counted but not shown yet. 6000 damage in 4 seconds
    // shows 1,500.
    if (_curTimeForDps > 0) battle->UI()->SetDpsText(Format("{0:N0}", double(_totalDamageForDps) / _curTimeForDps));
  }));
  _disposeFps.Add(
      EveryFrame().Subscribe(_hero.get(), [this] { _curTimeForDps += BattleTime::GetDeltaTime(_hero->MyTeam()); }));
}

// CheckDps leaves both totals as they are, so without this call a new measurement goes on from the
// old one.
void HeroDamageMeter::ResetDps() {
  _curTimeForDps = 0;
  _totalDamageForDps = 0;
}
