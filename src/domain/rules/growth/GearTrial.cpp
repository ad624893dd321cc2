#include "domain/rules/growth/GearTrial.h"

#include <algorithm>
#include <set>

#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"

namespace {
Ref<DataCharacterHero> CopyOfHero() {
  return New<UserCharacterUseCase>()->GetCopy(PlaySession::CurrentHero()->Uid())->DataCharacter();
}

double WithCriticals(int64_t attack, int32_t chance, E_GlobalConfig limit, int32_t damage) {
  const int32_t thousandths = std::min(chance, GlobalConfigMaster::GetInt(limit));
  return double(attack) * (1 + double(thousandths) * damage / 1'000'000);
}

/// What the piece is worn for, as the hero has it: damage in a second, or a plain stat. How each kind of weapon hits is
/// left out: it shows nowhere as a number, and suits one fight or another.
double Worth(const Ref<DataCharacterHero>& hero, const Ref<DataEquip>& piece) {
  using enum E_CharacterStatus;
  const bool isStaff = hero->DataEquipWeapon()->AttackType() == E_HeroAttackType::Skill;
  const auto main = CharacterStatusEntityExtension::GetMainEntity(piece);
  if (!main) return 1;
  const E_CharacterStatus ofWeapon = isStaff ? SkillDamage : Attack;
  const E_CharacterStatus stat = piece->EquipType() == E_EquipType::Weapon ? ofWeapon : main->Type();
  switch (stat) {
    case Attack:
      return hero->AtkSpeed() * WithCriticals(hero->Atk() + PerMille(hero->AtkWeaponBonus(), hero->Atk()),
                                              hero->Critical(), E_GlobalConfig::LimitCritical, hero->CriticalDamage());
    case SkillDamage:
      return (isStaff ? hero->AtkSpeed() : 1) * WithCriticals(hero->AtkSkill(), hero->CriticalSkill(),
                                                              E_GlobalConfig::LimitCriticalSkill,
                                                              hero->CriticalDamageSkill());
    default: return double(CharacterStatusEntityExtension::GetStatusEntity(hero, stat)->ValueLong());
  }
}
}  // namespace

GearTrial::GearTrial(E_EquipSlot slot) : _slot(slot), _asIs(CopyOfHero()), _trying(CopyOfHero()) {}

int32_t GearTrial::Gain(UserEquipModel& piece) {
  const auto [known, isNew] = _gains.try_emplace(piece.Uid());
  if (isNew) known->second = Gain(piece, piece.Level());
  return known->second;
}

int32_t GearTrial::Gain(UserEquipModel& piece, int32_t level) {
  const auto record = piece.ToEntity();
  record->Level = std::min(level, piece.MaxLevel());
  const int32_t addMaxLevel = piece.MaxLevel() - piece.DataEquip()->Master()->MaxLevel;
  // A copy, as the hero lends levels to what it wears.
  const auto tried = New<UserEquipModel>(record, addMaxLevel)->DataEquip();
  const auto isInSlot = [&](auto& each) { return each->EquipType() == tried->EquipType(); };
  _trying->ChangeEquip(tried, _trying->Equips().Find(isInSlot));

  const double before = Worth(_asIs, tried), after = Worth(_trying, tried);
  return before > 0 ? RoundEven(float(100 * (after / before - 1))) : 100;
}

bool GearTrial::FindsBetter(int32_t level) {
  // By their own effects alone, one piece of a kind can be some three times as good as another. Where one is weaker by
  // more than that, those of lower levels needn't be tried.
  constexpr int32_t mostByEffects = 70;
  std::set<std::pair<int32_t, int32_t>> weakKinds;
  const auto pieces = New<UserEquipUseCase>()->GetAll(ConstExtension::ConvertEquipType(_slot));
  pieces.SortBy([](auto& piece) { return -piece->TotalLevel(); });
  return bool(pieces.Find([&](auto& piece) {
    const std::pair kind(piece->EquipId(), piece->OverGrade());
    if (weakKinds.contains(kind)) return false;
    const int32_t gain = Gain(*piece);
    if (gain < -mostByEffects) weakKinds.insert(kind);
    return gain > 0 && Gain(*piece, level) > 0;
  }));
}
