/*
 * Keeps what the hero carries: worn pieces, runes, pets and main skills. A change edits the lists
 * first, sums up the worn pieces where equipment or runes are concerned, and then rebuilds the
 * abilities through `UpdateAbilitySkill`; events about pieces and pets follow last, so that
 * listeners find finished stats. `InitializeEquips` and `UnEquip` stop after the sums and leave
 * the rebuild to their caller. `_weapon` is kept apart from the worn pieces, because a hero
 * without a weapon still fights with the base one.
 */
#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"

namespace {
constexpr int32_t BaseWeaponId = 1;

bool IsWeapon(const Ref<DataEquip>& equip) { return equip->EquipType() == E_EquipType::Weapon; }

/// The levels that the hero's abilities lend it stay behind.
void RemovePiece(const DataCharacterHero::EquipList& pieces, DataEquip& removed) {
  // The list is edited in place although the reference is const. Pieces match by `Uid`, so another
  // object for the same piece goes too.
  pieces.RemoveIf([uid = removed.Uid()](const Ref<DataEquip>& piece) { return piece->Uid() == uid; });
  removed.ResetAddLevelForEquipSkill();
}

AbilityList SlotAbilities(const DataCharacterHero::MainSkillList& skills, std::optional<E_MainSkillSlot> slot = {}) {
  AbilityList abilities;
  for (const auto& skill : skills) {
    // Without a `slot` the skills of all slots pass, for callers whose list holds one slot
    // already.
    if (skill->Ability() && (!slot || skill->SlotType() == slot)) abilities.Add(skill->Ability());
  }
  return abilities;
}

AbilityList OwnerAbilities(const DataCharacterHero::MainSkillList& skills) {
  AbilityList abilities;
  for (const auto& skill : skills) abilities.AddRange(skill->HaveSkills());
  return abilities;
}

struct SlotSettings {
  E_GlobalConfig Start, Most;
};

std::optional<SlotSettings> SettingsOf(E_MainSkillSlot slot) {
  using Key = E_GlobalConfig;
  switch (slot) {
    case E_MainSkillSlot::Attack: return {{Key::MainSkillSlotCountAttack, Key::MainSkillSlotMaxCountAttack}};
    case E_MainSkillSlot::Support: return {{Key::MainSkillSlotCountSupport, Key::MainSkillSlotMaxCountSupport}};
    case E_MainSkillSlot::ActiveSkill: return {{Key::MainSkillSlotCountActive, Key::MainSkillSlotMaxCountActive}};
    // Callers treat this differently: the slot count becomes 0, while the maximum falls back to
    // `MaxSkillSlot`.
    default: return std::nullopt;
  }
}
}  // namespace

Ref<DataEquipWeapon> DataCharacterHero::Weapon() const { return As<::DataEquipWeapon>(_equips.Find(IsWeapon)); }

List<Ref<DataMissileScript>> DataCharacterHero::WeaponBaseMissileScripts() const {
  return _weapon->MissileBaseScripts();
}

Ref<DataMissileScript> DataCharacterHero::WeaponDashMissileScript() const { return _weapon->MissileDashScript(); }

void DataCharacterHero::InitializeEquips(const EquipList& equips) {
  _equips = OwnCopy(equips);
  if (!equips) return;
  if (auto weapon = Weapon()) {
    SetWeapon(weapon);
  } else {
    SetBaseWeapon();
  }
  UpdateEquipStatus();
}

// The base weapon goes into `_weapon` but not into `_equips`, so it adds nothing to the worn sums
// and `Weapon()` does not return it.
void DataCharacterHero::SetBaseWeapon() { SetWeapon(As<::DataEquipWeapon>(DataEquip::Create(BaseWeaponId))); }

void DataCharacterHero::SetWeapon(const Ref<::DataEquipWeapon>& weapon) { _weapon = weapon; }

void DataCharacterHero::ChangeEquip(Ref<DataEquip> newEquip, Ref<DataEquip> removeEquip) {
  // Null is fine here, but `newEquip` must be set. Taking off a weapon brings in the base weapon,
  // which stays unless the new piece is a weapon as well.
  UnEquip(removeEquip);
  // Putting on a piece that is worn already would otherwise list it, and sum it, twice.
  RemovePiece(_equips, *newEquip);
  _equips.Add(newEquip);
  auto weapon = As<::DataEquipWeapon>(newEquip);
  if (weapon) SetWeapon(weapon);  // before the abilities, some of which ask for a kind of weapon
  UpdateEquipStatus();
  UpdateAbilitySkill();

  if (weapon) _subjectWeaponChange.Send(weapon);
  _subjectEquipChanged.Send(removeEquip, newEquip);
}

void DataCharacterHero::UnEquip(Ref<DataEquip> equip) {
  if (!equip) return;
  if (IsWeapon(equip)) SetBaseWeapon();
  RemovePiece(_equips, *equip);
  UpdateEquipStatus();
}

void DataCharacterHero::UpdateEquip() {
  UpdateEquipStatus();
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateEquipStatus() {
  // Starts from zero, so that repeated calls do not pile up.
  _worn = {};
  for (const auto& piece : _equips) {
    _worn.Hp += piece->Hp();
    _worn.Atk += piece->Atk();
    _worn.AtkSkill += piece->AtkSkill();
    _worn.AtkSpeed += piece->AtkSpeed();
    _worn.MoveSpeed += piece->MoveSpeed();
    _worn.RecoveryHp += piece->RecoveryHp();
    _worn.Mana += piece->Mana();
    _worn.ManaRecovery += piece->ManaSpeed();
    _worn.Critical += piece->Critical();
    _worn.CriticalSkill += piece->CriticalSkill();
    _worn.DamageReduce += piece->DamageReduce();
  }

  auto raise = [](int32_t thousandths, auto&... sums) {
    // Each sum grows by a share of itself; zero or negative shares change nothing.
    if (thousandths > 0) ((sums += PerMille(thousandths, sums)), ...);
  };
  raise(EquipStatusUp(), _worn.Atk, _worn.AtkSkill, _worn.Hp, _worn.RecoveryHp, _worn.Mana, _worn.ManaRecovery);
  // Works on health that the line above has raised already, so the two multiply: 1000 with 100
  // thousandths each becomes 1100, then 1210 and not 1200.
  raise(EquipStatusUpHp(), _worn.Hp);
  // Has to come after the raises, since ascension builds on the final sums.
  UpdateAscendUpgrades();
}

void DataCharacterHero::ChangeRune(Ref<DataEquip> newEquip, Ref<DataEquip> removeEquip) {
  if (removeEquip) RemovePiece(_runes, *removeEquip);
  RemovePiece(_runes, *newEquip);
  _runes.Add(newEquip);
  UpdateEquipStatus();
  UpdateAbilitySkill();  // once: stats without either rune would cut the health of who fights
  // A replacement sends two events: the old rune with null, then the old with the new. Listeners
  // hear of the old one twice.
  if (removeEquip) _subjectEquipChanged.Send(removeEquip, nullptr);
  _subjectEquipChanged.Send(removeEquip, newEquip);
}

void DataCharacterHero::UnEquipRune(Ref<DataEquip> equip) {
  if (!equip) return;
  RemovePiece(_runes, *equip);
  UpdateEquipStatus();
  UpdateAbilitySkill();
  _subjectEquipChanged.Send(equip, nullptr);
}

void DataCharacterHero::UpdateRune(Ref<DataEquip> equip) {
  UpdateAbilitySkill();
  // The same rune on both sides tells of a change in place; the list itself is untouched.
  _subjectEquipChanged.Send(equip, equip);
}

void DataCharacterHero::ChangePet(Ref<DataCharacterPet> remove, Ref<DataCharacterPet> add) {
  // Pets match by `Id`, not by object. The one added is not checked against those present.
  if (remove) _pets.RemoveIf([&](const Ref<DataCharacterPet>& pet) { return pet->Id() == remove->Id(); });
  if (add) _pets.Add(add);
  UpdateAbilitySkill();
  _subjectPetChanged.Send(remove, add);
}

AbilityList DataCharacterHero::MainSkills() const {
  // The copy matters: without it, `AddRange` would put the other slots' abilities into the attack
  // list itself.
  AbilityList abilities = _mainSkillAttack.Copy();
  abilities.AddRange(_mainSkillActiveSkill);
  abilities.AddRange(_mainSkillSupport);
  return abilities;
}

int32_t DataCharacterHero::CountMainSkillProperty(SkillPropertyId property) const {
  return int32_t(std::ranges::count(_mainSkillPropertyIds, property));
}

void DataCharacterHero::UpdateMainAbility(E_MainSkillSlot slot, const MainSkillList& skills,
                                          const MainSkillList& haveSkills) {
  // Needs skills of `slot` alone. They are not filtered, so a skill of another slot would lend its
  // ability to this one, and the next change of this slot would not remove it from
  // `_dataMainSkills`.
  MainSkillList inSlot = OwnCopy(skills);
  _dataMainSkills.RemoveIf([slot](const Ref<DataMainSkill>& skill) { return skill->SlotType() == slot; });
  _dataMainSkills.AddRange(inSlot);
  _dataHaveSkills = OwnCopy(haveSkills);

  if (slot == E_MainSkillSlot::Attack) _mainSkillAttack = SlotAbilities(inSlot);
  if (slot == E_MainSkillSlot::Support) _mainSkillSupport = SlotAbilities(inSlot);
  if (slot == E_MainSkillSlot::ActiveSkill) _mainSkillActiveSkill = SlotAbilities(inSlot);
  _mainSkillHaveSkills = OwnerAbilities(_dataHaveSkills);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateMainAbility(const MainSkillList& skills, const MainSkillList& haveSkills) {
  _dataMainSkills = OwnCopy(skills);
  _dataHaveSkills = OwnCopy(haveSkills);
  // The data lists are set before this call, because the rebuild runs inside it.
  UpdateMainAbility(SlotAbilities(_dataMainSkills, E_MainSkillSlot::Attack),
                    SlotAbilities(_dataMainSkills, E_MainSkillSlot::Support),
                    SlotAbilities(_dataMainSkills, E_MainSkillSlot::ActiveSkill), OwnerAbilities(_dataHaveSkills));
}

void DataCharacterHero::UpdateMainAbility(const AbilityList& attack, const AbilityList& support,
                                          const AbilityList& active, const AbilityList& haveSkills) {
  // Takes abilities alone: called directly, it leaves `DataMainSkills` as it was.
  _mainSkillAttack = OwnCopy(attack);
  _mainSkillSupport = OwnCopy(support);
  _mainSkillActiveSkill = OwnCopy(active);
  _mainSkillHaveSkills = OwnCopy(haveSkills);
  UpdateAbilitySkill();
}

void DataCharacterHero::ShowAddedMainSkillLevels() const {
  for (const MainSkillList* skills : {&_dataMainSkills, &_dataHaveSkills}) {
    for (const auto& skill : *skills) {
      int32_t levels = GetMainSkillLevelByHeroSkill(skill->Id());
      // Writes only where the number differs. The skill objects are shared with the player's
      // models, so the change shows there too.
      if (levels != skill->AddLevelByHeroSkill()) skill->SetAddLevelByHeroSkill(levels);
    }
  }
}

int32_t DataCharacterHero::GetMainSkillSlotCount(E_MainSkillSlot id) const {
  auto settings = SettingsOf(id);
  if (!settings) return 0;
  int32_t count = GlobalConfigMaster::GetInt(settings->Start) + GetMainSkillSlotAddCount(id);
  // Lost slots cannot push the count below 0, nor added ones above the maximum: a start of 3 with
  // -5 gives 0, and with +4 and a maximum of 5 gives 5.
  return std::min(std::max(count, 0), GetMainSkillSlotMaxCount(id));
}

int32_t DataCharacterHero::GetMainSkillSlotMaxCount(E_MainSkillSlot id) const {
  auto settings = SettingsOf(id);
  return GlobalConfigMaster::GetInt(settings ? settings->Most : E_GlobalConfig::MaxSkillSlot);
}

void DataCharacterHero::ApplyAddMainSkillLevel(int32_t id, int32_t level) {
  int32_t& added = _mainSkillLevelup.Ensure(id);
  // Limited at every step, so the order counts: from 0, +2 and then -5 ends at 0, but -5 and then
  // +2 ends at 2.
  added = std::max(added + level, 0);
}
