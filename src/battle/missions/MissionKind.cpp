/*
 * Supplies the counting steps and shortcuts that the mission handlers share. Each step ends in the
 * model's Set; Count, Reach and RaiseTo then also write to the repository, while CountHeld leaves
 * that to the next save. The shortcuts look up the running battle at each call, so they need one
 * to exist.
 */
#include "battle/missions/MissionKind.h"

#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionModel.h"

bool MissionKind::IsReady() const { return !_needs || PlaySession::IsUnlock(*_needs); }

BattleManager& MissionKind::Fight() { return *BattleManager::Instance(); }
const Ref<DataWorld>& MissionKind::SceneWorld() { return Fight().SceneParam()->DataWorld; }
UserDataModel& MissionKind::User() { return *Fight().SceneParam()->UserModel; }
UserCharacterModel& MissionKind::Hero() { return *Fight().SceneParam()->CharacterModel; }

const DataMission& MissionKind::Data() const { return *Model()->Data(); }
int32_t MissionKind::Current() const { return Model()->Current(); }
int32_t MissionKind::Target() const { return Data().TargetValue(); }
int32_t MissionKind::Param() const { return Data().Param(); }

void MissionKind::SumUp(Observable<int32_t>& amounts) {
  On(amounts, [this](int32_t amount) { Count(amount); });
}

void MissionKind::Count(int64_t amount) const {
  CountHeld(amount);
  UpdateRepository();
}

void MissionKind::Reach(int32_t value) const {
  Model()->Set(value);
  UpdateRepository();
}

void MissionKind::RaiseTo(int32_t value) const {
  // An equal value is set and written again; only a lower one is dropped.
  if (value >= Current()) Reach(value);
}

void MissionKind::CountHeld(int64_t amount) const {
  // Added in 64 bits and capped: 2147483000 plus 1000 gives 2147483647 instead of overflowing.
  Model()->Set(int32_t(std::min<int64_t>(Current() + amount, INT32_MAX)));
}
