/*
 * Turns cards into levels on a private copy of a saved pet. The level is held both by that copy
 * and by the pet's data object, so whatever changes it has to tell both. Nothing here writes to
 * the store; a caller takes the result out with `ToEntity`.
 */
#include "domain/userdata/pet/UserPetModel.h"

#include "base/App.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/pet/UserPetEntity.h"
#include "domain/userdata/save/OwnCopy.h"
#include "master/companion/PetMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_UnionTable.h"

UserPetModel::UserPetModel(const Ref<UserPetEntity>& entity)
    : _saved(OwnCopy(entity)), _data(New<DataCharacterPet>(PetMaster::Get(Id()), Level())) {}

int32_t UserPetModel::Id() const { return _saved->PetId; }

int32_t UserPetModel::CardCount() const { return _saved->CardCount; }

int32_t UserPetModel::Level() const { return _saved->Level; }

void UserPetModel::Add(int32_t count) { _saved->CardCount += count; }

std::string UserPetModel::Name() const { return _data->Name(); }

bool UserPetModel::IsShow() const { return CardCount() > 0 || _data->Master()->IsShow == 1; }

// At level 3 this reads the table's entry for level 4. `CanLevelUp` asks about the cap first, so
// at the highest level the table isn't read.
int32_t UserPetModel::NeedCount() const {
  return App::LevelTable()->Get(E_UnionTable::PetLevel)->GetLevel(Level() + 1);
}

bool UserPetModel::IsMaxLevel() const { return Level() >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxPetLevel); }

void UserPetModel::LevelUp() {
  if (!CanLevelUp()) return;
  TellMove("pet cards", -NeedCount());
  TellMove("pet levels", 1);
  // The price depends on the level, so the cards must go before the level rises; afterwards
  // `NeedCount` would give the price of the level after that.
  Remove(NeedCount());
  _data->UpdateLevel(++_saved->Level);
  _subjectLevelUp.Send();
}

void UserPetModel::Update(const Ref<UserPetModel>& other) {
  _saved = other->ToEntity();
  _data->UpdateLevel(Level());
}

Ref<UserPetEntity> UserPetModel::ToEntity() const { return OwnCopy(_saved); }
