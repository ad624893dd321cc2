/*
 * Carries one cast of an active skill from its making to its clean-up. `GenerateAsync` picks the
 * player by skill type and initialises it, `FirstSetting` links it to the hero's motion events,
 * and `PlayAsync` runs the kind's `ProcessAsync` between `StartSetting` and `EndSetting`. `Stop`
 * ends nothing by itself: it sets what `IsStopped` reads, and the waits of the kind notice it.
 * What a cast changes for its duration goes on the `_undo` stack, which `EndSetting` empties.
 */
#include "battle/skill/active/ActiveSkillPlayerBase.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/active/ActiveSkillKinds.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "engine/core/Waits.h"
#include "master/attack/TimeEffectMaster.h"

namespace {
constexpr float SkillFocusSeconds = 1.5f, CastGuardSeconds = 3;
}

Task<Ref<ActiveSkillPlayerBase>> ActiveSkillPlayerBase::GenerateAsync(Handle<GoCharacterHero> hero,
                                                                      Ref<DataHeroActiveSkill> data) {
  auto player = AllActiveSkillKinds().Make(data->SkillType());
  if (player) co_await player->InitializeAsync(hero, data);
  co_return player;
}

Task<> ActiveSkillPlayerBase::InitializeAsync(Handle<GoCharacterHero> hero, Ref<DataHeroActiveSkill> data) {
  _cancellationToken = {};
  _data = data;
  if (!data->MissileScriptId().empty()) _missileScript = New<DataMissileScript>(data->MissileScriptId());
  _hero = hero;
  co_return;
}

void ActiveSkillPlayerBase::FirstSetting() {
  // Integer division drops the event number's last digit: 37 belongs to kind 3, whatever variant
  // the 7 tells.
  _disposeEvent =
      _hero->Animation()->OnEvent().Subscribe(_hero.get(), [this](const AnimationEvent& event, Handle<Node> bone) {
        if (event.Int / 10 != int32_t(GoCharacterHero::AnimationEventAttackType::Skill)) return;
        Ref<ActiveSkillPlayerBase> keep(this);  // what it does may end the cast
        OnEventSkill(ShootPosition(), bone);
      });
}

Task<> ActiveSkillPlayerBase::PlayAsync() {
  // The error is held back until `EndSetting` has run, so the caller sees it with the cast already
  // undone.
  std::exception_ptr error;
  try {
    StartSetting();
    co_await ProcessAsync();
  } catch (...) {
    error = std::current_exception();
  }
  EndSetting();
  if (error) std::rethrow_exception(error);
}

void ActiveSkillPlayerBase::StartSetting() {
  auto battle = BattleManager::Instance();
  _isPlaying = true;
  if (_data->FocusCamera() > 0) battle->Camera()->FocusOnForSkill(_data->FocusCamera(), SkillFocusSeconds);
  _autoStopDispose.Dispose();
  _autoStopDispose.Add(_hero->OnDieBefore().SubscribeOnce(this, [this](auto&&) { Stop(); }));
  _autoStopDispose.Add(battle->OnGameEnd().SubscribeOnce(this, [this] { Stop(); }));
  // Clears the flag alone: after an earlier `Stop` the token is still cancelled, so `IsStopped`
  // holds on.
  _isForceStop = false;
}

void ActiveSkillPlayerBase::EndSetting() {
  UndoAll();
  _isPlaying = false;
  _disposeEvent.Dispose();
  _autoStopDispose.Dispose();
}

void ActiveSkillPlayerBase::Stop() {
  // Disposing the links or cancelling may drop the last other reference to this player.
  Ref<ActiveSkillPlayerBase> keep(this);
  _isForceStop = true;
  _autoStopDispose.Dispose();
  _cancellationToken.Cancel();
}

float ActiveSkillPlayerBase::SkillRate() const { return DataCharacterExtension::ConvertIntToRate(_data->SkillValue()); }

Vec3 ActiveSkillPlayerBase::ShootPosition() const {
  return _hero->GetNode().Position() + BattleManager::DefalutShootPosUp;
}

Handle<GoCharacterBase> ActiveSkillPlayerBase::FaceTarget() const {
  auto target = _hero->LiveTarget();
  if (target) _hero->LookAtDirect(target->Position());
  return target;
}

const HeroActiveSkillMaster& ActiveSkillPlayerBase::Row() const { return *_data->Master(); }

void ActiveSkillPlayerBase::OnEventSkill(Vec3 position, Handle<Node> bone) {
  // A motion with three skill events acts at the first; the flag stays set afterwards.
  if (!std::exchange(_isShoot, true)) Act(position, bone);
}

void ActiveSkillPlayerBase::Shoot(Vec3 position, Handle<Node> bone, float damageRate) const {
  if (_missileScript) _hero->ShootSkillMissile(_data, _missileScript, position, bone, damageRate);
}

Task<> ActiveSkillPlayerBase::ActAsync() {
  // With a motion, acting is left to the event that `FirstSetting` listens for, so that must have
  // been called before.
  if (_data->MotionIndex() < 1) co_return OnEventSkill(ShootPosition(), nullptr);
  co_await _hero->Animation()->AttackAsync(_data->MotionIndex());
}

void ActiveSkillPlayerBase::UndoAll() {
  while (!_undo.empty()) {
    // Taken off the stack before it runs, so a nested or second `UndoAll` can't run it again.
    auto undo = std::move(_undo.back());
    _undo.pop_back();
    undo();
  }
}

void ActiveSkillPlayerBase::ApplySecondTimeEffect(bool isShownAsSkill) const {
  auto master = Row().ParamString.empty() ? nullptr : TimeEffectMaster::Get(Row().ParamString);
  if (!master) return;
  auto effect = New<DataTimeEffect>(master, _data->Level(), nullptr, 0);
  if (isShownAsSkill) effect->SetMainSkillId(_data->IdForMainSKill());
  _hero->ApplyTimeEffect(effect);
}

void ActiveSkillPlayerBase::ApplySkillTimeEffect() const {
  if (_data->TimeEffect()) _hero->ApplyTimeEffect(_data->TimeEffect());
}

Task<> ActiveSkillPlayerBase::GuardAsync(std::function<bool()> isDone) {
  auto isOver = [this, isDone] { return IsStopped() || isDone(); };
  if (isOver()) co_return;
  // The cancel makes `IsStopped` true, which ends the wait below. The timer lives as long as this
  // local: a condition met after 1 s leaves no cancel behind for the third second.
  Subscription guard = Timer(CastGuardSeconds).Subscribe(this, [this] { _cancellationToken.Cancel(); });
  co_await Until(isOver);
}
