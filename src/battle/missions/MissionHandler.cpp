/*
 * Finds the handler for a mission and ties it to the mission's model. Get asks four factories in
 * turn and takes the first answer that isn't null. Initialize must come before Start, since Watch
 * and IsActive read the model.
 */
#include "battle/missions/MissionHandler.h"

#include "battle/missions/MissionKind.h"
#include "domain/data/mission/DataMission.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "master/define/E_Mission.h"

Ref<MissionHandler> MissionHandler::Get(const Ref<UserMissionModel>& mission) {
  if (!mission->Data()) return nullptr;
  const E_Mission kind = mission->Data()->Mission();
  auto handler = MakeFightMissionHandler(kind);
  if (!handler) handler = MakeModeMissionHandler(kind, mission->Data()->Param());
  if (!handler) handler = MakeGrowthMissionHandler(kind);
  if (!handler) handler = MakeSpendingMissionHandler(kind);
  if (handler) handler->Initialize(mission);
  return handler;
}

void MissionHandler::Initialize(Ref<UserMissionModel> model) {
  _model = std::move(model);
  _useCase = New<UserMissionUseCase>();
}

void MissionHandler::Start() {
  // Old subscriptions go first, or a second start would count every event twice.
  _dispose.Dispose();
  Watch();
}

void MissionHandler::UpdateRepository() const { _useCase->Update(_model); }

bool MissionHandler::IsActive() const { return _model->IsActive(); }
