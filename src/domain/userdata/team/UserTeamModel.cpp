/*
 * Replaces both heroes of a team together, and reduces the pair to uids for the store. Either hero
 * may be null, so each is checked before its uid is read.
 */
#include "domain/userdata/team/UserTeamModel.h"

#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/team/UserTeamEntity.h"

void UserTeamModel::Update(Ref<UserCharacterModel> main, Ref<UserCharacterModel> sub) {
  _main = std::move(main);
  _sub = std::move(sub);
}

Ref<UserTeamEntity> UserTeamModel::ToEntity() const {
  auto entity = New<UserTeamEntity>();
  entity->Index = _index;
  entity->Main = _main ? _main->Uid() : 0;
  entity->Sub = _sub ? _sub->Uid() : 0;
  return entity;
}
