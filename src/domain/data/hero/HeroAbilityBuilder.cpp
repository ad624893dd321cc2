#include "domain/data/hero/HeroAbilityBuilder.h"

#include "domain/data/ability/DataHeroAbility.h"
#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/hero/AbilityStacking.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/rules/ability/StatusSkillManager.h"
#include "engine/core/Errors.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/E_StatusSkillType.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/hero/StatusSkillMaster.h"

namespace {
StatusBase WithBonuses(StatusBase base, const StatusTotals& bonuses) {
  base.Hp += bonuses.Hp;
  base.Atk += bonuses.AtkNormal;
  base.AtkSkill += bonuses.AtkSkill;
  base.AtkSpeed += bonuses.AtkSpeed;
  base.Critical += bonuses.CriticalNormal;
  base.CriticalDamage += bonuses.CriticalDamageNormal;
  base.RecoveryMana += bonuses.RecoveryMana;
  base.MoveSpeed += bonuses.MoveSpeed;
  base.RecoveryHp += bonuses.RecoveryHp;
  base.Mana += bonuses.Mana;
  base.DashSpeed += bonuses.DashSpeed;
  return base;
}
}  // namespace

void HeroAbilityBuilder::Build() {
  CollectEquipGroup();
  CollectOtherGroup();
  CollectAscendStatus();
  CollectRandomAbilities();
  ListAbilities();

  ResetSideEffects();
  SumEquipStatusUp();
  Guard([&] { ApplyHeroSkills(); });
  ApplyMainSkillLevels();
  Guard([&] {
    for (const auto& ability : _activeSkillGrants) AddActiveSkill(*ability);
  });

  _hero.UpdateEquipStatus();
  SumStatus();
}

void HeroAbilityBuilder::CollectEquipGroup() {
  for (const auto& piece : _hero._equips) _equipGroup.AddRange(piece->AbilitySkills());
  for (const auto& pet : _hero._pets) AddUnlocked(pet->CharacterLevelAbilities());
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSystem) == 1) {
    for (const auto& rune : _hero._runes) _equipGroup.AddRange(rune->AbilitySkills());
  }
  _hero._characterLevelAbilities = DataHeroAbility::CreateGroup(_hero._master->AbilityGroupId, _hero._growLevel);
  AddUnlocked(_hero._characterLevelAbilities);
  _equipGroup.AddRange(_hero._allCharacterLevelAbilities);
  _equipGroup.AddRange(_hero._mainSkillAttack);
  _equipGroup.AddRange(_hero._mainSkillActiveSkill);
}

void HeroAbilityBuilder::AddUnlocked(const List<Ref<DataHeroAbility>>& abilities) {
  for (const auto& ability : abilities) {
    if (ability->IsUnLock() && ability->ApplyType() == E_AbilityApplyType::Self) _equipGroup.Add(ability->Ability());
  }
}

void HeroAbilityBuilder::CollectOtherGroup() {
  for (const auto& upgrade : _hero._varkelUpgradeCaches) {
    if (upgrade->Level() >= 1 && upgrade->Ability()) _otherGroup.Add(upgrade->Ability());
  }
  for (const AbilityList* source : {&_hero._labAbilities, &_hero._accountAbilities, &_hero._mainSkillSupport,
                                    &_hero._varkelAbilities, &_hero._mainSkillHaveSkills, &_hero._buffAbilities}) {
    _otherGroup.AddRange(*source);
  }
}

void HeroAbilityBuilder::CollectAscendStatus() {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusSystem) != 1 ||
      GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusApplyUpgrade) != 0)
    return;
  bool compounds = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusEquipSkill) == 1;
  (compounds ? _equipGroup : _otherGroup).AddRange(_hero._ascendStatusAbilities);
}

void HeroAbilityBuilder::CollectRandomAbilities() {
  AbilityList granted;
  for (const auto& ability : _equipGroup) {
    if (ability->SkillType() != E_AbilitySkillType::StartRandomAbility) continue;
    auto id = ParseInt32(ability->SkillId());
    if (auto grant = id ? DataCharacterAbility::Create(*id) : nullptr) granted.Add(grant);
  }
  AbilityList picks = _hero._selectRandomAbilities.Copy();
  picks.AddRange(_hero._selectSpecialAbilities);
  picks.AddRange(granted);
  _hero._cacheStartRandomAbilities = granted;
  _hero._cacheSelectRandomAbilities = AbilityStacking::Stack(picks);
}

void HeroAbilityBuilder::ListAbilities() {
  _hero._abilities = _equipGroup.Copy();
  _hero._abilities.AddRange(_hero._cacheSelectRandomAbilities);
  _hero._abilities.AddRange(_otherGroup);
}

void HeroAbilityBuilder::ResetSideEffects() {
  _hero._counters = {};
  _hero._mainSkillLevelup = {};
  _hero._randomAbilityTypeSlotAdd = {};
  _hero._mainSkillProperties = {};
  _hero._mainSkillPropertyIds.clear();
  _hero._cacheActiveSkills = {};
  for (const auto& piece : _hero._equips) piece->ResetAddLevelForEquipSkill();
  for (const auto& rune : _hero._runes) rune->ResetAddLevelForEquipSkill();
  for (const auto& ability : _hero._abilities) ability->ResetLevelByHeroSkill();
}

void HeroAbilityBuilder::SumEquipStatusUp() {
  static const std::string kind = ToText(E_StatusSkillType::EquipStatusUp);
  for (const auto& ability : _hero._abilities) {
    if (ability->SkillType() != E_AbilitySkillType::Status) continue;
    DataStatusSkillGroup group(ability->SkillId());
    for (const auto& row : group.Skills()) {
      if (row->SkillType != kind) continue;
      DataStatusSkill skill(row, ability->Level(), ability->UserValue(), ability->AwakenLevel());
      _hero._counters.EquipStatusUp += skill.GetPureSkillValue();
    }
  }
}

void HeroAbilityBuilder::ApplyHeroSkills() {
  for (const auto& ability : _hero._abilities) {
    if (ability->SkillType() != E_AbilitySkillType::HeroSkill) continue;
    auto row = HeroSkillMaster::Get(ability->SkillId());
    if (!row) continue;
    DataHeroSkill skill(row, nullptr, ability->IsOverSkill(), ability->UserValue(), ability->SkillIndex());
    if (ability->IsMainSkill()) NoteMainSkillProperties(skill);
    ApplyHeroSkill(skill, ability);
  }
}

/// The kinds that change the hero itself. All others act in the battle.
void HeroAbilityBuilder::ApplyHeroSkill(const DataHeroSkill& skill, const Ref<DataCharacterAbility>& ability) {
  using enum E_HeroSkillType;
  using Piece = E_EquipType;
  using Slot = E_MainSkillSlot;
  int32_t value = skill.SkillValue();
  DataCharacterHero::Counters& counters = _hero._counters;
  switch (skill.SkillType()) {
    /// With `Param2` 1 it hits by the normal attack, not by the skill attack.
    case ActiveSkillAdd: _activeSkillGrants.Add(ability); break;
    /// The cards of a slot have so many levels more; all, where `SkillId` names none.
    case MainSkillLevelUp: RaiseMainSkills(skill.SkillId(), value); break;
    /// All pieces that are worn have so many levels more.
    case EquipLevelAll: RaiseEquipment({Piece::Armor, Piece::Boots, Piece::Helmet, Piece::Weapon}, value); break;
    /// The weapon has so many levels more.
    case EquipLevelWeapon: RaiseEquipment({Piece::Weapon}, value); break;
    /// The armour has so many levels more.
    case EquipLevelArmor: RaiseEquipment({Piece::Armor}, value); break;
    /// The helmet has so many levels more.
    case EquipLevelHelmet: RaiseEquipment({Piece::Helmet}, value); break;
    /// The boots have so many levels more.
    case EquipLevelBoots: RaiseEquipment({Piece::Boots}, value); break;
    /// All runes have so many levels more.
    case EquipLevelRunes:
      for (const auto& rune : _hero._runes) rune->AddLevelByEquipSkill(value);
      break;
    /// So many more cards of each sort can be equipped.
    case RandomAbilitySlotAdd: AddSlots({Slot::Attack, Slot::Support, Slot::ActiveSkill}, value); break;
    /// So many more attack cards can be equipped.
    case RandomAbilitySlotAttack: AddSlots({Slot::Attack}, value); break;
    /// So many more support cards can be equipped.
    case RandomAbilitySlotSupport: AddSlots({Slot::Support}, value); break;
    /// So many more cards with an active skill can be equipped.
    case RandomAbilitySlotActive: AddSlots({Slot::ActiveSkill}, value); break;
    /// So many more rerolls in a run.
    case RerollCountAdd: counters.Reroll += value; break;
    /// So many more rerolls of special abilities.
    case RerollCountSpecialAdd: counters.RerollSpecial += value; break;
    /// A run begins with so many abilities.
    case StartRandomSkillAdd: counters.StartRandomSkill += value; break;
    /// A run begins with so many attacking abilities.
    case StartAttackSkillAdd: counters.StartAttackSkill += value; break;
    /// A run begins with so many active skills.
    case StartActiveSkillAdd: counters.StartActiveSkill += value; break;
    /// A run begins with so many supporting abilities.
    case StartSupportSkillAdd: counters.StartSupportSkill += value; break;
    /// The first so many picks of a run are chosen from all abilities.
    case RandomAbilitySelectAll: counters.StartSelectAll += value; break;
    /// The chance of one more chest from the last boss.
    case BossEquipDrop: counters.BossEquipDrop += value; break;
    /// So many thousandths more of all that equipment gives.
    case EquipStatusUp: counters.EquipStatusUp += value; break;
    /// So many thousandths more of the hit points that equipment gives.
    case EquipStatusUpHp: counters.EquipStatusUpHp += value; break;
    default: break;
  }
}

void HeroAbilityBuilder::NoteMainSkillProperties(const DataHeroSkill& skill) {
  for (const auto& property : SkillPropertyMaster::By<&SkillPropertyMaster::GroupId>(skill.Master()->Property)) {
    _hero._mainSkillProperties.Add(property);
    _hero._mainSkillPropertyIds.emplace_back(property->SkillType);
  }
}

/// An empty slot means all.
void HeroAbilityBuilder::RaiseMainSkills(const std::string& slot, int32_t levels) {
  for (const auto& card : MainSkillMaster::By<&MainSkillMaster::Index>(0)) {
    if (slot.empty() || card->SkillSlot == slot) _hero.ApplyAddMainSkillLevel(card->Key, levels);
  }
}

void HeroAbilityBuilder::RaiseEquipment(std::initializer_list<E_EquipType> types, int32_t levels) {
  for (E_EquipType type : types) {
    auto piece = _hero._equips.Find([type](const Ref<DataEquip>& worn) { return worn->EquipType() == type; });
    if (piece) piece->AddLevelByEquipSkill(levels);
  }
}

void HeroAbilityBuilder::AddSlots(std::initializer_list<E_MainSkillSlot> slots, int32_t count) {
  for (E_MainSkillSlot slot : slots) _hero.ApplyMainSkillSlotCount(int32_t(slot), count);
}

void HeroAbilityBuilder::ApplyMainSkillLevels() {
  for (const AbilityList* abilities :
       {&_hero._mainSkillActiveSkill, &_hero._mainSkillAttack, &_hero._mainSkillSupport, &_hero._mainSkillHaveSkills}) {
    for (const auto& ability : *abilities) {
      if (int32_t* levels = _hero._mainSkillLevelup.Find(ability->IdForMainSKill())) {
        ability->SetAddLevelByHeroSkill(*levels);
      }
    }
  }
  _hero.ShowAddedMainSkillLevels();
}

void HeroAbilityBuilder::AddActiveSkill(const DataCharacterAbility& ability) {
  auto skill = DataHeroActiveSkill::CreateGrantedBy(*HeroSkillMaster::Get(ability.SkillId()), ability.Level());
  if (!skill) return;
  if (!ability.IsMainSkill()) {
    skill->SetCustonIcon(ability.Icon());
  } else if (auto cards = MainSkillMaster::By<&MainSkillMaster::Key>(ability.IdForMainSKill()); !cards.empty()) {
    skill->SetCustonIcon(cards.First()->Icon);
    skill->SetMainSkillId(ability.IdForMainSKill());
  }
  skill->SetRandomAbilityGroupId(ability.ConvertRandomAbilityIdGroup());
  skill->SetLinkHero(Ref(&_hero));
  _hero._cacheActiveSkills.Add(skill);
}

void HeroAbilityBuilder::SumStatus() {
  _hero._damageBonus.RemoveIf([](auto& bonus) { return bonus->Key().empty(); });  // the others are a battle's to remove
  _hero._damageReduceList.Clear();

  auto other = New<StatusSkillManager>(Ref(&_hero), _hero.BaseWithEquipment());
  for (const auto& ability : _hero._cacheSelectRandomAbilities) _hero.ApplyAbilitySkill(ability, other);
  for (const auto& ability : _otherGroup) _hero.ApplyAbilitySkill(ability, other);

  auto equip = New<StatusSkillManager>(Ref(&_hero), WithBonuses(_hero.BaseWithAscension(), other->Totals()));
  for (const auto& ability : _equipGroup) _hero.ApplyAbilitySkill(ability, equip);

  _hero._statusSkillForOther = other;
  _hero._statusSkillForEquip = equip;
}
