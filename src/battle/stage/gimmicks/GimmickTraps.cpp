/*
 * Runs floor traps as routines that switch a trap's node on to strike and off to rest. Both foot
 * traps keep one invisible trap, made inactive at setup: one goes round on a timer, the other
 * springs on a step and shuts its own collider meanwhile. The third builds its rows of traps
 * beforehand and turns them on row by row, moving one set of warning marks along. Each setup
 * finishes making its nodes before it starts the routine or subscription that uses them.
 */
#include "battle/stage/gimmicks/GimmickTraps.h"

#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/gimmicks/GoTrapGround.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"

namespace {

/// Inactive.
Task<Handle<GoTrapGround>> MakeUnseenTrapAsync(Handle<Node> parent) {
  auto node = co_await GoGimmickBase::MakeAsync("GroundTrapInvisible", parent);
  auto trap = node->Get<GoTrapGround>();
  trap->Initialize(0, E_DamageType::GroundTrap);
  node->SetActive(false);
  co_return trap;
}

void ShowOne(const Handle<Node>& shown, std::initializer_list<Handle<Node>> pictures) {
  for (auto& picture : pictures) picture->SetActive(picture == shown);
}

}  // namespace

Task<> GoGimmickFootTrapAutoTimer::InitializeAsync(float startDelay, float warningTime, float activeTime,
                                                   float deActiveTime) {
  _trap = co_await MakeUnseenTrapAsync(&GetNode());
  ShowOnly(_baseImage);
  StartRoutine(Cycle(startDelay, warningTime, activeTime, deActiveTime));
}

void GoGimmickFootTrapAutoTimer::ShowOnly(const Handle<Node>& image) {
  ShowOne(image, {_baseImage, _warningImage, _activeImage});
}

// With times of 1, 0.5, 2 and 3 seconds it warns at 1, strikes from 1.5 to 3.5 and warns again at
// 6.5. The start delay counts once.
Routine GoGimmickFootTrapAutoTimer::Cycle(float startDelay, float warningTime, float activeTime, float deActiveTime) {
  co_await Delay(startDelay);
  for (;;) {
    ShowOnly(_warningImage);
    co_await Delay(warningTime);
    ShowOnly(_activeImage);
    _trap->GetNode().SetActive(true);
    co_await Delay(activeTime);
    _trap->GetNode().SetActive(false);
    ShowOnly(_baseImage);
    co_await Delay(deActiveTime);
  }
}

Task<> GoGimmickTriggerFootTrap::InitializeAsync(float warningTime, float activeTime) {
  _trap = co_await MakeUnseenTrapAsync(&GetNode());
  if (!_collider) co_return;
  _collider->OnEnterTrigger().Subscribe(this, [=, this](Collider& other) {
    // A collider without a team tag gives an empty optional, which equals no team, so it doesn't
    // spring the trap.
    if (TeamOf(other) != E_Team::Player) return;
    StopRoutines();
    StartRoutine(Spring(warningTime, activeTime));
  });
}

Routine GoGimmickTriggerFootTrap::Spring(float warningTime, float activeTime) {
  // Off for the whole run, so that another step can't restart the warning halfway.
  _collider->DeActivate();
  Ready();
  co_await Delay(warningTime);
  Attack();
  _trap->GetNode().SetActive(true);
  co_await Delay(activeTime);
  _trap->GetNode().SetActive(false);
  Normal();
  _collider->Activate();
}

void GoGimmickTriggerFootTrapImage::ShowOnly(const Handle<Node>& image) {
  ShowOne(image, {_baseImage, _warningImage, _activeImage});
}

Task<> GoGimmickSpawnTrapByTime::InitializeAsync(Handle<GimmickCreatorSpawnTrapByTime> settings) {
  // `right` is `ahead` turned a quarter clockwise: (0, 1) gives (1, 0).
  Int2 ahead = ConstExtension::ConvertWorld2DVectorInt(settings->Direction), right(ahead.y, -ahead.x);
  Int2 origin(StageBackgroundManager::GetTilePosition(GetNode().Position()));
  auto walkable = StageBackgroundManager::Current()->WalkableTilePositions();
  _cacheTraps.resize(size_t(std::max(settings->Length, 0)));
  for (int32_t row = 0; row < settings->Length; ++row) {
    for (int32_t column = 0; column < settings->Width; ++column) {
      // Row 0 is the gimmick's own line of cells. A width of 3 gives offsets -1, 0 and 1; a width
      // of 4 gives -2 to 1, with the extra one on the left.
      Int2 cell = origin + ahead * row + right * (column - settings->Width / 2);
      // Skipped cells leave no gap in the row's list, so an index in it is not a column.
      if (!walkable.Contains({cell, 0})) continue;
      auto trap = co_await MakeTrapAsync(settings, cell);
      _cacheTraps[row].push_back(trap);
    }
  }
  // No row holds more traps than the width, so one mark per column keeps the index in `Advance` in
  // range.
  for (int32_t column = 0; column < settings->Width; ++column) {
    auto mark = co_await MakeAsync("TrapWarning", &GetNode());
    _warningMarks.push_back(mark);
  }
  StartRoutine(Advance(settings->StartDelayTime, settings->SpawnDelay));
}

Task<Handle<Node>> GoGimmickSpawnTrapByTime::MakeTrapAsync(Handle<GimmickCreatorSpawnTrapByTime> settings, Int2 cell) {
  auto node = co_await MakeAsync(settings->SpawnPrefab, &GetNode());
  node->SetPosition(GimmickCreatorBase::GetWorldPosition(cell));
  // As a child it would otherwise be turned along with the gimmick.
  if (settings->IgnoreParentDirection) node->SetForward(Forward);
  auto trap = node->Get<GoTrapGround>();
  trap->Initialize(0, 1.0f);
  if (settings->IsEnemyKill) trap->SetEnemyKill();
  node->SetActive(false);
  co_return node;
}

// A row without walkable cells shows no marks but still takes its delay, so the rows beyond it
// come on no sooner.
Routine GoGimmickSpawnTrapByTime::Advance(float startDelay, float spawnDelay) {
  co_await Delay(startDelay);
  for (auto& row : _cacheTraps) {
    for (size_t i = 0; i < row.size(); ++i) {
      _warningMarks[i]->SetPosition(row[i]->Position() + Up * 0.2f);
      _warningMarks[i]->SetActive(true);
    }
    co_await Delay(spawnDelay);
    for (auto& mark : _warningMarks) mark->SetActive(false);
    for (auto& trap : row) trap->SetActive(true);
  }
}
