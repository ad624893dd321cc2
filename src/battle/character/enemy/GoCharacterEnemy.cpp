/*
 * Carries an enemy's figure through its lives. FirstSetting notes what belongs to the figure
 * itself, InitializeAsync wipes the last fight and fits the figure to new data, and
 * StartLogicAsync loads the behaviour tree and sets it going. Update then steps the stagger, the
 * target and the damage flag. What belongs to one fight sits mostly in `_now`, which is replaced
 * as a whole, special skills included.
 */
#include "battle/character/enemy/GoCharacterEnemy.h"

#include <algorithm>

#include "base/App.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/effects/ShieldHp.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/LookAtTargetForCharacter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/HpGaugeBarOverlap.h"
#include "battle/view/overlay/ShieldGaugeBar.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySummon.h"
#include "engine/physics/Body.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/trees/TreeRunner.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemyMaster.h"

namespace {
constexpr float BossMass = 100, DamagedFlagSeconds = 1;
}

GoCharacterEnemy::GoCharacterEnemy() = default;
GoCharacterEnemy::~GoCharacterEnemy() = default;

void GoCharacterEnemy::FirstSetting() {
  GoCharacterBase::FirstSetting();
  _treeOwner = GetNode().Ensure<TreeRunner>();
  _customLookAtHeadTransform = GetNode().GetBelow<LookAtTargetForCharacter>(true);
  _characterModelingLocalPosition = CharacterModeling()->LocalPosition();
  _targetMark = GetNode().Child("Targeting");
  _ownShadow = _shadow;
  // A life as a boss overwrites the body's mass; from this copy a later, ordinary life gets it
  // back.
  _ownMass = Rigidbody()->Mass;
}

Task<> GoCharacterEnemy::InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) {
  _cachedDataEnemy = As<DataCharacterEnemy>(data);
  co_await GoCharacterBase::InitializeAsync(data, missileManager);
  GetNode().SetTag("Enemy");
  // Has to come before the shield and the skills are set up, because it throws both away.
  ForgetLastFight();

  auto& monster = *_cachedDataEnemy;
  if (monster.ShieldHp() > 0) {
    SetShield(monster.ShieldHp(), float(monster.ShieldRegenSpeed()),
              DataCharacterExtension::ConvertIntToTime(monster.Master()->ShieldRegenWaitTime), IsBoss());
  }
  MakeDamageParams();
  Rigidbody()->Mass = IsBoss() ? BossMass : _ownMass;
  TimeEffect()->CheckRegistCC(IsBoss());
  _look->KeepFace(IsBoss());
  co_await ChooseShadowAsync();

  // The damage parameters carry their own attack value, so a change of the status has to be passed
  // on to them.
  _disposeForInitialize.Add(Status()->OnUpdateAttack().Subscribe([this](int64_t attack) {
    _damageParamForShoot->UpdateAttack(attack);
    _motor->BodyDamage->UpdateAttack(attack);
  }));
  if (monster.IsCustomRemain()) Status()->SetHp(monster.RemainHp());  // a guard holds the gauge up from there
  // The skills come after the shield and the hit points from the data: a shield skill sets the
  // shield anew, and others measure by the status.
  for (auto& skill : monster.SpecialSkills()) EnemySpecialSkillHandler::Execute(skill, this);
  // Watched only now, so that setting the remaining hit points above doesn't reveal the gauge.
  WatchHealth();
  ResetReinforceColor();
  for (auto& attacker : CharacterRoot()->GetAllBelow<GoCollisionAttacker>())
    attacker->Initialize(_motor->BodyDamage, 0, TargetTagTest());
  // The gauge of an ordinary enemy stays hidden until its hit points or its shield change; see
  // RevealHpBar.
  if (!IsBoss()) HideHpBar();
}

void GoCharacterEnemy::ForgetLastFight() {
  _now = {};
  _shield = nullptr;
  _shieldGaugeBar = nullptr;
  _subjectDeathBegun.Close();
  _disposeShoot.Dispose();
  _disposeSummon.Dispose();
  _treeOwner->SetTree(nullptr);
  StopShake();
  UnTargeting();
  if (_customLookAtHeadTransform) _customLookAtHeadTransform->Initialize(this);
}

void GoCharacterEnemy::Hold(Ref<EnemySpecialSkillHandler> skill) { _now.SpecialSkills.push_back(std::move(skill)); }
// Some handlers undo their work in their destructors, such as the lock on tag skills or the ring
// of circling things, so letting go of them here is what ends it.
void GoCharacterEnemy::LeaveField() { _now.SpecialSkills.clear(); }

void GoCharacterEnemy::WatchHealth() {
  _disposeForInitialize.Add(OnDieBefore().Subscribe([this](auto&&) { _subjectDeathBegun.Send(); }));
  _disposeForInitialize.Add(Status()->OnDie().Subscribe([this] { Collapse(); }));
  // Without an overlay the death is still watched, but no damage text or gauge is.
  if (!BattleManager::Instance()->Overlay()) return;
  _disposeForInitialize.Add(OnDamage().Subscribe([this](const DamageInfo& hit) { ShowDamageText(hit); }));
  _disposeForInitialize.Add(Status()->OnUpdateHp().Subscribe([this](auto&&) {
    if (!IsDie()) RevealHpBar();
  }));
}

// Needs the data that InitializeAsync sets.
bool GoCharacterEnemy::IsBoss() const { return _cachedDataEnemy->Grade() == E_EnemyGrade::Boss; }
bool GoCharacterEnemy::IsMonsterType(E_MonsterType type) const {
  return _cachedDataEnemy->MonsterTypes().Contains(type);
}

// `All` in the list matches every monster, while an empty list matches none.
bool GoCharacterEnemy::IsMonsterType(const List<E_MonsterType>& types) const {
  return std::ranges::any_of(types.Items(),
                             [this](auto type) { return type == E_MonsterType::All || IsMonsterType(type); });
}

Task<> GoCharacterEnemy::StartLogicAsync() {
  if (IsDie() || _treeOwner->IsRunning()) co_return;
  _now.CurrentSkill = GetSkill(1);
  _disposeShoot =
      Animation()->OnShootEvent().Subscribe([this](int32_t index, Handle<Node> bone) { OnShootEvent(index, bone); });
  _disposeSummon = Animation()->OnSummonStart().Subscribe([this] {
    if (auto& summon = _cachedDataEnemy->Summon()) PlayEffect(summon->SpawnEffectSelfStart());
  });

  // While the tree loads, the figure may die or begin another life, and a tree meant for the old
  // one must not be set on it.
  int32_t life = LifeNumber();
  auto tree = co_await App::Loader()->LoadAsync<BehaviourTree>("BehaviourTree/" + _cachedDataEnemy->AI());
  if (!IsStillIn(life) || IsDie()) co_return;
  _treeOwner->SetTree(tree);
  // An enemy that can't decide at this moment gets its tree but doesn't start it; ResumeLogic can
  // do so later.
  if (CanDecide()) _treeOwner->StartTree();
  ApplyAttackSpeed(Status()->AtkSpeed());
  // Who comes too late for this signal asks IsStartAI instead, as the chain skill does.
  _subjectOnStartAI.Send();
  CreateDamageTextPosition();
  _now.IsStartAI = true;
}

void GoCharacterEnemy::PauseLogic() {
  _treeOwner->PauseTree();
  _now.Stagger.End();  // or it would end the pause, too
  Idle();
}

void GoCharacterEnemy::ResumeLogic() {
  // After ReleaseForSceneMove this no longer starts the tree, until a new fight resets `_now`.
  if (!_now.IsReleased && CanDecide() && GetNode().IsActive()) _treeOwner->StartTree();
}

void GoCharacterEnemy::StopLogic() {
  GoCharacterBase::StopLogic();
  _treeOwner->StopTree();
  GoCharacterBase::Clear();
}

// The tree is stopped here, not just paused, so ShowForSystem goes through the whole of
// StartLogicAsync again.
void GoCharacterEnemy::HideForSystem() {
  Idle();
  StopLogic();
  HideHpBar();
  GetNode().SetActive(false);
}

void GoCharacterEnemy::ShowForSystem() {
  GetNode().SetActive(true);
  ShowHpBar();
  StartLogicAsync().Forget();
}

void GoCharacterEnemy::ReleaseForSceneMove() {
  Animation()->ReleaseAnimation();
  _now.IsReleased = true;
}

void GoCharacterEnemy::Update() {
  GoCharacterBase::Update();
  if (!Status() || IsDie()) return;

  float seconds = BattleTime::DeltaTimeEnemy();
  // Read before the step: in the frame in which a hold ends no new target is sought yet, only in
  // the next one.
  bool wasStopped = _now.Stagger.IsStopped();
  // A tree that isn't paused is left alone when the hold ends.
  if (_now.Stagger.Step(seconds) && _treeOwner->IsPaused()) _treeOwner->StartTree();
  // A target is kept until it is gone or dead, so the search doesn't run each frame while the hero
  // lives.
  if (!wasStopped && (!_target || _target->IsDie())) {
    auto& battle = BattleManager::Instance();
    if (battle && battle->PlayerManager()) _target = battle->Util()->GetTargetForAI(E_TargetForAI::Player, this);
  }
  // The time is added only while the flag is set. Once it passes DamagedFlagSeconds, 1 second, the
  // flag falls.
  if (IsDamagedForAI() && (_now.SinceDamage += seconds) > DamagedFlagSeconds) SetIsDamagedForAI(false);
}

void GoCharacterEnemy::Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  GoCharacterBase::Move(direction, power, lookDirection, isMoveAnimation);
  _now.IgnoreStopByDamageForAttack = true;
}

float GoCharacterEnemy::LookAtRotationSpeed() const { return float(_cachedDataEnemy->Master()->RotationSpeed); }
bool GoCharacterEnemy::CheckOutBound() const { return _treeOwner->IsRunning() && !_treeOwner->IsPaused(); }

// Returns null without an overlay, which is why the methods below test HpBar() before they use it.
Handle<HpGaugeBar> GoCharacterEnemy::CreateHpBar(Ref<DataCharacter>) {
  auto& overlay = BattleManager::Instance()->Overlay();
  auto bar = overlay ? overlay->SpawnEnemyHp(AsGaugeOwner()) : nullptr;
  if (bar && IsBoss()) bar->SetLastSibling();
  return bar;
}

// Called at each change of hit points or shield, so a bar that is already shown is left as it is.
// The bar of an inactive enemy stays hidden.
void GoCharacterEnemy::RevealHpBar() {
  if (HpBar() && !HpBar()->GetNode().IsSelfActive() && IsActive()) ShowHpBar();
}

void GoCharacterEnemy::SetNoDie(int32_t divisionCount) {
  Status()->SetNoDieMode();
  if (HpBar()) HpBar()->HideInfoText();
  SetHpDivisionCount(divisionCount);
}

// Does nothing for a bar without layers, or where there is no bar.
void GoCharacterEnemy::SetHpDivisionCount(int32_t count) {
  auto layered = dynamic_cast<HpGaugeBarOverlap2*>(HpBar().get());
  if (!layered) return;
  layered->SetDivisionCount(count);
  Status()->UpdateHp();  // it may have come with less than all
}

// May run twice in one life, first for the data's shield and then for a shield skill. The second
// call refills the same object with its own values and keeps the gauge, so the subscriptions
// aren't doubled. A shield of 0 gets no gauge.
void GoCharacterEnemy::SetShield(int64_t hp, float regenSpeed, float regenWaitTime, bool isBoss) {
  if (!_shield) _shield = New<::ShieldHp>(this);
  _shield->Initialize(hp, regenSpeed, regenWaitTime);
  _shield->Start();
  if (hp > 0 && !_shieldGaugeBar && HpBar()) ShowShieldGauge(isBoss);
}

// False for an enemy that never had a shield; true once less than one point of it is left.
bool GoCharacterEnemy::IsShieldDown() const { return _shield && _shield->Current() < 1; }

bool GoCharacterEnemy::WouldDieOf(int64_t damage) const {
  // The shield takes its part first: of 120 damage against a shield of 50, 70 count against the
  // hit points. Of 30, -20 do, a negative number.
  return GoCharacterBase::WouldDieOf(_shield ? damage - _shield->Current() : damage);
}

void GoCharacterEnemy::ShowShieldGauge(bool isBoss) {
  auto gauge = _shieldGaugeBar = BattleManager::Instance()->Overlay()->SpawnSheildHp(HpBar()->GetNode(), isBoss);
  // Takes whatever arguments come, since the breaking of the shield and the death both use it.
  auto hide = [gauge](auto&&...) { gauge->GetNode().SetActive(false); };
  // A hit that the shield swallows may leave the hit points unchanged, so the bar has to be
  // revealed from here as well. At a rate of 1 the shield is full and the growing ends.
  _disposeForInitialize.Add(_shield->OnUpdateHp().Subscribe(gauge.get(), [this, gauge](float rate) {
    gauge->UpdateGauge(rate);
    if (rate >= 1) gauge->HideGrowAnimation();
    RevealHpBar();
  }));
  _disposeForInitialize.Add(_shield->OnRegen().Subscribe(gauge.get(), [gauge] { gauge->ShowGrowAnimation(); }));
  _disposeForInitialize.Add(_shield->OnDamage().Subscribe(gauge.get(), [gauge] { gauge->HideGrowAnimation(); }));
  _disposeForInitialize.Add(_shield->OnBreakShield().Subscribe(gauge.get(), hide));
  _disposeForInitialize.Add(OnDieBefore().Subscribe(gauge.get(), hide));
}
