/*
 * Turns the creators placed in a stage into working gimmicks. CreateAllAsync goes through them one
 * after another, skips those ruled out by the entrance or the room, and has each build its gimmick
 * below its own node, from a prefab or on a bare node. Each gimmick gets its settings first and
 * its cell afterwards. A second pass then runs the steps that have to wait until the others stand.
 * Some gimmicks keep a handle to their creator and read it during play, so creators must outlive
 * the building.
 */
#include "battle/stage/gimmicks/GimmickCreators.h"

#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/gimmicks/GimmickBoxes.h"
#include "battle/stage/gimmicks/GimmickMachines.h"
#include "battle/stage/gimmicks/GimmickPads.h"
#include "battle/stage/gimmicks/GimmickTraps.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "battle/stage/gimmicks/GoGimmickBlackHole.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "master/define/ConstExtension.h"

namespace {

// Loads a prefab below the creator and returns the component wanted from it. Handle and path are
// taken by value because the coroutine uses them across a wait.
template <class Kind>
Task<Handle<Kind>> BuildAt(Handle<GimmickCreatorBase> creator, std::string path) {
  Handle<Node> node = co_await GoGimmickBase::MakeAsync(std::move(path), &creator->GetNode());
  co_return node->Get<Kind>();
}

// For gimmicks without a prefab of their own: makes an empty child node and adds the component at
// once, with nothing to await.
template <class Kind>
Handle<Kind> BuildBare(const GimmickCreatorBase& creator, std::string name) {
  return Node::Create(std::move(name), creator.GetNode())->Add<Kind>();
}

}  // namespace

// Builds in sequence, so one slow prefab holds up those after it.
Task<> GimmickCreatorBase::CreateAllAsync(Handle<Node> root, Ref<DataStageRoomBase> room, E_Direction4 enterDirection) {
  std::vector<Handle<GimmickCreatorBase>> built;
  for (auto& creator : root->GetAllBelow<GimmickCreatorBase>()) {
    // The creator's position gives the cell under which the room is asked about the gimmick, and
    // the same cell goes to Initialize. Moving a creator in the scene thus changes that key.
    Int3 cell = StageBackgroundManager::GetTilePosition(creator->GetNode().Position());
    if (!creator->IsCreate(enterDirection) || !room->IsCreateGimmick(cell)) continue;
    if (auto gimmick = co_await creator->CreateGimmick()) gimmick->Initialize(cell);
    // Creators that returned no gimmick are listed too, so a CreateGimmickAfter must cope with
    // that if its CreateGimmick can return null.
    built.push_back(creator);
  }
  for (auto& creator : built) co_await creator->CreateGimmickAfter();
}

Vec3 GimmickCreatorBase::GetWorldPosition(Int2 cell) {
  // Half a cell along x and z leads from the corner to the middle: a corner at x 3, z 4 gives 3.5
  // and 4.5.
  return StageBackgroundManager::GetWorldPosition({cell, 0}) + Vec3(0.5f, 0, 0.5f);
}

Task<Handle<GoGimmickBase>> GimmickCreatorBlackHole::CreateGimmick() {
  co_return co_await BuildAt<GoGimmickBlackHole>(this, "GoGimmickBlackHole");
}

Task<Handle<GoGimmickBase>> GimmickCreatorFan::CreateGimmick() {
  auto fan = co_await BuildAt<GoGimmickFan>(this, "GoGimmickFan");
  co_await fan->InitializeAsync(Direction, Speed, Length, ApplyTeam);
  // The same length sets the reach of the wind and the row of tiles, so that what shows agrees
  // with what blows.
  co_await fan->CreateTileAsync(Length);
  co_return fan;
}

Task<Handle<GoGimmickBase>> GimmickCreatorSlowTile::CreateGimmick() {
  auto tile = co_await BuildAt<GoGimmickSlowTile>(this, "GoGimmickSlowTile");
  co_await tile->InitializeAsync(ApplyTeam, Direction, DownSpeedRate, Radius);
  co_return tile;
}

Task<Handle<GoGimmickBase>> GimmickCreatorJump::CreateGimmick() {
  auto pad = co_await BuildAt<GoGimmickJump>(this, "GoGimmickJump");
  // The pad gets the creator as well, since it reads the limits of time and distance anew at each
  // jump.
  co_await pad->InitializeAsync(GetWorldPosition(Int2(TargetPos)), this);
  co_return pad;
}

Task<Handle<GoGimmickBase>> GimmickCreatorTeleport::CreateGimmick() {
  auto pad = co_await BuildAt<GoGimmickTeleport>(this, "GoGimmickTeleport");
  co_await pad->InitializeAsync(GetWorldPosition(Int2(TargetPos)));
  co_return pad;
}

Task<Handle<GoGimmickBase>> GimmickCreatorRandomBox::CreateGimmick() {
  auto box = co_await BuildAt<GoGimmickRandomBox>(this, "GoGimmickRandomBox");
  co_await box->InitializeAsync(this);
  // Not awaited, or the building of the stage would stand still for the clip. It must follow
  // InitializeAsync, which adds the contact handler that the end of the clip activates.
  box->ShowAnimationAsync().Forget();
  co_return box;
}

Task<Handle<GoGimmickBase>> GimmickCreatorFragileBox::CreateGimmick() {
  auto box = co_await BuildAt<GoGimmickFragileBox>(this, "GoGimmickFragileBox");
  co_await box->InitializeAsync(this);
  co_return box;
}

Task<Handle<GoGimmickBase>> GimmickCreatorFootTrapAutoTimer::CreateGimmick() {
  auto trap = co_await BuildAt<GoGimmickFootTrapAutoTimer>(this, "FootTrap/" + Prefab);
  co_await trap->InitializeAsync(StartDelay, WarningTime, ActiveTime, DeActiveTime);
  co_return trap;
}

Task<Handle<GoGimmickBase>> GimmickCreatorTriggerFootTrap::CreateGimmick() {
  auto trap = co_await BuildAt<GoGimmickTriggerFootTrap>(this, "FootTrap/" + Prefab);
  co_await trap->InitializeAsync(WarningTime, ActiveTime);
  co_return trap;
}

// An empty list admits every entrance here, unlike that of the moving wall.
bool GimmickCreatorSpawnTrapByTime::IsCreate(E_Direction4 enterDirection) const {
  return ActiveEnterPosition.empty() || std::ranges::count(ActiveEnterPosition, enterDirection) > 0;
}

Task<Handle<GoGimmickBase>> GimmickCreatorSpawnTrapByTime::CreateGimmick() {
  auto rows = BuildBare<GoGimmickSpawnTrapByTime>(*this, "SpawnTrapByTime");
  // Only the direction is set now; the rows get their settings in CreateGimmickAfter.
  rows->GetNode().SetForward(ConstExtension::ConvertWorldVector(Direction));
  co_return rows;
}

// Looks up the component that CreateGimmick added below this node. That is there, because the
// second pass visits only creators whose CreateGimmick has run.
Task<> GimmickCreatorSpawnTrapByTime::CreateGimmickAfter() {
  return GetNode().GetBelow<GoGimmickSpawnTrapByTime>()->InitializeAsync(this);
}

Task<Handle<GoGimmickBase>> GimmickCreatorMissileTower::CreateGimmick() {
  auto script = New<DataMissileScript>(MissileScriptId);
  // Checked before the prefab is loaded, so a bad script leaves no tower behind. CreateAllAsync
  // skips the null.
  if (!script->IsValid()) co_return nullptr;
  auto tower = co_await BuildAt<GoGimmickMissileTower>(this, "MissileTower/" + Prefab);
  co_await tower->InitializeAsync(script, Direction, StartDelay, ShotDelay);
  co_return tower;
}

Task<Handle<GoGimmickBase>> GimmickCreatorMoveTrap::CreateGimmick() {
  // The bare node stays put and serves as the origin between which and the far end the loaded
  // prefab slides.
  auto trap = BuildBare<GoGimmickMoveTrap>(*this, "MoveTrap");
  co_await trap->InitializeAsync(this);
  co_return trap;
}

// With an empty list no entrance matches and the wall isn't built, so its entrances must be named.
bool GimmickCreatorMoveWall::IsCreate(E_Direction4 enterDirection) const {
  return std::ranges::count(ActiveEnterPosition, enterDirection) > 0;
}

Task<Handle<GoGimmickBase>> GimmickCreatorMoveWall::CreateGimmick() {
  auto wall = co_await BuildAt<GoGimmickMoveWall>(this, "GoGimmickMoveWall");
  // Must come before InitializeAsync, which works out the wall's target from the node's forward
  // direction.
  wall->GetNode().SetForward(ConstExtension::ConvertWorldVector(Direction));
  co_await wall->InitializeAsync(Speed, Length, StartDelayTime);
  co_return wall;
}
