#include "domain/userdata/pet/UserPetModel.h"

#include "base/App.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/pet/UserPetEntity.h"
#include "master/companion/PetMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_UnionTable.h"

UserPetModel::UserPetModel(const Ref<UserPetEntity>& entity)
    : _id(entity->PetId),
      _cardCount(entity->CardCount),
      _level(entity->Level),
      _data(New<DataCharacterPet>(PetMaster::Get(_id), _level)) {}

std::string UserPetModel::Name() const { return _data->Name(); }

bool UserPetModel::IsShow() const { return _cardCount > 0 || _data->Master()->IsShow == 1; }

int32_t UserPetModel::NeedCount() const { return App::LevelTable()->Get(E_UnionTable::PetLevel)->GetLevel(_level + 1); }

bool UserPetModel::IsMaxLevel() const { return _level >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxPetLevel); }

void UserPetModel::LevelUp() {
  if (!CanLevelUp()) return;
  TellMove("pet cards", -NeedCount());
  TellMove("pet levels", 1);
  _cardCount -= NeedCount();
  _data->UpdateLevel(++_level);
  _subjectLevelUp.Send();
}

void UserPetModel::Update(const Ref<UserPetModel>& other) {
  _cardCount = other->_cardCount;
  _level = other->_level;
  _data->UpdateLevel(_level);
}

Ref<UserPetEntity> UserPetModel::ToEntity() const {
  auto entity = New<UserPetEntity>();
  entity->PetId = _id;
  entity->Level = _level;
  entity->CardCount = _cardCount;
  return entity;
}
