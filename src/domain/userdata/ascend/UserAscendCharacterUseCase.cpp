/*
 * Saves a hero's state at an ascension and rebuilds it later. `Add` turns the models into records,
 * makes room through `DropOldest` and stores the snapshot. The reading methods end in the static
 * `GetModel`, which returns null for a hero that can't be built. `GetModel(int32_t)` gathers the
 * bonuses from the account's other use cases at the time of the call, so one snapshot can give
 * different numbers later. No model is kept here: each call builds new ones.
 */
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterRepository.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/HeroMaster.h"

namespace {

// Generic, because it serves models of several types, each with its own kind of `Data()`.
constexpr auto DescriptorOf = [](const auto& model) { return model->Data(); };
constexpr auto TimeOfSnapshot = [](const Ref<UserAscendCharacterEntity>& snapshot) { return snapshot->TimeStamp; };

}  // namespace

UserAscendCharacterUseCase::UserAscendCharacterUseCase() : _repository(App::Repository()->AscendCharacter()) {}

List<Ref<UserAscendCharacterModel>> UserAscendCharacterUseCase::GetAll() const {
  List<Ref<UserAscendCharacterModel>> heroes;
  for (auto& snapshot : _repository->GetAll()) {
    // Each pass gathers the account's bonuses anew. A snapshot that gives no model is skipped, so
    // this list can be shorter than the store's.
    if (auto hero = GetModel(snapshot->Uid)) heroes.Add(hero);
  }
  return heroes;
}

Ref<UserAscendCharacterModel> UserAscendCharacterUseCase::GetLast() const {
  auto snapshots = _repository->GetAll();
  // `std::ranges::max` needs at least one element.
  if (snapshots.empty()) return nullptr;
  // The newest by time, not by `Uid`. If its hero has no row the result is null, even where an
  // older snapshot could be rebuilt.
  return GetModel(std::ranges::max(snapshots.Items(), {}, TimeOfSnapshot)->Uid);
}

Ref<UserAscendCharacterModel> UserAscendCharacterUseCase::GetModel(int32_t uid) const {
  auto snapshot = _repository->Get(uid);
  if (!snapshot) return nullptr;

  auto ascend = New<UserAscendUpgradeUseCase>();
  // The account record must be loaded by now, since it is read without a check.
  int32_t abilitySlot = App::Repository()->User()->Get()->CurrentAbSlot;
  return GetModel(snapshot, ascend->GetAll().Select(DescriptorOf), ascend->GetAllStatus().Select(DescriptorOf),
                  New<UserVarkelUpgradeUseCase>()->GetAll().Select(DescriptorOf),
                  New<UserVarkelAbilityUseCase>()->GetModel(abilitySlot)->Abilities(),
                  New<UserBuffAdsUseCase>()->GetAll().Select(DescriptorOf),
                  New<UserMainSkillUseCase>()->GetAll().Select(DescriptorOf));
}

Ref<UserAscendCharacterModel> UserAscendCharacterUseCase::GetModel(const Ref<UserAscendCharacterEntity>& entity,
                                                                   const List<Ref<DataAscendUpgrade>>& upgrades,
                                                                   const List<Ref<DataAscendStatus>>& ascendStatus,
                                                                   const List<Ref<DataVarkelUpgrade>>& varkelUpgrades,
                                                                   const List<Ref<UserEquipSkill>>& varkelAbilities,
                                                                   const List<Ref<DataBuffAds>>& buffs,
                                                                   const List<Ref<DataMainSkill>>& haveSkills) {
  // The model's constructor reads the hero without checks, so these tests must stay ahead of it.
  if (!entity || !entity->Character || !HeroMaster::Get(entity->Character->HeroId)) return nullptr;
  // A status that was never bought describes its first level, but gives nothing.
  auto bought = ascendStatus.Where([](auto& status) { return status && status->Level() > 0; });
  return New<UserAscendCharacterModel>(entity, upgrades, bought, varkelUpgrades, varkelAbilities, buffs, haveSkills);
}

void UserAscendCharacterUseCase::Add(const Ref<UserCharacterModel>& characterModel,
                                     const List<Ref<UserMainSkillModel>>& skills, const List<int32_t>& hasCharacters) {
  auto snapshot = New<UserAscendCharacterEntity>();
  // Chosen before `DropOldest` runs, while the old snapshots still hold their keys.
  snapshot->Uid = _repository->NextUid();
  snapshot->Character = characterModel->ToEntity();
  for (auto& equip : characterModel->Equips()) {
    if (equip) snapshot->Equips.Add(equip->ToEntity());
  }
  for (auto& skill : skills) {
    if (skill) snapshot->Skills.Add(skill->ToEntity());
  }
  snapshot->TimeStamp = App::Ntp()->UnixTimeMs();
  snapshot->HasCharacters = hasCharacters.Copy();

  // Runs before the new snapshot is stored, which therefore can't be dropped and isn't counted:
  // with a maximum of 3, four can be in the store afterwards.
  DropOldest();
  _repository->Set(snapshot);
}

void UserAscendCharacterUseCase::DropOldest() {
  auto snapshots = _repository->GetAll();
  snapshots.SortBy(TimeOfSnapshot);
  // A negative setting counts as 0. Otherwise the loop below would run past the end of the list:
  // with -1 and two snapshots it would reach index 2.
  int32_t kept = std::max(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendCharacterRepositoryMaxCount), 0);
  // With 5 snapshots and 3 to keep, indexes 0 and 1 go, which have the earliest times. With 2
  // snapshots the bound is -1 and nothing is removed.
  for (int32_t i = 0; i < snapshots.Count() - kept; ++i) _repository->Remove(snapshots[i]->Uid);
}
