/*
 * Keeps the owned pieces by uid and marks the store as changed whenever one is added, replaced or
 * removed. Adding and removing also tell the goods that come and go with a piece; replacing tells
 * none.
 */
#include "domain/userdata/equip/UserEquipRepository.h"

#include "domain/userdata/log/GoodsMoves.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "master/item/EquipMaster.h"

namespace {
// A count of -1 turns the amounts round: removing a piece of level 30 and over level 2 tells -1,
// -30 and -2.
void TellPieces(const UserEquipEntity& piece, int64_t count) {
  TellMove("gear", count);
  TellMove("gear levels", count * piece.Level);
  TellMove("gear over levels", count * piece.OverLevel);
  TellMove("gear grades", count * piece.OverGrade);
}
}  // namespace

int32_t UserEquipRepository::GetHighestLevel(const std::string& equipType) const {
  int32_t highest = 0;
  for (auto& entity : _entities) {
    // Checked before the table lookup, which is then needed only for pieces that could raise the
    // result.
    if (entity->Level <= highest) continue;
    auto row = EquipMaster::Get(entity->EquipId);
    if (row && row->EquipType == equipType) highest = entity->Level;
  }
  return highest;
}

/// A piece that has gone meanwhile doesn't come back.
void UserEquipRepository::Set(Ref<UserEquipEntity> entity) {
  if (!_entities.Get(entity->Uid)) return LogError(Format("{0} {1} is no longer the player's", KeyDB(), entity->Uid));
  _entities.SetLast(std::move(entity));
  MarkChanged();
}

uint32_t UserEquipRepository::Add(Ref<UserEquipEntity> entity) {
  // Overwrites whatever uid the record came with.
  uint32_t uid = entity->Uid = _entities.FreeKey();
  _entities.Append(entity);
  TellPieces(*entity, 1);
  _subjectAdd.Send(entity);
  MarkChanged();
  return uid;
}

void UserEquipRepository::Remove(uint32_t uid) {
  // The amounts are read from the record, so this must come before it is removed. An unknown uid
  // tells nothing.
  if (const auto piece = _entities.Get(uid)) TellPieces(*piece, -1);
  _entities.Remove(uid);
  MarkChanged();
}
