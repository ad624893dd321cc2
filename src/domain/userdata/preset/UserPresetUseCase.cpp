/*
 * Saves a loadout by taking uids and ids from the hero and the account, and loads it by looking
 * these up again in the stores. A preset holds references only, so what it names may be gone by
 * the time it is loaded. `CheckValid` decides which losses forbid loading, and `Load` then changes
 * hero and account step by step, stores the hero and renews it in the battle.
 */
#include "domain/userdata/preset/UserPresetUseCase.h"

#include "base/App.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"

UserPresetUseCase::UserPresetUseCase() : _stores(App::Repository()) {}

Ref<UserPresetEntity> UserPresetUseCase::Get(int32_t index) const { return _stores->Preset()->Get(index); }

Ref<UserCharacterModel> UserPresetUseCase::GetCharacter(int32_t index) const {
  auto preset = Get(index);
  return preset ? New<UserCharacterUseCase>()->GetModel(preset->Character) : nullptr;
}

// Equipment, pets and runes come from the hero, but the ability slot and the main skills from the
// account, which is why both models are needed.
void UserPresetUseCase::Set(int32_t index, const Ref<UserCharacterModel>& hero, const Ref<UserDataModel>& user) {
  auto worn = hero->ToEntity();
  auto preset = New<UserPresetEntity>();
  preset->Index = index;
  preset->Character = hero->Uid();
  preset->AbilitySlot = user->CurrentAbilitySlot();
  preset->Equips = worn->Equips;
  preset->Pets = hero->PetIds();
  preset->Skills = user->EquipSkills();
  preset->Runes = worn->Runes;
  _stores->Preset()->Set(preset);
}

void UserPresetUseCase::Remove(int32_t index) { _stores->Preset()->Remove(index); }

bool UserPresetUseCase::CheckValid(int32_t index, bool showMessage) const {
  auto preset = Get(index);
  // An empty preset is refused without a dialog, even with `showMessage`.
  if (!preset) return false;

  auto refuse = [showMessage](E_Localize reason) {
    // The dialog isn't waited for; the answer goes back at once.
    if (showMessage) PopupExtension::ShowOk(App::Popup(), reason).Forget();
    return false;
  };
  // Equipment is looked at before the hero, so where both are missing the dialog names the
  // equipment. Lost runes don't count here; `HasLostRunes` reports them.
  for (uint32_t uid : preset->Equips) {
    if (uid != 0 && !_stores->Equip()->Get(uid)) return refuse(E_Localize::PresetLoadErrorByEquip);
  }
  auto hero = _stores->Character()->Get(preset->Character);
  if (!hero || !HeroMaster::Get(hero->HeroId)) return refuse(E_Localize::PresetLoadError);
  return true;
}

bool UserPresetUseCase::HasLostRunes(int32_t index) const {
  auto preset = Get(index);
  return preset &&
         std::ranges::any_of(preset->Runes, [&](uint32_t uid) { return uid != 0 && !_stores->Rune()->Get(uid); });
}

// The models come by value, so the coroutine keeps them alive while it waits for the battle.
Task<bool> UserPresetUseCase::Load(int32_t presetIndex, Ref<UserCharacterModel> hero, Ref<UserDataModel> user) {
  // This also guarantees that the preset and its hero's record exist, on which the lines below
  // rely without asking again.
  if (!CheckValid(presetIndex, false)) co_return false;
  auto preset = Get(presetIndex);
  auto heroes = New<UserCharacterUseCase>();

  hero->ResetForPreset(heroes->EquipsIn(preset->Equips),
                       heroes->PetsIn(preset->Pets.Select([](int32_t id) { return uint32_t(id); })),
                       heroes->RunesIn(preset->Runes));
  hero->ChangeHero(_stores->Character()->Get(preset->Character),
                   _stores->Character()->Get(user->AppearanceCharacterUid()));
  hero->UpdateAllCharacterAbility(heroes->GetAllCharacterAbilities());
  user->ChangeCharacter(preset->Character);

  EquipSkills(*preset, *user);
  // The account has to hold the preset's skills by now, since it is passed on here together with
  // the hero.
  New<UserMainSkillUseCase>()->ApplyTo(hero, user);

  user->SetAbilitySlot(preset->AbilitySlot);
  hero->UpdateVarkelAbility(New<UserVarkelAbilityUseCase>()->GetOpenAbilities(preset->AbilitySlot));
  // The hero is stored before the wait, so the store has the new loadout already while the battle
  // reloads.
  heroes->Update(hero);

  co_await IBattleProgress::Current().ReloadHeroAsync(hero, hero->Pets());
  co_return true;
}

// Sorts the preset's one list of skills into the three slots by each skill's own slot type, not by
// its place in the list. If 11 is an attack skill and 31 and 32 are active ones, {11, 0, 31, 32}
// gives {11} for attack, nothing for support and {31, 32} for active. Ids of 0 and skills without
// a model are dropped.
void UserPresetUseCase::EquipSkills(const UserPresetEntity& preset, UserDataModel& user) const {
  auto skills = New<UserMainSkillUseCase>();
  for (auto slot : {E_MainSkillSlot::Attack, E_MainSkillSlot::Support, E_MainSkillSlot::ActiveSkill}) {
    user.SetEquipMainSkills(slot, preset.Skills.Where([&](int32_t id) {
      auto skill = id > 0 ? skills->GetModel(id) : nullptr;
      return skill && skill->Data()->SlotType() == slot;
    }));
  }
}
