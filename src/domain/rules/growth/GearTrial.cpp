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

/// What the hero has of that which such a piece is worn for. How each kind of weapon hits is left out: it shows nowhere
/// as a number, and suits one fight or another.
double Worth(const DataCharacterHero& hero, E_EquipType type) {
  using enum E_EquipType;
  if (type == Armor || type == Boots) return double(hero.Hp());
  const bool isStaff = hero.DataEquipWeapon()->AttackType() == E_HeroAttackType::Skill;
  if (type == Ring || (type == Weapon && !isStaff)) {
    return hero.AtkSpeed() * WithCriticals(hero.Atk() + PerMille(hero.AtkWeaponBonus(), hero.Atk()), hero.Critical(),
                                           E_GlobalConfig::LimitCritical, hero.CriticalDamage());
  }
  return (isStaff ? hero.AtkSpeed() : 1) * WithCriticals(hero.AtkSkill(), hero.CriticalSkill(),
                                                         E_GlobalConfig::LimitCriticalSkill,
                                                         hero.CriticalDamageSkill());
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
