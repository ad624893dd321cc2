#include "domain/rules/growth/GearTrial.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
Ref<DataCharacterHero> CopyOfHero() {
  return New<UserCharacterUseCase>()->GetCopy(PlaySession::CurrentHero()->Uid())->DataCharacter();
}

double WithCriticals(int64_t attack, int32_t chance, E_GlobalConfig limit, int32_t damage) {
  const int32_t thousandths = std::min(chance, GlobalConfigMaster::GetInt(limit));
  return double(attack) * (1 + double(thousandths) * damage / 1'000'000);
}

/// What a lone boss takes in the time of a sword's three blows. A kind of weapon that strikes faster or more often
/// strikes less hard, so of its own speed nothing counts. A staff strikes weakly, but makes skills stronger as well.
double Damage(const DataCharacterHero& hero) {
  constexpr double ofBlows = 4.5, ofSkills = 7;  // as the test of this file measures them
  const DataEquipWeapon& weapon = *hero.DataEquipWeapon();
  const double attack = WithCriticals(hero.Atk() + PerMille(hero.AtkWeaponBonus(), hero.Atk()), hero.Critical(),
                                      E_GlobalConfig::LimitCritical, hero.CriticalDamage());
  const double skill = WithCriticals(hero.AtkSkill(), hero.CriticalSkill(), E_GlobalConfig::LimitCriticalSkill,
                                     hero.CriticalDamageSkill());
  const bool isStaff = weapon.AttackType() == E_HeroAttackType::Skill;
  return (hero.AtkSpeed() - weapon.AtkSpeed()) * 0.01 * ofBlows * (isStaff ? 0.44 * skill : attack) + ofSkills * skill;
}

/// How much the hero withstands.
double Health(const DataCharacterHero& hero) {
  const float reduction = std::min(DataCharacterExtension::ConvertIntToRate(hero.DamageReduce()),
                                   GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDamageReduce));
  return double(hero.Hp()) / (1 - reduction);
}

/// What the hero deals until it falls: any piece may have effects on both.
double Strength(const DataCharacterHero& hero) { return Damage(hero) * Health(hero); }
}  // namespace

GearTrial::GearTrial() : _asIs(CopyOfHero()), _trying(CopyOfHero()) {}

int32_t GearTrial::Gain(const Ref<DataEquip>& piece, std::optional<int32_t> level) const {
  const E_EquipType type = piece->EquipType();
  const int32_t ownLevel = piece->EquipLevel();
  piece->UpdateLevel(level.value_or(ownLevel), piece->OverLevel());
  const auto worn = _asIs->Equips();
  worn.RemoveIf([&](auto& each) { return each->EquipType() == type; });
  worn.Add(piece);
  _trying->InitializeEquips(worn);
  _trying->UpdateAbilitySkill();
  piece->ResetAddLevelForEquipSkill();  // the hero lends levels to what it wears
  piece->UpdateLevel(ownLevel, piece->OverLevel());
  return RoundEven(float(100 * (Strength(*_trying) / Strength(*_asIs) - 1)));
}
