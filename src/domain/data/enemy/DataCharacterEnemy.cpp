/*
 * Builds an enemy's stats from its table row and level, with layers on top: a reinforcement, world
 * rates and hit points set from outside. Leveling rewrites the base stats through ApplyLevelStats,
 * and a stored reinforcement row is then applied to them again. World rates stay out of the base
 * stats and are multiplied in by Hp and Atk when these are read. The flags _customHp and
 * _customRemain keep each recalculation from overwriting the numbers that were set from outside.
 */
#include "domain/data/enemy/DataCharacterEnemy.h"

#include <algorithm>

#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "domain/data/enemy/DataEnemySummon.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/text/Localize.h"

namespace {
constexpr float GiantScale = 2;

// Values below 1 mean no change and give a rate of 1; 1500 gives 1.5.
float WorldRate(int32_t thousandths) {
  return thousandths >= 1 ? DataCharacterExtension::ConvertIntToRate(thousandths) : 1.0f;
}
}  // namespace

DataCharacterEnemy::DataCharacterEnemy(Ref<EnemyMaster> master, int32_t level) : _master(std::move(master)) {
  Init(level);
}

void DataCharacterEnemy::Init(int32_t level) {
  const EnemyMaster& row = *_master;
  // Attacks that are missing stay in the list as null, so each keeps its place: the third attack
  // is at index 2 even if the second has no script.
  _skills = {GetMissileScript(row.Attack1), GetMissileScript(row.Attack2), GetMissileScript(row.Attack3),
             GetMissileScript(row.Attack4), GetMissileScript(row.Attack5)};
  _damageStopResist = row.DamgeStopResist;
  _knockbackResist = row.KnockbackResist;
  ApplyLevelStats(level);
  _moveType = ParseEnum<E_MoveType>(row.MoveType);
  _grade = ParseEnum<E_EnemyGrade>(row.Grade);
  for (auto* name : {&row.MonType1, &row.MonType2, &row.MonType3}) TryAddMonsterType(*name);
  for (auto* key : {&row.SpecialSkill1, &row.SpecialSkill2}) TryAddEnemySpecialSkill(*key);
  _prefab = row.Prefab;
  _scale = row.Scale;
}

// Custom hit points are final and ignore the world rate. At a rate of 1.5, 1000 from the table
// becomes 1500, but a custom 1000 stays 1000.
int64_t DataCharacterEnemy::Hp() const { return _customHp ? _hp : RoundEven64(_hpRate * float(_hp)); }

// _leastAttack is a floor for the attack after scaling.
int64_t DataCharacterEnemy::Atk() const { return std::max(_leastAttack, RoundEven64(_attackRate * float(_atk))); }

int32_t DataCharacterEnemy::MoveSpeed() const {
  return _moveSpeed + RoundEven(_bonusMoveSpeedRate * float(_moveSpeed));
}

std::string DataCharacterEnemy::Name() const { return Localize::Get(_master->NameKey); }

bool DataCharacterEnemy::IsVehicle() const { return _master->IsVehicle == 1; }

float DataCharacterEnemy::DefaultMoveSpeedForAnimation() const {
  return DataCharacterExtension::GetMoveSpeedForIngame(_master->DefaultMoveSpeedForAnimation);
}

const std::string& DataCharacterEnemy::AI() const { return _master->AI; }

bool DataCharacterEnemy::UseCustomCollider() const { return _master->UseCustomCollider == 1; }

const Ref<DataEnemySummon>& DataCharacterEnemy::Summon() const {
  // Made on the first request, at the level the enemy has by then; from there on ApplyLevelStats
  // passes new levels to it.
  if (!_summon && !_master->SummonKey.empty()) _summon = New<DataEnemySummon>(_master->SummonKey, _level);
  return _summon;
}

// The level is meant without the reinforcement, which adds its own: 10 with an AddLevel of 5 makes
// _level 15.
void DataCharacterEnemy::ApplyLevel(int32_t level) {
  // A wave levels its enemies at each firing: what a reinforcement adds apart from stats must not pile up.
  if (IsReinforce()) return ApplyReinforceStats(level);
  ApplyLevelStats(level);
}

void DataCharacterEnemy::ApplyLevelStats(int32_t level) {
  _level = level;
  const EnemyMaster& row = *_master;
  float pow = GlobalConfigMaster::GetFloat(E_GlobalConfig::EnemyPow);
  float powAttack = GlobalConfigMaster::GetFloat(E_GlobalConfig::EnemyPowAttack);
  float powHp = GlobalConfigMaster::GetFloat(E_GlobalConfig::EnemyPowHp);
  int32_t maxLevel = GlobalConfigMaster::GetInt(E_GlobalConfig::EnemyPowMaxLevel);
  // The speeds are held between level 1 and maxLevel, while the other stats get the level as it
  // is. With a maxLevel of 100, level 150 counts as 100 for attack speed and move speed.
  int32_t speedLevel = std::max(1, std::min(level, maxLevel));

  // Each stat is written afresh from the table, with hit points, recovery and attack on growth
  // exponents of their own. Nothing from an earlier level or reinforcement is left in them.
  if (!_customHp) _hp = GetLevelDesignLong(1, level, maxLevel, row.HpMin, row.HpMax, powHp, 1);
  if (!_customRemain) _remainHp = _hp;
  _recoveryHp = GetLevelDesign(1, level, maxLevel, row.HpRecoveryMin, row.HpRecoveryMax, powHp, 1);
  _atk = GetLevelDesignLong(1, level, maxLevel, row.AttackMin, row.AttackMax, powAttack, 1);
  _atkSpeed = GetLevelDesign(1, speedLevel, maxLevel, row.AttackSpeedMin, row.AttackSpeedMax, pow, 1);
  _moveSpeed = GetLevelDesign(1, speedLevel, maxLevel, row.MoveSpeedMin, row.MoveSpeedMax, pow, 1);
  _critical = row.Critical;
  _def = row.Def;
  _shieldHp = GetLevelDesign(1, level, maxLevel, row.ShieldHpMin, row.ShieldHpMax, pow, 1);
  _shieldRegenSpeed = GetLevelDesign(1, level, maxLevel, row.ShieldRegenSpeedMin, row.ShieldRegenSpeedMax, pow, 1);

  if (_summon) _summon->UpdateLevel(level);
}

void DataCharacterEnemy::Reinforce(const Ref<EnemyReinforceMaster>& row) {
  if (!row) return;
  // Has to be stored before the stats are applied, because ApplyReinforceStats reads it.
  _reinforceData = row;
  ApplyReinforceStats(_level);
  // Kept as a rate apart from _moveSpeed, so a later leveling can rewrite the base without losing
  // the bonus. A base of 200 with 500 thousandths moves at 300.
  _bonusMoveSpeedRate = DataCharacterExtension::ConvertIntToRate(row->MoveSpeed);
  _damageStopResist += row->AddDamgeStopResist;
  _knockbackResist += row->AddKnockbackResist;
  _scale = _master->Scale * row->Scale;
  // Only the reinforcement's own scale decides this. A table scale of 2 with a reinforcement of
  // 1.5 gives a scale of 3 but no giant.
  if (row->Scale >= GiantScale) {
    _isGiant = true;
    _skillForGiant = GetMissileScript(_master->Attack1 + "_Giant");
  }
  ApplyReinforceColor(row->ColorType);
  for (auto* key : {&row->SpecialSkill1, &row->SpecialSkill2, &row->SpecialSkill3}) TryAddEnemySpecialSkill(*key);
}

// Starts from fresh table stats each time, so the gains don't pile up: an attack of 1000 with 200
// thousandths more is 1200 however often this runs.
void DataCharacterEnemy::ApplyReinforceStats(int32_t baseLevel) {
  const EnemyReinforceMaster& row = *_reinforceData;
  ApplyLevelStats(baseLevel + row.AddLevel);
  if (!_customHp) _hp += PerMille(row.Hp, _hp);
  // ApplyLevelStats set the remainder before the gain was added, so it has to be set again.
  if (!_customRemain) _remainHp = _hp;
  _atk += PerMille(row.Attack, _atk);
  _atkSpeed += PerMille(row.AttackSpeed, _atkSpeed);
}

// Takes a color code with a number sign or the name of a member. An empty text turns the color
// off, while one that can't be read leaves color and flag as they were.
void DataCharacterEnemy::ApplyReinforceColor(const std::string& text) {
  if (text.empty()) {
    _isReinforceColor = false;
    return;
  }
  std::optional<Color> color;
  if (text.contains('#')) {
    color = Color::Parse(text);
  } else if (auto member = MembersOf(E_ReinforceColor{}).Find(text)) {
    color = ConstExtension::ConvertColor(E_ReinforceColor(*member));
  }
  if (!color) return;
  _reinforceColor = *color;
  _isReinforceColor = true;
}

void DataCharacterEnemy::SetWorldStatus(int32_t hp, int32_t attack) {
  // The raw thousandths are kept beside the rates so that Clone can hand them on.
  _worldHp = hp;
  _worldAttack = attack;
  _hpRate = WorldRate(hp);
  _attackRate = WorldRate(attack);
}

void DataCharacterEnemy::SetRemainHp(int64_t remain) {
  // A remainder of 0 or less becomes 1. The flag then stops later levelings from filling it up
  // again.
  _remainHp = std::max<int64_t>(remain, 1);
  _customRemain = true;
}

// Sets both flags, through SetRemainHp for the second, so neither number follows the level any
// more.
void DataCharacterEnemy::SetCustomHp(int64_t hp, int64_t remain) {
  _hp = hp;
  _customHp = true;
  SetRemainHp(remain);
}

void DataCharacterEnemy::SetEventMonster() {
  _dropCount = 0;
  _isEventMonster = true;
}

Ref<DataCharacterEnemy> DataCharacterEnemy::Clone(bool cloneReinforce) const {
  auto clone = New<DataCharacterEnemy>(_master, _level);
  clone->SetWorldStatus(_worldHp, _worldAttack);
  if (cloneReinforce) clone->Reinforce(_reinforceData);
  // SetCustomHp carries the remainder as well, so the second branch is for enemies whose full hit
  // points still come from the table.
  if (_customHp) {
    clone->SetCustomHp(_hp, _remainHp);
  } else if (_customRemain) {
    clone->SetRemainHp(_remainHp);
  }
  clone->_isLastBoss = _isLastBoss;
  clone->_isReaper = _isReaper;
  return clone;
}

// Null for an empty id and also for a script that isn't valid, so callers have one case to test.
Ref<DataMissileScript> DataCharacterEnemy::GetMissileScript(const std::string& id) {
  if (id.empty()) return nullptr;
  auto script = New<DataMissileScript>(id);
  return script->IsValid() ? script : nullptr;
}

void DataCharacterEnemy::TryAddMonsterType(const std::string& name) {
  if (auto type = MembersOf(E_MonsterType{}).Find(name)) _monsterTypes.Add(E_MonsterType(*type));
}

// A key for which TryCreate gives null adds nothing, so the list holds no gaps, unlike _skills.
void DataCharacterEnemy::TryAddEnemySpecialSkill(const std::string& key) {
  if (auto skill = DataEnemySpecialSkill::TryCreate(key)) _specialSkills.Add(skill);
}
