/*
 * Runs a companion that takes its side from a master, is moved by a behaviour tree and credits the
 * master with its missiles' damage. `SetUpAsync` has to come first, as it provides the tree runner
 * that the rest uses; `SetMaster` binds the hero and `StartAI` loads the tree. `Tick` advances the
 * cooldowns that decide when it can attack, and the shoot event of a motion leads through
 * `OnShootEvent` to `Fire`. Subscriptions to the master are kept apart from those of the life, so
 * that a new master replaces only the former.
 */
#include "battle/character/allies/GoCharacterCompanion.h"

#include <algorithm>

#include "base/App.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Waits.h"
#include "engine/trees/TreeRunner.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"

Task<> GoCharacterCompanion::SetUpAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager, Habits habits) {
  _habits = std::move(habits);
  co_await GoCharacterBase::InitializeAsync(data, missileManager);
  _treeOwner = GetNode().Ensure<TreeRunner>();
  _treeOwner->StopTree();
  _damageParamForShoot = MakeDamageParam(E_DamageType::Missile, data->Atk());
  _disposeForInitialize.Add(Status()->OnDie().Subscribe(this, [this] { _treeOwner->StopTree(); }));
  _disposeForInitialize.Add(EveryFrame().Subscribe(this, [this] {
    // While the node is inactive, both cooldowns stand still.
    if (GetNode().IsActive()) Tick(BattleTime::GetDeltaTime(E_Team::Player));
  }));
}

void GoCharacterCompanion::SetMaster(Handle<GoCharacterHero> hero, int32_t keyForDamageCollect) {
  _parentHero = hero;
  _keyForDamageCollect = keyForDamageCollect;
  _blackBoard = GetNode().Ensure<Blackboard>();
  _blackBoard->Set("master", Handle<Node>(&hero->GetNode()));

  // The old bonds go first. Otherwise the former master's death would still stop the tree, and a
  // second subscription to the shooter would credit each hit twice.
  _disposeMaster.Dispose();
  _disposeMaster.Add(hero->DataHero()->OnUpdateStatus().Subscribe(this, [this, hero] {
    if (hero) UpdateMaster(hero);
  }));
  FollowMastersFate(*hero);
  _disposeMaster.Add(MissileShooter()->OnHitConfirmEvent().Subscribe(
      this, [this](Handle<GoCharacterBase>, int64_t damage) { CreditMaster(damage); }));

  UpdateMaster(hero);
  // The side is set before `ReplaceMarkAsync` below, which chooses the mark's colour by it.
  SetMyTeam(hero->MyTeam());
  OnBound(*hero);
  // With a new master that is dead too, it goes on resting until that one revives.
  if (!hero->IsDie()) EndMourning();
  ReplaceMarkAsync().Forget();
}

void GoCharacterCompanion::Serve(Handle<GoCharacterHero> master, int32_t keyForDamageCollect) {
  _isSummoned = true;
  SetMaster(std::move(master), keyForDamageCollect);
  // The search goes by its team, so this has to follow `SetMaster`.
  SetTarget(FindTarget());
  StartAI().Forget();
}

void GoCharacterCompanion::FollowMastersFate(GoCharacterHero& hero) {
  _disposeMaster.Add(hero.OnDieBefore().Subscribe(this, [this](auto&&) {
    _treeOwner->StopTree();
    // Records that the master's death stopped the tree, so that `EndMourning` doesn't restart one
    // that was stopped for another reason.
    _mourns = true;
  }));
  _disposeMaster.Add(hero.OnRevive().Subscribe(this, [this](auto&&) { EndMourning(); }));
}

void GoCharacterCompanion::EndMourning() {
  if (std::exchange(_mourns, false)) ResumeLogic();
}

void GoCharacterCompanion::SetMyTeam(E_Team team) {
  _myTeam = team;
  if (MissileShooter()) MissileShooter()->SetTeam(team);
  if (team != E_Team::Player) _look->SetRestingRim(CharacterLook::OpponentRimSize, CharacterLook::OpponentRimColor);
}

Task<> GoCharacterCompanion::ReplaceMarkAsync() {
  auto name = _myTeam == E_Team::Player ? "Effect/effect_pet_blue" : "Effect/effect_pet_red";
  auto mark = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync(name);
  // The old mark stays visible until the load is over. If that fails, the old one goes all the
  // same and none is left.
  if (auto old = std::exchange(_mark, {})) old->Destroy();
  if (!mark) co_return;
  _mark = mark->CopyTo(GetNode());
  _mark->SetLocalPosition(Vec3(0));
  _mark->SetLocalScale(1);
}

int64_t GoCharacterCompanion::AttackLentBy(const GoCharacterHero& hero) const {
  int64_t attack = _habits.UsesSkillAttack ? hero.DataHero()->AtkSkill() : hero.DataHero()->Atk();
  // The bonus is taken from the attack chosen above: 2000 with 150 per mille gives 2300.
  return attack + PerMille(hero.StatusHero()->PetAttackUp(), attack);
}

void GoCharacterCompanion::RenewAttack() {
  ApplyAttackSpeed(Data()->AtkSpeed());
  // The parameter holds the attack it was made with, so without a new one the missiles would go on
  // with the old value.
  _damageParamForShoot = MakeDamageParam(E_DamageType::Missile, Data()->Atk());
}

void GoCharacterCompanion::CreditMaster(int64_t damage) const {
  if (_parentHero) _parentHero->AddCustomDamageCollect(_keyForDamageCollect, damage);
}

void GoCharacterCompanion::SetAiTarget(Handle<GoCharacterBase> character) {
  if (!character) return;
  GoCharacterBase::SetAiTarget(character);
  SetTarget(character);
  // Each death picks the next target and subscribes again. When no foe is left, the null check
  // above ends the chain until someone calls this anew.
  _disposeTargetDie = character->OnDie().SubscribeOnce(this, [this](auto&&) { SetAiTarget(ClosestFoe()); });
}

Task<> GoCharacterCompanion::StartAI() {
  if (IsDie()) co_return;
  _disposeShoot =
      Animation()->OnShootEvent().Subscribe(this, [this](int32_t, Handle<Node> bone) { OnShootEvent(bone); });
  // The normal attack is the default until `SetAttackSkill` chooses another.
  _currentSkill = GetSkill(1);
  auto tree = co_await App::Loader()->LoadAsync<BehaviourTree>("BehaviourTree/" + _habits.AI);
  // It may have been destroyed or have died during the load; a tree started now would move a
  // corpse.
  if (IsDestroyed() || IsDie()) co_return;
  const float start = _habits.SpecialStartCooltime;  // a shorter pause than that delays the first by the difference
  // For a start of 5, a cooldown of 8 gives 5 seconds, while a cooldown of 3 gives 5 + 2 = 7.
  _secondsToSpecial = start + std::max(start - _habits.SpecialCooltime, 0.0f);
  _treeOwner->SetTree(tree);
  // If it can't decide now, the tree is at least set, and `ResumeLogic` can start it later.
  if (CanDecide()) _treeOwner->StartTree();
  co_await OnStartedAsync();
}

void GoCharacterCompanion::PauseLogic() { _treeOwner->PauseTree(); }

void GoCharacterCompanion::ResumeLogic() {
  if (!CanDecide() || !GetNode().IsActive()) return;
  _treeOwner->StartTree();
  Animation()->Idle();
}

void GoCharacterCompanion::StopLogic() {
  GoCharacterBase::StopLogic();
  _treeOwner->StopTree();
}

void GoCharacterCompanion::Stop() {
  GoCharacterBase::Stop();
  Animation()->Idle();
}

bool GoCharacterCompanion::IsTargetTag(std::string_view tag) const { return BattleUtil::IsTargetTag(_myTeam, tag); }

bool GoCharacterCompanion::IsExistTarget() const { return bool(ClosestFoe()); }

Handle<GoCharacterBase> GoCharacterCompanion::ClosestFoe() const {
  return BattleManager::Instance()->Util()->GetTargetTeamManager(_myTeam)->GetClosestCharacter(GetNode().Position());
}

bool GoCharacterCompanion::CanAttack() const {
  return Data() && !_attackIng && _habits.AttackCooltime <= _curAttackCool;
}

bool GoCharacterCompanion::CanSpecialSkill() const { return _habits.SpecialScript && _secondsToSpecial <= 0; }

void GoCharacterCompanion::Tick(float seconds) {
  // The normal cooldown counts up and rests during an attack; the special one counts down all the
  // time.
  if (!_attackIng) _curAttackCool += seconds;
  _secondsToSpecial -= seconds;
}

Task<> GoCharacterCompanion::AttackAsync(int32_t index, Handle<GoCharacterBase>) {
  if (_attackIng) co_return;
  // The special cooldown starts with the attack, not with its shot, and depends on
  // `_currentSkill`, so `SetAttackSkill` has to be called before.
  if (_habits.SpecialScript && _currentSkill == _habits.SpecialScript) _secondsToSpecial = _habits.SpecialCooltime;
  _shootDirection = GetNode().Forward();
  Animation()->AttackAsync(index).Forget();
  _attackIng = true;
  // An attack speed of 200 lasts 0.5 seconds, one of 50 lasts 2.
  co_await ProjectUtil::DelayByBattleTime(E_Team::Player, 100 / float(Data()->AtkSpeed()));
  // The cooldown counts from the end of the attack: with a cooldown of 1 and a speed of 200, two
  // starts are at least 1.5 seconds apart.
  _curAttackCool = 0;
  _attackIng = false;
}

void GoCharacterCompanion::SetAttackSkill(int32_t index, float attackRate) {
  _currentSkill = GetSkill(index);
  _currentAttackRate = attackRate;
}

Ref<DataMissileScript> GoCharacterCompanion::GetSkill(int32_t index) const {
  return index > 1 && _habits.SpecialScript ? _habits.SpecialScript : _habits.Script;
}

void GoCharacterCompanion::OnShootEvent(Handle<Node> bone) {
  // The motion can reach this moment after the companion has died or lost control; the shot is
  // then dropped.
  if (IsDie() || IsCantControlState()) return;
  Fire(_currentSkill, bone ? bone->Position() : GetNode().Position() + BattleManager::DefalutShootPosUp, bone,
       _currentAttackRate);
}

void GoCharacterCompanion::Fire(const Ref<DataMissileScript>& script, Vec3 position, const Handle<Node>& bone,
                                float rate) {
  if (!script || !MissileShooter()) return;
  Handle<Node> target = Target() ? &Target()->GetNode() : nullptr;
  MissileShooter()
      ->ShootAsync(position, _shootDirection, script, _damageParamForShoot->Copy(rate), 0, LastLookTargetPosition(),
                   target, bone)
      .Forget();
}

Ref<DamageParameter> GoCharacterCompanion::MakeDamageParam(E_DamageType type, int64_t attack) {
  return New<DamageParameter>(type, attack, &GetNode(), 1, DamageParameter::DamageCalculateType::Normal);
}

Ref<DamageParameter> GoCharacterCompanion::GetDamageParam(float attackRate) {
  // Unlike `MakeDamageParam`, this reads attack and critical values from the status at the time of
  // the call.
  return New<DamageParameter>(E_DamageType::Missile, Status()->Atk(), &GetNode(), 0, Status()->Critical(),
                              Status()->CriticalDamageRate(), attackRate, DamageParameter::DamageCalculateType::Normal,
                              0);
}

void GoCharacterCompanion::ApplyAttackSpeed(int32_t speed) {
  float length = Animation()->GetAnimationLength(CharacterAnimation::E_AnimationName::DefaultAttack01);
  // Scaling by the length makes the motion fit the wait in `AttackAsync`: 1.5 seconds at speed 200
  // gives a factor of 3, so it plays in 0.5.
  Animation()->SetFloat("SkillSpeed1", length * float(speed) / 100);
}
