#include "domain/rules/growth/GearTrial.h"

#include <algorithm>

#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "master/attack/MissileScriptMaster.h"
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

/// What a lone boss takes in the time of three blows. A kind of weapon may hit more often or harder in them than its
/// attack tells, and a staff makes skills stronger as well.
double Damage(const DataCharacterHero& hero) {
  const DataEquipWeapon& weapon = *hero.DataEquipWeapon();
  double blows = 0;
  for (auto& blow : weapon.MissileBaseScripts()) {
    for (auto& shots : blow->Scripts()) {
      const MissileScriptMaster& pattern = *shots->ScriptMaster;
      blows += shots->DataMissile->SkillRate() * float(pattern.ShotCount * pattern.MissilePerShot);
    }
  }
  const double attack = WithCriticals(hero.Atk() + PerMille(hero.AtkWeaponBonus(), hero.Atk()), hero.Critical(),
                                      E_GlobalConfig::LimitCritical, hero.CriticalDamage());
  const double skill = WithCriticals(hero.AtkSkill(), hero.CriticalSkill(), E_GlobalConfig::LimitCriticalSkill,
                                     hero.CriticalDamageSkill());
  constexpr double ofSkills = 7;  // what they deal meanwhile in a fight, as the test of this file measures
  const bool isStaff = weapon.AttackType() == E_HeroAttackType::Skill;
  return hero.AtkSpeed() * 0.01 * blows * (isStaff ? skill : attack) + ofSkills * skill;
}

/// What the hero has of that which such a piece is worn for.
double Worth(const DataCharacterHero& hero, E_EquipType type) {
  return type == E_EquipType::Armor || type == E_EquipType::Boots ? double(hero.Hp()) : Damage(hero);
}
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
  return RoundEven(float(100 * (Worth(*_trying, type) / Worth(*_asIs, type) - 1)));
}

bool GearTrial::IsGain(const Ref<DataEquip>& piece, std::optional<int32_t> level) const {
  const auto weapon = As<DataEquipWeapon>(piece);
  const bool isOfAnotherKind = weapon && weapon->WeaponType() != _asIs->DataEquipWeapon()->WeaponType();
  return Gain(piece, level) >= (isOfAnotherKind ? 5 : 1);
}
