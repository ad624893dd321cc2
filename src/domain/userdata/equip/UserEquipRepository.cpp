#include "domain/userdata/equip/UserEquipRepository.h"

#include "master/item/EquipMaster.h"

int32_t UserEquipRepository::GetHighestLevel(const std::string& equipType) const {
  int32_t highest = 0;
  for (auto& entity : _entities) {
    if (entity->Level <= highest) continue;
    auto row = EquipMaster::Get(entity->EquipId);
    if (row && row->EquipType == equipType) highest = entity->Level;
  }
  return highest;
}

void UserEquipRepository::Set(Ref<UserEquipEntity> entity) {
  _entities.SetLast(std::move(entity));
  MarkChanged();
}

uint32_t UserEquipRepository::Add(Ref<UserEquipEntity> entity) {
  uint32_t uid = entity->Uid = _entities.FreeKey();
  _entities.Append(entity);
  _subjectAdd.Send(entity);
  MarkChanged();
  return uid;
}

void UserEquipRepository::Remove(uint32_t uid) {
  _entities.Remove(uid);
  MarkChanged();
}
