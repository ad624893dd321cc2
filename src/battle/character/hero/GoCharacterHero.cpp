#include "battle/character/hero/GoCharacterHero.h"

#include "base/App.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "battle/character/hero/HeroAttack.h"
#include "battle/character/hero/HeroCasting.h"
#include "battle/character/hero/HeroControl.h"
#include "battle/character/hero/HeroDamageMeter.h"
#include "battle/character/hero/HeroDash.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/GoTargeting.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/trees/TreeRunner.h"
#include "framework/assets/IAssetLoader.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/hero/HeroMaster.h"

namespace {

Task<Ref<BehaviourTree>> LoadHeroTreeAsync(std::string name) {
  return App::Loader()->LoadAsync<BehaviourTree>("BehaviourTree/" + name);
}

}  // namespace

GoCharacterHero::GoCharacterHero()
    : _attack(New<HeroAttack>(this)),
      _dash(New<HeroDash>(this)),
      _casting(New<HeroCasting>(this)),
      _control(New<HeroControl>(this)),
      _meter(New<HeroDamageMeter>(this)) {}

GoCharacterHero::~GoCharacterHero() = default;

Ref<DataCharacterHero> GoCharacterHero::DataHero() const { return _dataHero; }

std::string GoCharacterHero::ToString() const {
  return Format("{0} : {1}\n", _dataHero->HeroId(), _dataHero->Prefab()) + _statusHero->ToString();
}

Task<> GoCharacterHero::InitializeAsync(Ref<DataCharacter> dataCharacter, Handle<MissileManager> missileManager) {
  _releaseForSceneMove = false;
  co_await SetAI("Player/HeroTest");
  _dataHero = As<DataCharacterHero>(dataCharacter);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, missileManager);
  co_await TakeMotionsOfAsync(_dataHero->DataEquipWeapon());

  _look->SetRestingRim(2.5f, {});
  _treeOwner = GetNode().Ensure<TreeRunner>();
  StopTree();
  if (!_cooltimeManager) _cooltimeManager = New<CooltimeManager>();
  _cooltimeManager->Initialize(_myTeam, _dataHero->ActiveSkills(), _statusHero);
  _weaponAttacher = GetNode().Add<CharacterWeaponAttacher>();
  _heroSkillManager = New<::HeroSkillManager>(this);
  FollowSkillSources();
  MissileShooter()->OnKillEnemy().Subscribe(
      this, [this](Handle<GoCharacterBase> victim) { SendKill(_subjectKillByWeapon, victim); });

  co_await MakeTargetMarkAsync();
  co_await _weaponAttacher->InitialzeAsync(_dataHero->DataEquipWeapon(), CharacterRoot());
  _attack->RegistAnimationEvent();
  EveryFrame().Subscribe(this, [this] { KeepUp(); });
  BattleManager::Instance()->OnSelectRandomAbility().Subscribe(this, [this](auto&&...) {
    if (!_ignoreEvent) _statusHero->UpdateHp();
  });
  BattleManager::Instance()->OnUpgradeCharacterGrowLevel().Subscribe(this, [this](int32_t) {
    if (!_ignoreEvent) _heroSkillManager->AddSkillsOfGrowth();
  });
  _disposeForInitialize.Add(_statusHero->OnDie().Subscribe(this, [this] { Fall(); }));
  _control->SetMark(GetNode().Child("ControlMark"));
  _dataHero->OnWeaponChange().Subscribe(this, [this](Ref<DataEquipWeapon> weapon) {
    if (!_ignoreEvent) ChangeWeaponAsync(weapon).Forget();
  });
  ShowWeaponMotions();
  StandOut();
  _disposeForInitialize.Add(
      OnDamage().Subscribe(this, [this](const DamageInfo& hit) { CharacterTexts::ShowDamage(*this, hit); }));
}

Ref<CharacterStatus> GoCharacterHero::CreateStatusManager(Ref<DataCharacter> dataCharacter) {
  _statusHero = New<CharacterStatusHero>();
  _statusHero->Init(dataCharacter, this);
  return _statusHero;
}

void GoCharacterHero::FollowSkillSources() {
  _dataHero->OnEquipChange().Subscribe(this, [this](Ref<DataEquip> removed, Ref<DataEquip> added) {
    if (_ignoreEvent) return;
    _heroSkillManager->RemoveSkillByEquip(removed);
    _heroSkillManager->AddSkillByEquip(added);
    _meter->ResetDps();
  });
  _dataHero->OnPetChange().Subscribe(this, [this](Ref<DataCharacterPet> removed, Ref<DataCharacterPet> added) {
    if (_ignoreEvent) return;
    _heroSkillManager->RemoveSkillByPet(removed);
    _heroSkillManager->AddSkillByPet(added);
    _meter->ResetDps();
  });
  _dataHero->OnAddRandomAbilty().Subscribe(this,
                                           [this](Ref<DataCharacterAbility> added, Ref<DataCharacterAbility> replaced) {
                                             if (_ignoreEvent) return;
                                             _heroSkillManager->RemoveSkillByRandomAbility(replaced);
                                             _heroSkillManager->AddSkillByRandomAbility(added);
                                           });
  _dataHero->OnLevelUp().Subscribe(this, [this] {
    if (_ignoreEvent) return;
    HealByRate(DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(E_GlobalConfig::LevelUpHeal, 100)));
  });
}

Task<> GoCharacterHero::MakeTargetMarkAsync() {
  auto battle = BattleManager::Instance();
  auto mark = co_await battle->PrefabCache()->GetOrLoadAsync("Targeting");
  _targeting = mark->CopyTo(*battle->WorldRoot())->Get<GoTargeting>();
  ShowTargetMark(nullptr);
}

void GoCharacterHero::KeepUp() {
  _attack->KeepPace();
  auto target = Target();
  if (target && _blackBoard) _blackBoard->Set("_target", Handle<Node>(&target->GetNode()));
  auto battle = BattleManager::Instance();
  if (!battle || battle->PlayerManager()->ControlHero() != this || IsPlayingSkill()) return;
  if (!Animation()->IsRun()) battle->Camera()->FocusOff();
  _control->TurnMark();
}

void GoCharacterHero::Fall() {
  StopLogic();
  ShowTargetMark(nullptr);
  _attack->StopRetargeting();
  _attack->StopAutoAttack();
  _control->StopListening();
}

void GoCharacterHero::SetMyTeam(E_Team team) {
  _myTeam = team;
  if (MissileShooter()) MissileShooter()->SetTeam(team);
  for (auto& shooter : ActiveSkillShooters()) shooter->SetTeam(team);
}

void GoCharacterHero::UpdateActiveSkills() { _cooltimeManager->UpdateSkills(_dataHero->ActiveSkills()); }

void GoCharacterHero::ApplyMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus) {
  _dataHero->ApplyMonsterDamageBonus(bonus);
}

void GoCharacterHero::RemoveMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus) {
  _dataHero->RemoveMonsterDamageBonus(bonus);
}

void GoCharacterHero::ReleaseForSceneMove() {
  _releaseForSceneMove = true;
  Guard([this] { StopLogic(); });
  if (_heroSkillManager) _heroSkillManager->ReleaseSkill();
  _attack->StopRetargeting();
  _control->StopListening();
  _meter->StopDps();
  StopAutoDash();
}

void GoCharacterHero::RemoveAllComponents() {
  _statusHero->Dispose();
  if (_weaponAttacher) _weaponAttacher->Destroy();
  Destroy();
}

void GoCharacterHero::OnDestroy() {
  if (_targeting) _targeting->GetNode().Destroy();
  if (_statusHero) _statusHero->Dispose();
  GoCharacterBase::OnDestroy();
}

Task<> GoCharacterHero::SetAI(std::string ai) { _attack->SetTree(co_await LoadHeroTreeAsync(ai)); }

Task<> GoCharacterHero::StartSupportAI() {
  if (!_aiTreeAsset) _aiTreeAsset = co_await LoadHeroTreeAsync("Player/HeroAI");
  RunTree(_aiTreeAsset);
}

void GoCharacterHero::StopFollowAI() { StopTree(); }

void GoCharacterHero::RunTree(const Ref<BehaviourTree>& tree) {
  if (_treeOwner->Tree() != tree) _treeOwner->SetTree(tree);
  _treeOwner->StartTree();
}

void GoCharacterHero::StopTree() { _treeOwner->StopTree(); }

Task<> GoCharacterHero::StartLogicAsync() {
  _attack->StartFighting();
  co_return;
}

void GoCharacterHero::PauseLogic() {
  GoCharacterBase::PauseLogic();
  _treeOwner->PauseTree();
}

void GoCharacterHero::ResumeLogic() {
  GoCharacterBase::ResumeLogic();
  if (IsDie()) {
    _treeOwner->StartTree();
  } else {
    _attack->Restart();
  }
}

void GoCharacterHero::StopLogic() {
  GoCharacterBase::StopLogic();
  StopTree();
  StopAllCoroutineByLark();
}

void GoCharacterHero::StopAllCoroutineByLark() {
  _dash->Cancel();
  _control->StopPathMove();
  Clear();
}

void GoCharacterHero::Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  if (IsDie() || IsCantControlState()) return;
  GoCharacterBase::Move(direction, power, lookDirection, isMoveAnimation);
  _subjectMove.Send();
}

void GoCharacterHero::SetMoveAnimationSpeed(float speedRate, float power) {
  Animation()->SetMoveSpeed(speedRate);
  Animation()->Run(2);
}

void GoCharacterHero::Stop() {
  GoCharacterBase::Stop();
  if (!_treeOwner->IsRunning()) _attack->StopRetargeting();  // its own tree halts it after each walk
}

Task<> GoCharacterHero::Dash(Vec3 targetposition, float speed) { return _dash->DashAsync(targetposition, speed); }
bool GoCharacterHero::IsDash() const { return _dash->IsRunning(); }
void GoCharacterHero::AutoDash() { _dash->StartAuto(); }
void GoCharacterHero::StopAutoDash() { _dash->StopAuto(); }

void GoCharacterHero::ControlOn(Handle<IHeroController> controller) { _control->On(controller); }
void GoCharacterHero::ControlOff() { _control->Off(); }
bool GoCharacterHero::IsControlOff() const { return _control->IsTakenAway(); }
Handle<IHeroController> GoCharacterHero::Controller() const { return _control->Controller(); }

Task<> GoCharacterHero::SkillAsync(Ref<DataHeroActiveSkill> skill) { return _casting->SkillAsync(skill); }
void GoCharacterHero::ActiveSkillTouchUp(const Ref<DataHeroActiveSkill>&) { _casting->TouchUp(); }
void GoCharacterHero::ForceStopActiveSkill() { _casting->StopAndForget(); }
bool GoCharacterHero::IsPlayingSkill() const { return _casting->IsPlaying(); }

void GoCharacterHero::ChangeActiveSkillMissileScript(int32_t id, std::string script, int32_t damage,
                                                     E_HeroAttackType attackType, bool noMotion) {
  _casting->SetMissileChange(id, {std::move(script), damage, attackType, noMotion});
}

void GoCharacterHero::ClearChangeActiveSkillMissileScript(int32_t id) { _casting->ClearMissileChange(id); }

int32_t GoCharacterHero::GetSkillPropertyUp(SkillPropertyId property) const {
  return _statusHero->GetSkillPropertyUp(property);
}

int32_t GoCharacterHero::GetSamePropertyUp(SkillPropertyId property) const {
  return _statusHero->GetSamePropertyUp(property);
}

int32_t GoCharacterHero::GetSkillPropertyCooltimeReduce(SkillPropertyId property) const {
  return _statusHero->GetSkillPropertyCooltimeReduce(property);
}

int32_t GoCharacterHero::GetRandomSkillPowerUp(int32_t group) const {
  return _statusHero->GetRandomSkillPowerUp(group);
}

int32_t GoCharacterHero::GetRandomSkillCooltimeReduce(int32_t group) const {
  return _statusHero->GetRandomSkillCooltimeReduce(group);
}
