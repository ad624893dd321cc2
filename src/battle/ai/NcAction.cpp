/*
 * Carries out what an action starts and takes it all back when its run stops. Steps,
 * subscriptions, the turning and a held motion are gathered in members during the run, and
 * `OnStopped` clears them in one place. The run number, raised at every stop, lets a late finisher
 * tell its own run from a newer one.
 */
#include "battle/ai/NcAction.h"

#include "battle/ai/NcCharacterLookAtTimer.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"

NcAction::NcAction() = default;
NcAction::~NcAction() = default;

GoCharacterEnemy* NcAction::Enemy() const { return dynamic_cast<GoCharacterEnemy*>(&Agent()); }

float NcAction::TeamDelta() const { return BattleTime::GetDeltaTime(Agent().MyTeam()); }

Handle<GoCharacterBase> NcAction::FindTarget() const {
  GoCharacterBase& agent = Agent();
  if (agent.Target() && !agent.Target()->IsDie()) return agent.Target();
  auto found = agent.FindTarget();
  if (found) agent.SetTarget(found);
  return found;
}

Handle<GoCharacterBase> NcAction::Choose(E_TargetForAI kind) const {
  return BattleManager::Instance()->Util()->GetTargetForAI(kind, Self());
}

Handle<GoCharacterBase> NcAction::ClosestFoe() const {
  return BattleManager::Instance()->Util()->GetTargetTeamManager(Agent().MyTeam())->GetClosestCharacter(Position());
}

void NcAction::Play(Routine steps) { _steps.Start(EndWith(std::move(steps))); }

Routine NcAction::EndWith(Routine steps) {
  const uint32_t run = _runNumber;
  try {
    co_await std::move(steps);
  } catch (...) {
    // A failure is reported and goes no further, so `EndRun` is still reached and the action
    // doesn't stay running.
    ReportError(std::current_exception());
  }
  EndRun(run);
}

void NcAction::EndAfter(float seconds) {
  Keep(Timer(seconds).Subscribe(this, [this] { EndAction(); }));
}

void NcAction::Hold(std::function<void(bool on)> motion) {
  _heldMotion = std::move(motion);
  _heldMotion(true);
}

bool NcAction::LetGo() {
  // Emptied before the call, so a second `LetGo` in the same run does nothing and returns false.
  auto motion = std::exchange(_heldMotion, nullptr);
  if (motion) motion(false);
  return bool(motion);
}

void NcAction::OnResume() {
  if (_heldMotion) _heldMotion(true);
}

void NcAction::TurnTo(const Handle<GoCharacterBase>& target, float seconds, float speedRate) {
  if (target && seconds > 0) _lookAt = New<NcCharacterLookAtTimer>(Self(), &target->GetNode(), seconds, speedRate);
}

void NcAction::StopTurning() {
  if (auto lookAt = std::exchange(_lookAt, nullptr)) lookAt->Dispose();
}

void NcAction::EndRun(uint32_t number) {
  if (number == _runNumber) EndAction();
}

Task<> NcAction::DelaySeconds(float seconds) { return DelayMs(RoundEven(seconds * 1000)); }

void NcAction::OnStopped(bool) {
  // Raised first, so that nothing set off by the clean-up can end a run under the old number.
  ++_runNumber;
  _subscriptions.Dispose();
  _steps.StopAll();
  StopTurning();
  OnStop();
  LetGo();
}

float GapBetween(const GoCharacterBase& self, const GoCharacterBase& other) {
  Vec3 own = self.Collider()->ClosestPoint(other.GetNode().Position());
  // Measures at one fixed height. Two upright round bodies of radius 0.5 with centres 3 apart give
  // a gap of 2.
  own.y = 0.5f;
  return Distance(own, other.Collider()->ClosestPoint(own));
}
