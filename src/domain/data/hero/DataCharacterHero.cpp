/*
 * Builds a hero from its master row, its level and the abilities of many sources. `SetLevel` works
 * out the base stats from curves, and `UpdateAbilitySkill` has to run after it whenever the level
 * changes, as the constructor and `UpdateLevel` both do. A changed grow level takes the same path.
 * The appearance is separate: it replaces the prefab and leaves row and stats alone.
 */
#include "domain/data/hero/DataCharacterHero.h"

#include <algorithm>

#include "base/util/IconLoader.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/HeroAbilitySources.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"

// The row must not be null, but the lists of equipment, pets and runes may be, as `Create` and
// `CreateHeroForIcon` show.
DataCharacterHero::DataCharacterHero(const Ref<HeroMaster>& master, const EquipList& equips,
                                     const List<Ref<DataCharacterPet>>& pets, const EquipList& runes, int32_t level,
                                     int32_t growLevel, const HeroAbilitySources& sources)
    : _master(master),
      _moveType(ParseEnum<E_MoveType>(master->MoveType)),
      _runes(OwnCopy(runes)),
      _pets(OwnCopy(pets)),
      _allCharacterLevelAbilities(OwnCopy(sources.AllHeroes)),
      _labAbilities(OwnCopy(sources.Laboratory)),
      _accountAbilities(OwnCopy(sources.Account)),
      _buffAbilities(OwnCopy(sources.Buffs)),
      _varkelAbilities(OwnCopy(sources.Varkel)),
      _ascendStatusAbilities(OwnCopy(sources.AscendStatus)),
      _selectRandomAbilities(OwnCopy(sources.RandomPicks)),
      _selectSpecialAbilities(OwnCopy(sources.SpecialPicks)) {
  _prefab = master->Prefab;
  SetLevel(level, growLevel);
  // Takes the hp of level and grow level alone, before equipment and abilities are set up.
  _remainHp = _hp;
  for (const std::string* skill : {&master->StartHeroSkill1, &master->StartHeroSkill2, &master->StartHeroSkill3,
                                   &master->StartHeroSkill4, &master->StartHeroSkill5}) {
    TryAddHeroSkill(*skill);
  }
  // A null list becomes an empty one here.
  InitializeEquips(equips ? equips : EquipList());
  // Stays last, when base stats, skills and equipment are all in place.
  UpdateAbilitySkill();
}

Ref<DataCharacterHero> DataCharacterHero::Create(const Ref<HeroMaster>& master, const EquipList& equip, int32_t level,
                                                 int32_t growLevel) {
  return New<DataCharacterHero>(master, equip, nullptr, nullptr, level, growLevel, HeroAbilitySources());
}

Ref<DataCharacterHero> DataCharacterHero::CreateHeroForIcon(int32_t id) {
  auto master = HeroMaster::Get(id);
  // An id without a row falls back to the first hero of the list.
  return CreateHeroForIcon(master ? master : HeroMaster::GetList().First());
}

Ref<DataCharacterHero> DataCharacterHero::CreateHeroForIcon(const Ref<HeroMaster>& master) {
  return Create(master, nullptr, 1, 0);
}

int32_t DataCharacterHero::HeroId() const { return _master->id; }
std::string DataCharacterHero::Name() const { return Localize::Get(_master->NameKey, _master->Name); }
std::string DataCharacterHero::Desc() const { return Localize::Get("HeroDesc_" + std::to_string(HeroId())); }
// A text that can't be parsed gives the default colour.
Color DataCharacterHero::Color() const { return ::Color::Parse(_master->Color).value_or(::Color{}); }
const std::string& DataCharacterHero::ExWeaponAnimation() const { return _master->WeaponAnimation; }

const Ref<IconLoader>& DataCharacterHero::IconLoader() const {
  // Made at the first call and then kept. The `::` is needed, because inside the class the plain
  // name means this method.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

float DataCharacterHero::DefaultMoveSpeedForAnimation() const {
  return DataCharacterExtension::GetMoveSpeedForIngame(_master->DefaultMoveSpeedForAnimation);
}

void DataCharacterHero::SetAppearance(const Ref<HeroMaster>& master) {
  // Only the prefab changes, so id, name and stats remain those of the hero's own row. A null row
  // leaves the present look.
  if (master) _prefab = master->Prefab;
}

void DataCharacterHero::UnAppearance() { _prefab = _master->Prefab; }

// The row's cap plus what ascension adds. The stat curves don't use it.
int32_t DataCharacterHero::MaxLevel() const { return _master->MaxLevel + _ascend.MaxLevel; }

void DataCharacterHero::SetLevel(int32_t level, int32_t growLevel) {
  const HeroMaster& row = *_master;
  // The curves are stretched over this configured level, not over `MaxLevel()`, so a raised cap
  // leaves the stats of lower levels as they were.
  int32_t levelmax = GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterMaxLevelForDesign);
  // `T` is deduced from both bounds, so they must have the same type.
  auto curve = [&]<class T>(T min, T max) { return GetLevelDesign(1, level, levelmax, min, max, row.Pow, 1); };

  _level = level;
  _growLevel = growLevel;
  _hp = curve(row.HpMin, row.HpMax);
  // The casts make `T` 64 bits wide for attack.
  _atk = curve(int64_t(row.AttackMin), int64_t(row.AttackMax));
  _atkSkill = curve(row.AttackSkillMin, row.AttackSkillMax);
  _atkSpeed = curve(row.AttackSpeedMin, row.AttackSpeedMax);
  _critical = curve(row.CriticalMin, row.CriticalMax);
  _criticalDamage = curve(row.CriticalDamageMin, row.CriticalDamageMax);
  // This value, like `_criticalSkill` and `_coinDrop`, comes from the configuration and is the
  // same at every level.
  _criticalDamageSkill = GlobalConfigMaster::GetInt(E_GlobalConfig::CrticalDamageSkill);
  _criticalSkill = GlobalConfigMaster::GetInt(E_GlobalConfig::CrticalSkill);
  _moveSpeed = curve(row.MoveSpeedMin, row.MoveSpeedMax);
  _mana = curve(row.ManaMin, row.ManaMax);
  _manaRecovery = GetLevelDesignFloat(1, level, levelmax, float(row.ManaSpeedMin), float(row.ManaSpeedMax), row.Pow, 1);
  _recoveryHp = curve(row.RecoveryHpMin, row.RecoveryHpMax);
  _expDrop = curve(row.ExpDropMin, row.ExpDropMax);
  _dashSpeed = curve(row.DashSpeedMin, row.DashSpeedMax);
  _coinDrop = GlobalConfigMaster::GetInt(E_GlobalConfig::CoinDrop);
  // Has to follow the assignments above, which reset the stats. That is why repeated calls of
  // `SetLevel` don't pile up bonuses.
  if (growLevel >= 1) AddGrowBonus();
}

/// Grow levels are worth little to a young hero, and their full value at the level `GrowMaxLevelForDesign`.
void DataCharacterHero::AddGrowBonus() {
  float pow = GlobalConfigMaster::GetFloat(E_GlobalConfig::GrowLevelPow);
  int32_t levelmax = GlobalConfigMaster::GetInt(E_GlobalConfig::GrowMaxLevelForDesign);
  bool isUncapped = GlobalConfigMaster::GetInt(E_GlobalConfig::GrowLevelMode) == 1;
  // With a design level of 100, a hero of level 150 counts as 100, unless the mode is 1; then 150
  // goes into the curve.
  int32_t level = isUncapped ? _level : std::min(_level, levelmax);
  // Starts from 0 at level 0, while the stat curves start at level 1. With a `GrowHp` of 20 and
  // grow level 3, `full` is 60, of which the hero's level decides the share.
  auto bonus = [&](int64_t full) { return GetLevelDesignLong(0, level, levelmax, 0, full, pow, 1); };

  _hp += bonus(_master->GrowHp * _growLevel);
  _atk += bonus(_master->GrowAttack * _growLevel);
  _atkSkill += bonus(_master->GrowAttackSkill * _growLevel);
  _recoveryHp += bonus(_master->GrowRecoveryHp * _growLevel);
}

void DataCharacterHero::UpdateLevel(int32_t level) {
  // Resets the base stats, so the abilities are worked out again next. Listeners are told last and
  // find the finished values.
  SetLevel(level, _growLevel);
  UpdateAbilitySkill();
  _subjectLevelUp.Send();
}

void DataCharacterHero::UpdateGrowLevel(int32_t growLevel) {
  // Stored first, because `UpdateLevel` passes `_growLevel` on to `SetLevel`.
  _growLevel = growLevel;
  UpdateLevel(_level);
}

void DataCharacterHero::SetRemainHpForNextStage(int64_t hp) {
  // Taken as given, without a comparison with `_hp`.
  _remainHp = hp;
  _flagRemainHp = true;
}

void DataCharacterHero::TryAddHeroSkill(const std::string& skillId) {
  if (skillId.empty()) return;
  // Ids without a row are dropped like empty ones, so a skill's place in the list needn't match
  // its column in the row.
  if (auto row = HeroSkillMaster::Get(skillId)) _heroSkills.Add(New<DataHeroSkill>(row, 1, 0));
}
