/*
 * Makes working copies of pets from the stored records and writes them back. Cards are added
 * straight to the store while levels are bought on a copy, so `Update` has to bring the two
 * together before it saves.
 */
#include "domain/userdata/pet/UserPetUseCase.h"

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/hero/GrantedAbilities.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/companion/PetMaster.h"
#include "master/define/E_UnionTable.h"

UserPetUseCase::UserPetUseCase() : _repository(App::Repository()->Pet()) {}

Ref<UserPetModel> UserPetUseCase::GetModel(int32_t petId) const {
  auto entity = petId != 0 ? _repository->Get(petId) : nullptr;
  return entity && PetMaster::Get(petId) ? New<UserPetModel>(entity) : nullptr;
}

List<Ref<UserPetModel>> UserPetUseCase::GetAll() const {
  List<Ref<UserPetModel>> pets;
  for (auto& row : PetMaster::GetList()) {
    auto entity = _repository->Get(row->id);
    // The blank record goes to the model alone and not into the store, so listing the pets leaves
    // the save as it is.
    if (!entity) {
      entity = New<UserPetEntity>();
      entity->PetId = row->id;
    }
    pets.Add(New<UserPetModel>(entity));
  }
  pets.SortBy([](auto& pet) { return pet->Id(); });
  return pets;
}

List<Ref<DataCharacterAbility>> UserPetUseCase::GetAllCharacterAbilities() const {
  List<Ref<DataCharacterAbility>> abilities;
  for (auto& pet : _repository->GetAll()) {
    auto row = PetMaster::Get(pet->PetId);
    // A record can exist with cards only; at level 0 the pet gives nothing yet.
    if (row && pet->Level > 0) abilities.AddRange(GrantedAbilities::ForAllHeroes(row->HeroAbilityKey, pet->Level));
  }
  return abilities;
}

void UserPetUseCase::Set(const Ref<UserPetEntity>& entity) { _repository->Set(entity); }

void UserPetUseCase::Add(int32_t petId, int32_t count) { _repository->Add(petId, count); }

/// Cards come in through the store alone, and may have done so since this copy was made. It only knows what was spent.
void UserPetUseCase::Update(const Ref<UserPetModel>& model) {
  auto entity = model->ToEntity();
  if (auto stored = _repository->Get(model->Id())) {
    auto prices = App::LevelTable()->Get(E_UnionTable::PetLevel);
    // With 10 cards stored at level 2, a copy at level 3 and price sums of 5 and 9, 10 + 5 - 9 = 6
    // cards stay. The copy's own count is dropped, as it may lack cards that came in meanwhile.
    entity->CardCount = std::max(0, stored->CardCount + prices->Sum(stored->Level) - prices->Sum(entity->Level));
  }
  Set(entity);
}
