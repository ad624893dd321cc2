/*
 * Adds to the still field what mission tests need: starting the missions, looking one up live or
 * in the store, and making kills or a world for them to count. Call BeginMissions before the
 * lookups and events that depend on it.
 */
#pragma once
#include "base/App.h"
#include "battle/Battle.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/stage/StillField.h"
#include "domain/TestRows.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/stage/WorldMaster.h"

/// A still field on which missions count.
class MissionField : public StillField {
public:
  using StillField::StillField;

  MissionManager& Missions() const { return *Battle().Mission(); }
  /// As each battle scene does.
  void BeginMissions() {
    Run(Missions().InitializeAsync(&Battle(), User()));
    Missions().Start();
  }
  // The id needs a live handler, as the result of HandlerOf is used without a check.
  Ref<UserMissionModel> Mission(int32_t id) const { return Missions().HandlerOf(id)->Model(); }
  static Ref<UserMissionEntity> Stored(int32_t id) { return App::Repository()->Mission()->Get(id); }

  void KillSlime() { Kill(Dummy("Slime", {0, 0, 6})); }
  void KillBoss() { Kill(Dummy("SlimeBig", {0, 0, 6})); }
  /// What comes next happens in the first world of this type.
  void PretendWorld(const std::string& type) const {
    auto world = New<DataWorld>(WorldMaster::By<&WorldMaster::WorldType>(type).First(), 1, 1);
    // The world stays in the scene param, so it also holds for later events.
    Battle().SceneParam()->DataWorld = world;
  }
};
