/*
 * Builds a hero from the parts that it owns and keeps them in step. The constructor makes the
 * parts that need nothing but the hero; InitializeAsync then makes those that need its data and
 * subscribes the handlers. From then on KeepUp runs every frame, events bring in changes of
 * equipment, pets and weapon, and calls to dash or cast are handed straight to a part. The shared
 * _mode decides what a frame does.
 */
#include "battle/character/hero/GoCharacterHero.h"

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
#include "battle/root/BattleSound.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/GoTargeting.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/trees/TreeRunner.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/HeroMaster.h"

// The parts get the hero while it is still being built: they may keep the pointer, but members
// declared after them, such as _mode and the streams, aren't initialised yet.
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
  // _dataHero marks a hero as set up. A second run would subscribe the handlers twice, so that one
  // weapon kill, say, would be sent twice.
  if (_dataHero) throw std::logic_error("A hero is set up only once.");
  co_await SetAI("Player/HeroTest");
  _dataHero = As<DataCharacterHero>(dataCharacter);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, missileManager);
  // This reads the attack speed from _statusHero, which only CreateStatusManager fills, so it
  // can't come before the base's set-up.
  co_await TakeMotionsOfAsync(_dataHero->DataEquipWeapon());

  _look->SetRestingRim(2.5f, {});
  _treeOwner = GetNode().Ensure<TreeRunner>();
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
  // KeepUp shows the target mark, so its first frame has to come after MakeTargetMarkAsync.
  EveryFrame().Subscribe(this, [this] { KeepUp(); });
  // What goes into _growth ends with IgnoreEventForBossStage: the hero then no longer follows
  // changes of equipment, pets or weapon. Death and damage are kept in _disposeForInitialize, so
  // that call doesn't end them.
  _growth.Add(_dataHero->OnUpdateStatus().Subscribe(this, [this] { _statusHero->UpdateHp(); }));
  _growth.Add(BattleManager::Instance()->OnUpgradeCharacterGrowLevel().Subscribe(
      this, [this](int32_t) { _heroSkillManager->AddSkillsOfGrowth(); }));
  _statusHero->SetRescue([this] { return OutlivesTheBeaten(); });
  _disposeForInitialize.Add(_statusHero->OnDie().Subscribe(this, [this] { Fall(); }));
  _control->SetMark(GetNode().Child("ControlMark"));
  _growth.Add(_dataHero->OnWeaponChange().Subscribe(
      this, [this](Ref<DataEquipWeapon> weapon) { return ChangeWeaponAsync(weapon); }));
  ShowWeaponMotions();
  StandOut();
  _disposeForInitialize.Add(
      OnDamage().Subscribe(this, [this](const DamageInfo& hit) { CharacterTexts::ShowDamage(*this, hit); }));
}

// Keeps the status in its own type as well as returning it. It is stored before Init, which is
// handed the hero and may ask for it.
Ref<CharacterStatus> GoCharacterHero::CreateStatusManager(Ref<DataCharacter> dataCharacter) {
  _statusHero = New<CharacterStatusHero>();
  _statusHero->Init(dataCharacter, this);
  return _statusHero;
}

// What the removed item or pet gave goes before the new one's skills come, so FollowPicks works on
// the final set. The damage per second begins again, since the old figure belongs to other skills.
// A new random ability changes neither source and needs FollowPicks alone.
void GoCharacterHero::FollowSkillSources() {
  _growth.Add(_dataHero->OnEquipChange().Subscribe(this, [this](Ref<DataEquip> removed, Ref<DataEquip> added) {
    _heroSkillManager->RemoveSkillByEquip(removed);
    _heroSkillManager->AddSkillByEquip(added);
    _heroSkillManager->FollowPicks();
    _meter->ResetDps();
  }));
  _growth.Add(
      _dataHero->OnPetChange().Subscribe(this, [this](Ref<DataCharacterPet> removed, Ref<DataCharacterPet> added) {
        _heroSkillManager->RemoveSkillByPet(removed);
        _heroSkillManager->AddSkillByPet(added);
        _heroSkillManager->FollowPicks();
        _meter->ResetDps();
      }));
  _growth.Add(_dataHero->OnAddRandomAbilty().Subscribe(this, [this](auto&&...) { _heroSkillManager->FollowPicks(); }));
  _growth.Add(_dataHero->OnLevelUp().Subscribe(this, [this] {
    HealByRate(DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(E_GlobalConfig::LevelUpHeal)));
  }));
}

// The mark is a copy of a cached prefab and hangs below the world root, not below the hero, so it
// doesn't vanish with him and OnDestroy has to remove it. It stays hidden until KeepUp finds a
// target.
Task<> GoCharacterHero::MakeTargetMarkAsync() {
  auto battle = BattleManager::Instance();
  auto mark = co_await battle->PrefabCache()->GetOrLoadAsync("Targeting");
  _targeting = mark->CopyTo(*battle->WorldRoot())->Get<GoTargeting>();
  ShowTargetMark(nullptr);
}

void GoCharacterHero::KeepUp() {
  _attack->KeepPace();
  // Comes before Target is read, so that when a fallen target is replaced, the mark and the tree
  // get the new one in the same frame.
  if (_mode == Mode::Fights) LiveTarget();
  auto target = Target();
  // Modes compare by their order: Halted is 2, so Fights at 3 up to Casts at 7 refresh the mark,
  // and below that it's left as it was.
  if (_mode > Mode::Halted) ShowTargetMark(target);
  if (target && _blackBoard) _blackBoard->Set("_target", Handle<Node>(&target->GetNode()));
  auto battle = BattleManager::Instance();
  if (!battle || battle->PlayerManager()->ControlHero() != this || IsPlayingSkill()) return;
  if (!Animation()->IsRun()) battle->Camera()->FocusOff();
  _control->TurnMark();
}

void GoCharacterHero::Fall() {
  SoundExtension::PlayBattleSe("se_hero_dead");
  StopLogic();
  // KeepUp leaves the mark alone once the hero is halted, so it has to be hidden here.
  ShowTargetMark(nullptr);
}

// Shooters are told of the new team one by one, the weapon's and those of the active skills.
// Before InitializeAsync there may be no weapon shooter yet.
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
  Guard([this] {
    Enter(Mode::Released);
    StopLogic();
  });
  // Setting up may not have got as far as the skills, while _meter exists since the constructor.
  if (_heroSkillManager) _heroSkillManager->ReleaseSkill();
  _meter->StopDps();
}

void GoCharacterHero::RemoveAllComponents() {
  _statusHero->Dispose();
  if (_weaponAttacher) _weaponAttacher->Destroy();
  Destroy();
}

// The hero can go before its set-up has ended, hence the tests.
void GoCharacterHero::OnDestroy() {
  if (_targeting) _targeting->GetNode().Destroy();
  if (_statusHero) _statusHero->Dispose();
  GoCharacterBase::OnDestroy();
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

Task<> GoCharacterHero::Dash(Vec3 targetposition, float speed) { return _dash->DashAsync(targetposition, speed); }
void GoCharacterHero::AutoDash() { _dash->StartAuto(); }
void GoCharacterHero::StopAutoDash() { _dash->StopAuto(); }

Handle<IHeroController> GoCharacterHero::Controller() const { return _control->Controller(); }

Task<> GoCharacterHero::SkillAsync(Ref<DataHeroActiveSkill> skill) { return _casting->SkillAsync(skill); }
void GoCharacterHero::ActiveSkillTouchUp(const Ref<DataHeroActiveSkill>& skill) { _casting->TouchUp(*skill); }
void GoCharacterHero::ForceStopActiveSkill() { _casting->Break(); }
bool GoCharacterHero::IsPlayingSkill() const { return _casting->IsPlaying(); }

void GoCharacterHero::ChangeActiveSkillMissileScript(int32_t id, std::string script, int32_t damage,
                                                     E_HeroAttackType attackType, bool noMotion) {
  _casting->AddMissileChange({id, std::move(script), damage, attackType, noMotion});
}

void GoCharacterHero::ClearChangeActiveSkillMissileScript(int32_t id, const std::string& script) {
  _casting->RemoveMissileChange(id, script);
}

// This and the four getters below it read _statusHero untested, so they can't be asked before
// CreateStatusManager has run.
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
