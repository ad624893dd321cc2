/*
 * Keeps a hero's merged skill list in step with the handlers that are running. Adding a skill
 * merges it into `_skills` and then applies it; a handler that loses to one at least as strong
 * leaves its skill waiting in `_outdone`, and a removal gives those another try. Gear, pets and
 * random abilities all end in the same few steps of adding and of removing by key, after which the
 * missile list is rebuilt. `Initialize` comes first, because `FollowPicks` compares the hero's
 * data with the picks noted there.
 */
#include "battle/skill/HeroSkillManager.h"

#include <algorithm>
#include <set>

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/HeroSkillKinds.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataHeroAbility.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/define/SkillEnums.h"
#include "master/item/EquipMaster.h"

namespace {

Ref<DataHeroSkill> EntryLike(const HeroSkillManager::SkillList& list, const DataHeroSkill& skill) {
  return list.Find([key = skill.GetKey()](auto& entry) { return entry->IsSameKey(key); });
}

}  // namespace

// Everything is merged before anything is applied, so skills of equal key start as one handler of
// the merged entry rather than as rivals of each other.
void HeroSkillManager::Initialize(const SkillList& selectInstantSkills) {
  auto dataHero = _targetHero->DataHero();
  _skills.Clear();
  for (auto& skill : dataHero->HeroSkills()) _skills.Add(LinkedCopy(skill));
  for (auto& ability : dataHero->Abilities()) {
    if (auto skill = DataHeroSkill::Of(ability, ability->DataEquip())) TryAddList(_skills, skill);
  }
  for (auto& skill : selectInstantSkills) TryAddList(_skills, skill);
  for (auto& skill : _skills) ApplySkill(skill, false);
  UpdateMissileSkills();
  // The starting point for `FollowPicks`, which acts only on differences from it.
  _picks = dataHero->CurrentRandomAbilities();
}

// Later merges change the copy, so the skill that was handed in keeps its own level.
Ref<DataHeroSkill> HeroSkillManager::LinkedCopy(const Ref<DataHeroSkill>& skill) const {
  auto copy = skill->Copy();
  copy->SetLink(Handle<ISkillOwner>(_targetHero));
  return copy;
}

void HeroSkillManager::TryAddList(const SkillList& list, const Ref<DataHeroSkill>& target) {
  if (auto entry = EntryLike(list, *target)) {
    entry->Merge(target);
  } else {
    list.Add(LinkedCopy(target));
  }
}

bool HeroSkillManager::IsPassApplyHandler(const Ref<DataHeroSkill>& data) {
  return !AllHeroSkillKinds().Has(data->SkillType());
}

// A newcomer meets at most two rivals: the first running handler of the same `SelfKey`, then the
// first of the same type, both only among those with an equal `IsOverSkill`. A rival that allows
// overlap is left alone. The handler is made before it is known whether it may act, since its
// `CompareValue` is needed for the contest.
void HeroSkillManager::ApplySkill(const Ref<DataHeroSkill>& data, bool isFirstApply) {
  if (IsPassApplyHandler(data)) return;
  auto handler = HeroSkillApplyHandler::Generate(_targetHero, data, nullptr);

  auto firstWithSame = [&](auto property) {
    return _applyHandlerList.Find([&](auto& applied) {
      const DataHeroSkill& other = *applied->Data();
      return (other.*property)() == (*data.*property)() && other.IsOverSkill() == data->IsOverSkill();
    });
  };
  auto sameId = firstWithSame(&DataHeroSkill::SelfKey);
  if (sameId && !sameId->IsOverlapSameId() && !Displaces(*handler, sameId)) return _outdone.Add(data);
  auto sameType = firstWithSame(&DataHeroSkill::SkillType);
  if (sameType && !sameType->IsOverlapSameType() && !Displaces(*handler, sameType)) return _outdone.Add(data);

  handler->Apply(_targetHero, isFirstApply);
  _applyHandlerList.Add(handler);
}

// A tie goes to the one already running: against a rival of 30, a newcomer of 30 waits, while one
// of 40 ends the rival and sends that to wait. The rival is taken by value, because its data is
// still needed after it has left the list.
bool HeroSkillManager::Displaces(const HeroSkillApplyHandler& newcomer, Ref<HeroSkillApplyHandler> rival) {
  if (rival->CompareValue() >= newcomer.CompareValue()) return false;
  Drop(rival);
  _outdone.Add(rival->Data());
  return true;
}

void HeroSkillManager::Drop(Ref<HeroSkillApplyHandler> handler) {
  handler->Release();
  _applyHandlerList.Remove(handler);
}

// The list starts out null, so asking before the first update is allowed.
const List<Ref<DataMissileSkill>>& HeroSkillManager::GetMissileSkills() {
  if (!_cachedMissileSkill) UpdateMissileSkills();
  return _cachedMissileSkill;
}

// Fills a new list and swaps it in at the end. Must follow each change to `_skills`, or missiles
// go on with the old skills.
void HeroSkillManager::UpdateMissileSkills() {
  List<Ref<DataMissileSkill>> missileSkills;
  for (auto& skill : _skills) {
    if (!skill->ChangesMissiles()) continue;
    const int32_t group = skill->ConvertRandomAbilityIdGroup();
    missileSkills.AddRange(DataMissileSkillGroup(skill->SkillId(), skill->Level(), skill->UserValue(), group).Skills());
  }
  _cachedMissileSkill = missileSkills;
}

void HeroSkillManager::RemoveSkill(Ref<DataHeroSkill> data) {
  auto entry = EntryLike(_skills, *data);
  if (!entry) return;
  // Without merges the entry stands for a single skill and goes whole; otherwise only this skill's
  // part is taken out of it.
  if (entry->MergeCount() < 1) {
    _skills.Remove(entry);
  } else {
    entry->DeMerge(data);
  }
  UpdateMissileSkills();
}

void HeroSkillManager::AddSkillByEquip(const Ref<DataHeroSkill>& data) {
  auto entry = EntryLike(_skills, *data);
  // Checked before merging: an entry already at its highest level takes nothing more, and no
  // further handler starts.
  if (entry && entry->IsMaxLevel()) return;
  TryAddList(_skills, data);
  UpdateMissileSkills();
  ApplySkill(data, true);
}

// The skill must leave the list, the running handlers and the waiting ones before the rest are
// tried again; if it still waited, it would come straight back.
void HeroSkillManager::RemoveSkillByEquip(Ref<DataHeroSkill> data) {
  RemoveSkill(data);
  auto key = data->GetKey();
  for (auto& handler : _applyHandlerList.Where([&](auto& applied) { return applied->Data()->IsSameKey(key); })) {
    Drop(handler);
  }
  _outdone.RemoveIf([&](auto& skill) { return skill->IsSameKey(key); });
  // Emptied before the loop, because `ApplySkill` puts those that lose again back into `_outdone`.
  for (auto& skill : std::exchange(_outdone, {})) ApplySkill(skill, true);
}

// Walks the matches and not `_skills` itself, which shrinks as entries are removed.
template <class Condition>
void HeroSkillManager::RemoveAll(Condition condition) {
  for (auto& skill : _skills.Where(condition)) RemoveSkillByEquip(skill);
}

void HeroSkillManager::AddSkillByEquip(const Ref<DataEquip>& equip) {
  if (!equip) return;
  for (auto& ability : equip->AbilitySkills()) {
    auto row = DataHeroSkill::RowOf(ability);
    if (!row) continue;
    AddSkillByEquip(New<DataHeroSkill>(row, ability->DataEquip(), ability->IsOverSkill(), ability->UserValue(),
                                       ability->SkillIndex()));
  }
}

void HeroSkillManager::RemoveSkillByEquip(const Ref<DataEquip>& equip) {
  if (!equip) return;
  RemoveAll([&](auto& skill) {
    auto linked = skill->LinkedEquip();
    // Compares master ids, so any piece of the same master row matches, not just this object.
    return linked && linked->Master()->id == equip->Master()->id;
  });
}

void HeroSkillManager::AddSkillByPet(const Ref<DataCharacterPet>& pet) {
  if (!pet) return;
  for (auto& ability : pet->CharacterLevelAbilities()) {
    // Abilities that are still locked give nothing.
    if (!ability->IsUnLock()) continue;
    if (auto row = DataHeroSkill::RowOf(ability->Ability())) AddSkillByEquip(New<DataHeroSkill>(row, pet));
  }
}

void HeroSkillManager::RemoveSkillByPet(const Ref<DataCharacterPet>& pet) {
  if (!pet) return;
  RemoveAll([&](auto& skill) { return skill->LinkedPet() && skill->LinkedPet()->Id() == pet->Id(); });
}

// Unlike gear, a random ability is added without asking whether its entry is at the highest level.
void HeroSkillManager::AddSkillByRandomAbility(const Ref<DataCharacterAbility>& ability) {
  auto skill = DataHeroSkill::Of(ability, nullptr);
  if (!skill) return;
  TryAddList(_skills, skill);
  ApplySkill(skill, true);
  UpdateMissileSkills();
}

// Goes by group, so one ability of a family takes the skills of the whole family with it.
void HeroSkillManager::RemoveSkillByRandomAbility(const Ref<DataCharacterAbility>& ability) {
  if (!DataHeroSkill::RowOf(ability)) return;
  RemoveAll(
      [&](auto& skill) { return skill->ConvertRandomAbilityIdGroup() == ability->ConvertRandomAbilityIdGroup(); });
}

/// A family whole, since removing takes all of it.
void HeroSkillManager::FollowPicks() {
  // Takes the new picks and keeps the old ones for comparison, so a second call without a change
  // in between does nothing.
  auto before = std::exchange(_picks, _targetHero->DataHero()->CurrentRandomAbilities());
  std::set<int32_t> families;
  for (auto* picks : {&before, &_picks}) {
    // Families from both sides, so that one that is wholly gone is noticed as well as one that is
    // new.
    for (auto& pick : *picks) families.insert(pick->ConvertRandomAbilityIdGroup());
  }
  for (int32_t family : families) {
    auto isOfFamily = [family](auto& pick) { return pick->ConvertRandomAbilityIdGroup() == family; };
    auto old = before.Where(isOfFamily), now = _picks.Where(isOfFamily);
    // Compares the ids in order. If a family had skill 11 and now has 12, it is removed and 12 is
    // added; if it has 11 both times, its handlers run on undisturbed.
    if (std::ranges::equal(old.Items(), now.Items(), {}, &DataCharacterAbility::EquipSkillId,
                           &DataCharacterAbility::EquipSkillId))
      continue;
    // One old pick is enough to remove them all.
    if (!old.empty()) RemoveSkillByRandomAbility(old.First());
    for (auto& pick : now) AddSkillByRandomAbility(pick);
  }
}

void HeroSkillManager::AddSkillsOfGrowth() {
  auto& hero = *_targetHero->DataHero();
  auto abilities = hero.MainSkills();
  for (auto& own : hero.CharacterLevelAbilities()) {
    // Only unlocked abilities that apply to the hero itself count here.
    if (own->IsUnLock() && own->ApplyType() == E_AbilityApplyType::Self) abilities.Add(own->Ability());
  }
  for (auto& ability : abilities) {
    auto skill = DataHeroSkill::Of(ability, nullptr);
    // A skill whose key is already listed is left out, so calling this repeatedly doesn't stack
    // levels.
    if (skill && !EntryLike(_skills, *skill)) AddSkillByRandomAbility(ability);
  }
}

void HeroSkillManager::ReleaseSkill() {
  // Each release is guarded on its own, so one that throws doesn't keep the others from ending.
  for (auto& handler : _applyHandlerList) Guard([&] { handler->Release(); });
  _applyHandlerList.Clear();
  _outdone.Clear();
}

// Leaves `_picks` as they are; `Initialize` replaces them.
void HeroSkillManager::Reset() {
  for (auto& handler : _applyHandlerList) handler->Release();
  _applyHandlerList.Clear();
  _outdone.Clear();
  _skills.Clear();
  if (_cachedMissileSkill) _cachedMissileSkill.Clear();
}
