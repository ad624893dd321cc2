/*
 * Drives a companion that can die, revive, throw damage back and walk on command. Its hit points
 * and attack come from its hero through UpdateMaster, which fills the data before the status reads
 * it. Damage events feed ThrowBack, while Tick counts the time spent dead and starts ReviveAsync.
 * Both forms of MoveTo go through StartWalk, which silences the behaviour tree; the walk's routine
 * starts the tree again at its end.
 */
#include "battle/character/allies/GoCharacterSupporter.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/active/AStarPathMoveHelper.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"
#include "master/define/StageEnums.h"

namespace {
constexpr float SupporterStopDistance = 0.2f;
}

Task<> GoCharacterSupporter::InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) {
  _cachedData = As<DataCharacterSupporter>(data);
  co_await SetUpAsync(data, missileManager, Habits::Of(*_cachedData));
  GetNode().SetLayer("Supporter");
  GetNode().SetTag("Supporter");
  // These subscriptions are separate from the one for thorns, so SetThorns can swap that without
  // losing the damage texts.
  _disposeForInitialize.Add(
      OnDamage().Subscribe(this, [this](const DamageInfo& hit) { CharacterTexts::ShowDamage(*this, hit); }));
  auto& row = *_cachedData->Master();
  if (row.Thorns > 0) UseThorns({row.Thorns, row.ThornsBoss, row.ThornsPlayer});
}

const SupporterMaster* GoCharacterSupporter::SupporterRow() const { return _cachedData->Master().get(); }

Handle<HpGaugeBar> GoCharacterSupporter::CreateHpBar(Ref<DataCharacter> data) {
  auto overlay = BattleManager::Instance()->Overlay();
  if (!overlay) return nullptr;
  auto bar = overlay->SpawnHeroHp(AsGaugeOwner());
  bar->HideLevel();
  return bar;
}

void GoCharacterSupporter::ReleaseHpBar() { SetVisibleHpBar(false); }

// The base is named here because a plain call would reach the override, which merely hides the
// bar.
void GoCharacterSupporter::ReleaseForDestroy() { GoCharacterBase::ReleaseHpBar(); }

void GoCharacterSupporter::UpdateMaster(Handle<GoCharacterHero> hero) {
  _cachedData->SetMaster(AttackLentBy(*hero), hero->DataHero()->Hp());
  // The order matters: the status takes its figures from the data that SetMaster has just filled.
  Status()->Update(_cachedData);
  RenewAttack();
  // In other modes the shots keep the attack type they have.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::SupporterHeroAttackMode) != 1) return;
  _damageParamForShoot->SetHeroAttackType(_habits.UsesSkillAttack ? E_HeroAttackType::Skill : E_HeroAttackType::Normal);
}

void GoCharacterSupporter::OnBound(GoCharacterHero& hero) {
  if (!IsDie()) Status()->SetHp(_cachedData->Hp());  // or it would fight on as a corpse
  // The hero's tag replaces the one set in InitializeAsync, so a supporter carries the tag of the
  // side it fights for.
  GetNode().SetTag(hero.GetNode().Tag());
  if (MyTeam() != E_Team::Player && HpBar()) HpBar()->GetNode().Get<HeroHpBar>()->MarkOpponent();
}

void GoCharacterSupporter::OnShootEvent(Handle<Node> bone) {
  // A reserved heal goes before a reserved time effect, and either one takes the place of the
  // ordinary shot.
  if (!ExecuteReserveHeal() && !ExecuteReserveTimeEffect()) GoCharacterCompanion::OnShootEvent(bone);
}

float GoCharacterSupporter::RecoveryHpTime() const {
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::RecoveryHpTimeSupporter);
}

void GoCharacterSupporter::ApplyRecveryHp() { CharacterTexts::ShowRecovery(*this, Status()->HealRecoveryHp()); }

void GoCharacterSupporter::SetThorns(int32_t thorns, int32_t boss, int32_t player) {
  auto& row = *_cachedData->Master();
  // The sum starts from the row, not from the last call, so repeated calls don't pile up. A row
  // with a share of 200 and a boss factor of 1200, called with 100 and 1500, gives 300 and 1500.
  UseThorns({thorns + row.Thorns, std::max(row.ThornsBoss, boss), std::max(row.ThornsPlayer, player)});
}

void GoCharacterSupporter::UseThorns(Thorns thorns) {
  // One member holds the subscription, so new thorns take the place of the old and a hit isn't
  // answered twice.
  _disposeThorns = OnDamage().Subscribe(this, [this, thorns](const DamageInfo& hit) { ThrowBack(hit, thorns); });
}

void GoCharacterSupporter::ThrowBack(const DamageInfo& hit, Thorns thorns) {
  // A hit without an executor, or from a node that is no character, leaves this null and throws
  // nothing back.
  auto attacker = hit.Executor ? hit.Executor->Get<GoCharacterBase>() : nullptr;
  // What a foe has put on a friend goes off there, and the last arrow of an archer may outlive it.
  if (!attacker || !BattleUtil::IsTargetTeam(MyTeam(), attacker->MyTeam()) || attacker->IsDie()) return;
  // The share is multiplied by at most one factor. With a share of 300 and a boss factor of 1500,
  // the rate against a boss is 0.3 * 1.5 = 0.45, applied to the damage of the hit.
  float rate = DataCharacterExtension::ConvertIntToRate(thorns.Share);
  auto monster = As<DataCharacterEnemy>(attacker->Data());
  // A factor of 0 means that none is set; multiplying by it would wipe out the damage.
  if (As<DataCharacterHero>(attacker->Data()) && thorns.Player != 0) {
    rate *= DataCharacterExtension::ConvertIntToRate(thorns.Player);
  } else if (monster && monster->Grade() == E_EnemyGrade::Boss && thorns.Boss > 0) {
    rate *= DataCharacterExtension::ConvertIntToRate(thorns.Boss);
  }

  bool isSkill = GlobalConfigMaster::GetInt(E_GlobalConfig::ThornsHitAttackType) == 1;
  auto damage = New<DamageParameter>(isSkill ? E_DamageType::AttackSkill : E_DamageType::AttackNormal, hit.Damage,
                                     &GetNode(), rate, DamageParameter::DamageCalculateType::Normal);
  damage->SetHeroAttackType(isSkill ? E_HeroAttackType::Skill : E_HeroAttackType::Normal);
  // Read before the damage is dealt, since that may kill the attacker, and the effect belongs
  // where it stood.
  Vec3 center = attacker->GetPosition(E_CharacterPosition::Center);
  CreditMaster(attacker->DamageByManual(damage));
  auto effect = GlobalConfigMaster::GetString(E_GlobalConfig::ThornsHitEffect);
  BattleManager::Instance()->Util()->CreateEffectAsync(effect, center, 2, nullptr, 1).Forget();
}

void GoCharacterSupporter::Tick(float seconds) {
  GoCharacterCompanion::Tick(seconds);
  // A revive time of 0 or less means that it stays down unless ReviveAsync is called from
  // elsewhere.
  if (!IsDie() || _cachedData->ReviveTime() <= 0) return;
  _curReviveCool += seconds;
  if (_curReviveCool >= float(_cachedData->ReviveTime())) ReviveAsync().Forget();
}

Task<> GoCharacterSupporter::ReviveAsync() {
  // Cleared first, so the next fall counts from zero and the following Tick doesn't start a second
  // revival.
  _curReviveCool = 0;
  Rise(1);
  CollisionActivate();
  StartAI().Forget();
  if (_parentHero) PassTo(_parentHero);
  co_return;
}

void GoCharacterSupporter::ResumeLogic() {
  // During a walk the tree must stay silent, or both would steer the figure. The walk starts the
  // tree itself when it ends.
  if (!_coPathMove || !_coPathMove->IsRunning()) GoCharacterCompanion::ResumeLogic();
}

void GoCharacterSupporter::MoveTo(Vec3 position) { StartWalk(WalkTo(position)); }

void GoCharacterSupporter::MoveTo(Handle<GoCharacterBase> character) { StartWalk(Follow(character)); }

void GoCharacterSupporter::StartWalk(Routine walk) {
  if (Data()->MoveType() == E_MoveType::Fixed) return;  // who never arrives would never fight again
  // The former walk has to end before the new one starts; otherwise two routines would move the
  // figure in turn, and the older would wake the tree too early.
  if (_coPathMove) _coPathMove->Stop();
  StopLogic();
  Stop();
  _coPathMove = StartRoutine(std::move(walk));
}

Routine GoCharacterSupporter::WalkTo(Vec3 position) {
  auto path = New<AStarPathMoveHelper>(this, SupporterStopDistance, false, E_PathGraphType::Default);
  path->SetTargetPosition(position);
  while (!path->IsComplete() && !IsDie()) {
    // While it can't be controlled the routine just waits, and the path goes on from there
    // afterwards.
    if (!IsCantControlState()) {
      path->Update(1);
      Move(path->Direction(), 1, true, true);
    }
    co_await NextFrame();
  }
  Stop();
  StartAI().Forget();
}

Routine GoCharacterSupporter::Follow(Handle<GoCharacterBase> character) {
  auto path = New<AStarPathMoveHelper>(this, SupporterStopDistance, true, E_PathGraphType::Default);
  path->SetTarget(character);
  float limit = GlobalConfigMaster::GetFloat(E_GlobalConfig::MoveToPlayerStopTime);
  // Ends when the character is gone, the supporter has died, or the wait at its side has exceeded
  // the limit. Arriving alone doesn't end it, because the character may walk on.
  for (float waited = 0; character && !IsDie() && waited <= limit;) {
    bool isThere = path->IsComplete() || (!IsCantControlState() && path->Update(1));
    // Until a route has been found it stands still, as there is no direction to follow yet.
    if (isThere || !path->IsReady()) {
      Stop();
    } else {
      Move(path->Direction(), 1, true, true);
    }
    // The wait has to be unbroken. With a limit of 1 second, a character that stands for 0.6 and
    // then moves sets it back to 0.
    waited = isThere && !character->IsMoving() ? waited + BattleTime::GetDeltaTime(E_Team::Player) : 0;
    co_await NextFrame();
  }
  Stop();
  StartAI().Forget();
}
