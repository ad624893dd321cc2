/*
 * Sets up a battle's field, starts it and clears it away again. The managers are built first, then
 * the stage and its hero, since the later steps read what the earlier ones stored in the
 * BattleManager. WireStage ties the rules to a stage room, and its subscriptions share one
 * disposable holder that is emptied on the next wiring or at release. Leaving goes through one of
 * two release paths: one clears the whole field, the other keeps the player's characters.
 */
#include "battle/root/BattleField.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "battle/character/effects/OverlapAttackManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/skills/MissileSkillCooltimeManager.h"
#include "battle/root/BattleLayers.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleEventCollector.h"
#include "battle/rules/BattleLogManager.h"
#include "battle/rules/BattleTally.h"
#include "battle/rules/BuffAdsManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/input/InputSources.h"
#include "battle/view/input/TouchController.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"

Task<> BattleField::MakeManagersAsync(Ref<SceneParam> param, Ref<BattleUtil> util, Handle<BattleCamera> camera,
                                      Handle<Node> root, Handle<EventTriggerHandler> touchArea) {
  Ref<BattleManager> battle(&*_battle);
  // The instance is set before any manager below is built, so code that looks up the current
  // battle during set-up finds this one.
  BattleManager::_instance = battle;
  battle->Open(param);
  BattleLayers::SetMeetings();
  battle->_util = util;
  battle->_camera = camera;
  battle->_dataWorld = param->DataWorld;
  battle->_isBossRushMode = param->IsBossRushMode;
  battle->Clock().SetRemainTimeForBossRush(float(param->AscendTime));
  // A collector or log that came with the param is kept, so its records can run on across scenes.
  // After these two lines both exist, and Start relies on that.
  if (!param->BattleEventCollector) param->BattleEventCollector = New<BattleEventCollector>();
  if (!param->BattleLog) param->BattleLog = New<BattleLogManager>();

  // The order below follows the constructors: the cache goes into the missile manager, and both go
  // into the enemy and neutral managers. The _mono behaviour must likewise exist before the time
  // scale controller.
  auto cache = battle->_prefabCache = New<BattlePrefabCache>(*root);
  battle->_mono = Node::Create("BattleMono")->Add<PlainBehaviour>();
  auto missiles = battle->_missileManager = New<MissileManager>(cache);
  battle->_enemyManager = New<EnemyManager>(cache, missiles);
  battle->_neutralManager = New<NeutralManager>(cache, missiles);
  battle->_waringGuide = New<WarningAttackGuideManager>(cache);
  battle->_fieldDrop = New<FieldDropManager>();
  battle->_effectPool = New<SimplePool>("EffectPool");
  battle->_otherPool = New<SimplePool>("OtherPool");
  battle->_overlapAttackManager = New<OverlapAttackManager>();
  battle->_missileSkillCooltimeManager = New<MissileSkillCooltimeManager>();
  battle->_timeScale = New<BattleTimeScaleController>(battle->_mono);
  battle->_buffManager = New<BuffAdsManager>();
  battle->_activeSkills = New<ActiveSkillRow>();

  co_await missiles->InitializeAsync();

  auto touch = New<TouchController>(Vec2(1080, 1920), 200.0f, New<InputTouch>());
  touch->SetDefendencyUI(touchArea);
  battle->_controller = touch;
  // Comes after the missile manager has finished loading and the controller has its touch area,
  // because the players are given both.
  battle->_playerManager =
      New<PlayerManager>(battle, battle->_missileManager, param->SelectHeroSkills, battle->_controller);
  // Last, as it receives the battle itself and by now the managers made here are in place.
  battle->_buffManager->Initialize(*battle);
}

// Needs MakeManagersAsync to have finished, as the stage is built from its player, enemy and
// neutral managers. The waits run one after another, so each step finds the one before it
// complete.
Task<> BattleField::MakeStageAsync() {
  Ref<BattleManager> battle(&*_battle);
  auto param = battle->SceneParam();
  auto world = battle->DataWorld();
  co_await battle->_overlapAttackManager->InitializeAsync(battle->_prefabCache);
  battle->_stage = New<StageManager>(battle->_playerManager, battle->_enemyManager, battle->_neutralManager,
                                     param->SelectHeroSkills);
  battle->_missileSkillCooltimeManager->Initialize(&battle->_mono->GetNode());

  co_await battle->_fieldDrop->InitializeAsync(world->HealDropProb(), world);
  // Only a normal stage without a boss takes the second branch. A normal boss stage takes the
  // first, and so does any other world type, such as a raid.
  if (world->WorldType() != E_WorldType::Normal || world->IsBossStage()) {
    battle->_fieldDrop->MoveToPlayerCoinTreasure();
  } else {
    battle->_fieldDrop->MoveToPlayer();
  }
  // The tally subscribes before the stage is created, so it doesn't miss what is raised during
  // creation.
  battle->Tally().WatchBattle();

  // A param with PvpData builds the stage from it, and the break save is then not passed on.
  if (param->PvpData) {
    co_await battle->_stage->CreateStage(world, param->PvpData);
  } else {
    co_await battle->_stage->CreateStage(world, param->BreakSaveData);
  }
  // The hero needs the finished stage for its start position, and the watch for defeat follows
  // once the hero stands.
  co_await MakeHeroAsync();
  WatchDefeat();
}

Task<> BattleField::MakeHeroAsync() {
  auto players = _battle->PlayerManager();
  auto model = _battle->SceneParam()->CharacterModel;
  // The factor (1, 0, 1) drops the height: a start at (3, 2, 5) puts the hero at (3, 0, 5).
  auto hero = co_await players->CreateHeroAsync(
      model->DataCharacter(), _battle->Stage()->BackgroundManager()->StartPosition() * Vec3(1, 0, 1), true);
  hero->StatusHero()->CheckRemainHpFlag();  // or each later figure of this hero would start as wounded
  if (_battle->DataWorld()->WorldType() == E_WorldType::League) {
    hero->StatusHero()->Reinforce(1, GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_CHARACTER_HP_RATE));
  }
  // Pet slots can be empty and are skipped. The pets appear where the hero stands, so the hero has
  // to be made first.
  for (auto pet : model->Pets()) {
    if (pet) co_await players->CreatePetAsync(pet->Data(), hero->GetNode().Position());
  }

  // The shots of all the weapon's base scripts are gathered into one list and loaded in a single
  // call, before the skill row is set up and the fight can begin.
  List<Ref<DataMissileScript::DataEntity>> shots;
  for (auto& script : hero->DataHero()->DataEquipWeapon()->MissileBaseScripts()) shots.AddRange(script->Scripts());
  co_await _battle->MissileManager()->PreloadAsync(shots);
  _battle->ActiveSkills()->Initialize(hero);
}

void BattleField::WatchDefeat() {
  if (_battle->DataWorld()->WorldType() == E_WorldType::League) return;  // its heroes get up again
  auto& players = *_battle->PlayerManager();
  // Each death asks whether anyone is left, so with two heroes the first death sends nothing and
  // the second one sends the defeat.
  players.OnPlayerDie().Subscribe(&*_battle->Mono(), [this] {
    if (_battle->PlayerManager()->IsAllDie()) _battle->_subjectAllDead.Send();
  });
  // Enemies can't be hurt from this moment, until a change of hero lifts it. Once the battle has
  // reached the Ending phase, a change no longer lifts it.
  players.OnGameOverTimming().Subscribe(
      this, [this](Handle<GoCharacterBase>) { _battle->EnemyManager()->SetInvincibilityMode(true); });
  players.OnChangeHero().Subscribe(this, [this](auto&&) {  // the next one fights on where the last one was dying
    if (_battle->Phase() < BattlePhase::Ending) _battle->EnemyManager()->SetInvincibilityMode(false);
  });
}

// Called once the hero exists, since the penalties go straight to the controlled hero's status.
void BattleField::WireStage(const Ref<DataStageRoomBattle>& room) {
  // Drops the previous stage's subscriptions first. Otherwise one completed stage would be
  // reported twice after a second wiring.
  _disposablesForBattleEvent.Dispose();
  App::Sound()->StopSeLoop();
  _battle->Tally().WatchStage(room, _disposablesForBattleEvent);
  _disposablesForBattleEvent.Add(_battle->Stage()->OnStageComplete().Subscribe([this](auto...) {
    // If the last wave and the last hero fall together, no completion is sent, and the end is left
    // to the defeat event.
    if (!_battle->PlayerManager()->IsAllDie()) _battle->_subjectStageComplete.Send();
  }));
  ApplyWorldPenalties();
  _battle->Clock().WatchStage(room, _disposablesForBattleEvent);
}

void BattleField::ApplyWorldPenalties() const {
  auto& world = *_battle->DataWorld();
  if (world.WorldType() != E_WorldType::NoDieBoss && world.WorldType() != E_WorldType::Dungeon) return;
  // These worlds keep their penalties in two columns for which they have no other use.
  auto& status = *_battle->PlayerManager()->ControlHero()->StatusHero();
  // Zero in a column means no penalty of that kind, and the two are independent: 30 and 0 apply a
  // heal penalty of 30 and nothing else.
  if (int32_t heal = world.Master()->TreasureCoinGroupKey) status.ApplyHealPenalty(heal);
  if (int32_t recovery = world.Master()->OfflineDrop) status.ApplyRecoveryHpPenalty(recovery);
}

void BattleField::FinishSetUp() {
  _battle->Camera()->Follow(&_battle->PlayerManager()->ControlHero()->GetNode(), true);
  _battle->CheckAutoButton();
  // The distance is kept in hundredths, so 1250 in the data gives 12.5.
  _battle->Camera()->SetCameraDistance(float(_battle->DataWorld()->DataStageBattle()->FocusCameraDistance()) * 0.01f);
}

// Starts the stage before the teams, and the collector and log after them. Input comes next, and
// the Fighting phase is entered last, when everything is running. The turn that comes from
// entering it is handed to the caller.
BattleTurn BattleField::Start(int32_t startWave) {
  auto& battle = *_battle;
  battle.Stage()->Start(startWave);
  battle.PlayerManager()->Start();
  battle.EnemyManager()->Start();
  battle.NeutralManager()->Start();
  battle.OverlapAttackManager()->Start();
  battle.SceneParam()->BattleEventCollector->Start(battle);
  battle.SceneParam()->BattleLog->Start(battle);
  battle.Controller()->Start();
  return battle.Enter(BattlePhase::Fighting);
}

// Brings the field to a halt but clears nothing; that is the work of the release methods. The
// phase changes first, so whatever the following calls set off already sees Moving. The controlled
// hero may be gone by now, hence the check.
void BattleField::ReserveSceneMove() {
  _battle->Enter(BattlePhase::Moving);
  _battle->Stage()->WaveManager()->StopSpawn();
  _battle->ActiveSkills()->StopAutoSkill();
  _battle->EnemyManager()->StopLogic();
  if (auto hero = _battle->PlayerManager()->ControlHero()) hero->ReleaseForSceneMove();
}

// The full release, in which the player's characters go as well. Members are released first and
// the managers cleared afterwards.
Task<> BattleField::ReleaseForSceneMove() {
  BeginRelease();
  for (auto& member : _battle->PlayerManager()->Characters()) {
    if (member) member->ReleaseForSceneMove();
  }
  co_await _battle->EnemyManager()->ReleaseForSceneMove();
  // The managers keep their lists through this frame, so code that still runs in it finds them
  // filled.
  co_await NextFrame();

  ReleaseStage();
  _battle->PlayerManager()->Clear();
  _battle->EnemyManager()->Clear();
  _battle->FieldDrop()->Clear();
  // Sent after the characters, enemies and drops are cleared, so listeners meet an emptied field,
  // though its missiles are cleared just after.
  _battle->_subjectReleased.Send();
  _battle->MissileManager()->ClearFieldMissile();
  App::Sound()->StopSeLoop();
}

// Unlike the full release, this leaves the player's characters alone and sends no released event.
// It clears the missile manager as a whole and the prefab cache too.
Task<> BattleField::ReleaseForSameSceneMove() {
  BeginRelease();
  co_await _battle->EnemyManager()->ReleaseForSceneMove();
  co_await NextFrame();

  ReleaseStage();
  _battle->EnemyManager()->Clear();
  _battle->FieldDrop()->Clear();
  _battle->MissileManager()->Clear();
  _battle->PrefabCache()->ClearAll();
  App::Sound()->StopSeLoop();
}

// The disposal ends the tally, clock and completion watches that WireStage set up, so picking up
// coins after it would go uncounted there.
void BattleField::BeginRelease() {
  _battle->FieldDrop()->PickUpCoins();  // while somebody still counts them
  _disposablesForBattleEvent.Dispose();
  _battle->ActiveSkills()->StopAutoSkill();
}

void BattleField::ReleaseStage() {
  // Treasures must be picked up here, because both callers clear the field drops right after this
  // method.
  _battle->FieldDrop()->PickUpTreasures();
  _battle->Stage()->Release();
  // The overlay may not exist, and then there are no damage texts to clear.
  if (auto& overlay = _battle->Overlay()) overlay->DamageTextManager()->ClearQueues();
}

// Time slows to a tenth and doesn't stand still, so one game second lasts ten real ones. Both
// calls must use the same key, or the slowdown would not be lifted.
void BattleField::TimeStop(bool on) {
  if (on) return _battle->TimeScale()->SetGlobalTimeScale("TimeStop", 0.1f);
  _battle->TimeScale()->RestoreGlobalTimeScale("TimeStop");
}
