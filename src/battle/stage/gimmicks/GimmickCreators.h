#pragma once
#include "domain/data/room/StageRoomRecords.h"
#include "engine/core/Random.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/Prefab.h"
#include "master/define/CharacterEnums.h"
#include "master/define/StageEnums.h"

class DataStageRoomBase;
class GoGimmickBase;

/// Stands in a stage scene where a gimmick is to be, and holds its settings. Times are seconds, lengths are cells of
/// one unit; a cell is named by the x and z of its near left corner.
class GimmickCreatorBase : public Component {
public:
  E_Direction4 Direction = E_Direction4::Up;
  FIELDS(Direction)

  /// Builds those of all creators below `root`, but for those that the room knows to be gone.
  static Task<> CreateAllAsync(Handle<Node> root, Ref<DataStageRoomBase> room, E_Direction4 enterDirection);
  /// The middle of a cell.
  static Vec3 GetWorldPosition(Int2 cell);

  virtual bool IsCreate(E_Direction4 enterDirection) const { return true; }
  /// Below its own node; empty where its settings make none.
  virtual Task<Handle<GoGimmickBase>> CreateGimmick() = 0;
  /// When all gimmicks of the stage stand.
  virtual Task<> CreateGimmickAfter() { co_return; }
  bool MakesNode() const override { return true; }
};

/// Its hole only shows: skills start theirs.
struct GimmickCreatorBlackHole : GimmickCreatorBase {
  float Radius = 5;
  E_Team ApplyTeam = E_Team::Player;
  int32_t Speed = 30;
  FIELDS(Radius, ApplyTeam, Speed)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorFan : GimmickCreatorBase {
  int32_t Length = 5;
  E_Team ApplyTeam = E_Team::Player;
  int32_t Speed = 500;  ///< Tenths of a unit a second.
  FIELDS(Length, ApplyTeam, Speed)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorSlowTile : GimmickCreatorBase {
  float Radius = 0.5f;
  E_Team ApplyTeam = E_Team::Player;
  int32_t DownSpeedRate = 500;
  FIELDS(Radius, ApplyTeam, DownSpeedRate)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorJump : GimmickCreatorBase {
  Vec2 TargetPos{0};
  float TimeMin = 1, TimeMax = 2, DistanceMin = 3, DistanceMax = 10;
  FIELDS(TargetPos, TimeMin, TimeMax, DistanceMin, DistanceMax)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorTeleport : GimmickCreatorBase {
  Vec2 TargetPos{0};
  FIELDS(TargetPos)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

ENUM(E_BoxRewardType, Soul, Heal, Random)

struct GimmickCreatorRandomBox : GimmickCreatorBase {
  using E_RewardType = E_BoxRewardType;
  E_RewardType RewardType = E_RewardType::Soul;
  int32_t RewardValue = 10;
  FIELDS(RewardType, RewardValue)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorFragileBox : GimmickCreatorBase {
  int32_t Hp = 0;
  std::string DestroyMissileScriptId;
  int32_t DamageRate = 1000;
  float CollisionIgnoreTime = 0;
  E_Team DamageTeam = E_Team::Neutral;  ///< Whose missiles break it; `Neutral` for both other teams.
  E_Team MissileTeam = E_Team::Neutral;
  FIELDS(Hp, DestroyMissileScriptId, DamageRate, CollisionIgnoreTime, DamageTeam, MissileTeam)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorFootTrapAutoTimer : GimmickCreatorBase {
  std::string Prefab = "FootTrapAutoBase";
  float StartDelay = 0, WarningTime = 1, ActiveTime = 1, DeActiveTime = 1;
  FIELDS(Prefab, StartDelay, WarningTime, ActiveTime, DeActiveTime)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorTriggerFootTrap : GimmickCreatorBase {
  std::string Prefab = "FootTrapTriggerBase";
  float WarningTime = 2, ActiveTime = 1;
  FIELDS(Prefab, WarningTime, ActiveTime)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorSpawnTrapByTime : GimmickCreatorBase {
  int32_t Length = 3, Width = 3;
  float SpawnDelay = 1, StartDelayTime = 2;
  std::string SpawnPrefab = "GroundTrapFire";
  bool IsEnemyKill = true, IgnoreParentDirection = true;
  std::vector<E_Direction4> ActiveEnterPosition;  ///< Empty for all.
  FIELDS(Length, Width, SpawnDelay, StartDelayTime, SpawnPrefab, IsEnemyKill, IgnoreParentDirection,
         ActiveEnterPosition)
  bool IsCreate(E_Direction4 enterDirection) const override;
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
  Task<> CreateGimmickAfter() override;
};

struct GimmickCreatorMissileTower : GimmickCreatorBase {
  std::string Prefab = "MissileTowerDefault", MissileScriptId = "Enemy_Firethrower_1";
  float ShotDelay = 5, StartDelay = 2;
  FIELDS(Prefab, MissileScriptId, ShotDelay, StartDelay)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

ENUM(E_MoveTrapPrefab, GroundTrapFire, Block)

struct GimmickCreatorMoveTrap : GimmickCreatorBase {
  using E_Prefab = E_MoveTrapPrefab;
  E_Prefab Prefab = E_Prefab::GroundTrapFire;
  int32_t Length = 3;
  int32_t Speed = 100;  ///< Hundredths of a cell a second.
  float StartDelay = 0, EndDelay = 0;
  FIELDS(Prefab, Length, Speed, StartDelay, EndDelay)
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};

struct GimmickCreatorMoveWall : GimmickCreatorBase {
  int32_t Length = 3;
  int32_t Speed = 100;  ///< Hundredths of a cell a second.
  float StartDelayTime = 2;
  std::vector<E_Direction4> ActiveEnterPosition;
  FIELDS(Length, Speed, StartDelayTime, ActiveEnterPosition)
  bool IsCreate(E_Direction4 enterDirection) const override;
  Task<Handle<GoGimmickBase>> CreateGimmick() override;
};
