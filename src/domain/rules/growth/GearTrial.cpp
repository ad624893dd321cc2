#include "domain/rules/growth/GearTrial.h"

#include <algorithm>

#include "base/App.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "master/config/GlobalConfigMaster.h"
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

/// What the hero's weapon does in a second.
double Blows(const DataCharacterHero& hero) {
  const bool isStaff = hero.DataEquipWeapon()->AttackType() == E_HeroAttackType::Skill;
  const double blow = isStaff ? WithCriticals(hero.AtkSkill(), hero.CriticalSkill(), E_GlobalConfig::LimitCriticalSkill,
                                              hero.CriticalDamageSkill())
                              : WithCriticals(hero.Atk() + PerMille(hero.AtkWeaponBonus(), hero.Atk()), hero.Critical(),
                                              E_GlobalConfig::LimitCritical, hero.CriticalDamage());
  return blow * hero.AtkSpeed();
}

/// What the piece is worn for, as the hero has it.
double Worth(const Ref<DataCharacterHero>& hero, const Ref<DataEquip>& piece) {
  if (piece->EquipType() == E_EquipType::Weapon) return Blows(*hero);
  const auto stat = CharacterStatusEntityExtension::GetMainEntity(piece);
  return stat ? double(CharacterStatusEntityExtension::GetStatusEntity(hero, stat->Type())->ValueLong()) : 0;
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
  const auto tried = New<UserEquipModel>(record, addMaxLevel)->DataEquip();
  const auto isInSlot = [&](auto& each) { return each->EquipType() == tried->EquipType(); };
  _trying->ChangeEquip(tried, _trying->Equips().Find(isInSlot));

  const double before = Worth(_asIs, tried), after = Worth(_trying, tried);
  return before > 0 ? RoundEven(float(100 * (after / before - 1))) : 100;
}

bool GearTrial::FindsBetter(int32_t level) {
  std::map<std::pair<int32_t, int32_t>, Ref<UserEquipEntity>> best;
  for (auto& piece : App::Repository()->Equip()->GetAll()) {
    auto& first = best[{piece->EquipId, piece->OverGrade}];
    if (!first || piece->Level + piece->OverLevel > first->Level + first->OverLevel) first = piece;
  }
  const auto type = ConstExtension::ConvertEquipType(_slot);
  const auto pieces = New<UserEquipUseCase>();
  return std::ranges::any_of(best, [&](auto& kind) {
    const auto row = EquipMaster::Get(kind.first.first);
    if (!row || row->EquipType != ToText(type)) return false;
    const auto piece = pieces->GetModel(kind.second->Uid);
    return piece && Gain(*piece) > 0 && Gain(*piece, level) > 0;
  });
}
