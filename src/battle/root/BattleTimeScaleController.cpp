/*
 * Keeps two sets of wishes, one for teams under numbers and one for the whole game under names,
 * and works out the slowest anew when a wish comes or goes. A team's result goes to `BattleTime`
 * and its characters' animations, the global one to the engine's time and the sound loops.
 */
#include "battle/root/BattleTimeScaleController.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

BattleTimeScaleController::BattleTimeScaleController(Handle<PlainBehaviour> parent) : _parent(std::move(parent)) {
  BattleTime::ClearTimeScale();
  // The callback holds a `Ref`, so the controller is still there to reset the speeds when the host
  // goes.
  _parent->DestroyedAction = [self = Ref(this)] { self->Clear(); };
}

int32_t BattleTimeScaleController::SetTimeScale(E_Team team, float timescale, float lifeTime) {
  int32_t key = SetTimeScale(team, timescale);
  // Real time, so that a slow-down doesn't lengthen its own life. The link is kept with the wish
  // for `Clear` to end.
  _dicReq[key].end = Timer(lifeTime, Clock::Real).Subscribe(this, [this, key] { RemoveTimeScale(key); });
  return key;
}

int32_t BattleTimeScaleController::SetTimeScale(E_Team team, float timescale) {
  // Keys count up and aren't handed out again, so a late removal doesn't hit somebody else's wish.
  _dicReq.Set(++_lastKey, {team, timescale, {}});
  UpdateTimeScale();
  return _lastKey;
}

void BattleTimeScaleController::RemoveTimeScale(int32_t key) {
  _dicReq.Remove(key);
  UpdateTimeScale();
}

void BattleTimeScaleController::UpdateTimeScale() {
  UpdateTimeScale(E_Team::Player);
  UpdateTimeScale(E_Team::Enemy);
}

void BattleTimeScaleController::UpdateTimeScale(E_Team team) {
  std::optional<float> slowest;
  for (auto& [key, request] : _dicReq) {
    // Starts from the first wish, not from 1, so a lone 1.5 does speed the team up. With 0.5 and
    // 0.3 the result is 0.3; when 0.3 ends it is 0.5 again.
    if (request.team == team) slowest = std::min(slowest.value_or(request.scale), request.scale);
  }
  float scale = slowest.value_or(1);
  BattleTime::_SetTimeScale(team, scale);

  if (!BattleManager::IsExist()) return;
  // Reaches those who are in the team now. Frame times need no such step, as they are read from
  // `BattleTime` each time.
  for (auto& character : BattleManager::Instance()->Util()->GetTeamManager(team)->Characters()) {
    if (character) character->Animation()->SetAnimationSpeed(scale);
  }
}

void BattleTimeScaleController::SetGlobalTimeScale(const std::string& key, float scale) {
  _dicGlobalTimeScale.Set(key, scale);
  ApplyGlobal();
}

void BattleTimeScaleController::RestoreGlobalTimeScale(const std::string& key) {
  if (_dicGlobalTimeScale.Remove(key)) ApplyGlobal();
}

void BattleTimeScaleController::ApplyGlobal() const {
  std::optional<float> slowest;
  for (auto& [key, scale] : _dicGlobalTimeScale) slowest = std::min(slowest.value_or(scale), scale);
  Time::SetScale(slowest.value_or(1));
  SoundExtension::FitBattleLoops();
}

void BattleTimeScaleController::PlayerDamage() {
  float seconds = GlobalConfigMaster::GetFloat(E_GlobalConfig::PlayerDamageStopTime);
  // The fixed name lets a further hit renew this wish instead of adding one.
  SetGlobalTimeScale("PlayerDamage", 0.1f);
  _damageDispose = Timer(seconds, Clock::Real).Subscribe(&*_parent, [this] { RestoreGlobalTimeScale("PlayerDamage"); });
}

void BattleTimeScaleController::Clear() {
  for (auto& [key, request] : _dicReq) request.end.Dispose();
  _dicReq.Clear();
  _dicGlobalTimeScale.Clear();
  BattleTime::ClearTimeScale();
  _damageDispose.Dispose();
  Time::SetScale(1);
  SoundExtension::FitBattleLoops();
}
