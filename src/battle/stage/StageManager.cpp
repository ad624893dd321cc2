/*
 * Lays the ground once, then puts a new wave manager on it for each stage and passes its
 * completion on to whoever watches this class. CreateStage has to finish before Start, which plays
 * the waves made last. Going on to the next stage swaps only the waves, so Start is called again
 * for those.
 */
#include "battle/stage/StageManager.h"

#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/world/DataWorld.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/mode/PvpDifficultyMaster.h"

StageManager::StageManager(Handle<PlayerManager>, Handle<EnemyManager> enemyManager,
                           Handle<NeutralManager> neutralManager, List<Ref<DataHeroSkill>> selectSkills)
    : _enemyManager(std::move(enemyManager)),
      _neutralManager(std::move(neutralManager)),
      _selectSkills(std::move(selectSkills)),
      _backgroundManager(New<StageBackgroundManager>()) {}

StageManager::~StageManager() { Release(); }

Task<> StageManager::CreateStage(Ref<DataWorld> dataWorld, Ref<BattleBreakSaveData> battleBreakSave) {
  _dataWorld = dataWorld;
  co_await _backgroundManager->Create(dataWorld, dataWorld->DataStage());
  // Heroes come in at the near side of every stage.
  co_await GimmickCreatorBase::CreateAllAsync(WorldRoot(), dataWorld->DataStage(), E_Direction4::Down);
  co_await CreateWavesAsync(false);
  // Only now is there a wave manager to take the save, and its waves have to be sorted out before
  // Start plays them.
  if (battleBreakSave) _stageWaveManager->MigrateWave(*battleBreakSave);
}

// The other overload runs first, without a save, because the opponent is placed on the first
// marker that the background has read.
Task<> StageManager::CreateStage(Ref<DataWorld> dataWorld, Ref<DataPvpBattleEntity> pvp) {
  co_await CreateStage(std::move(dataWorld));
  auto difficulty = PvpDifficultyMaster::Get(pvp->Difficulty());
  Vec3 place = _backgroundManager->MonsterPositions().First()->GetNode().Position();
  auto data = pvp->Data()->Characters.First();

  auto hero = co_await _neutralManager->CreateHeroAsync(data, place);
  float hpRate = GlobalConfigMaster::GetFloat(E_GlobalConfig::PVP_CHARACTER_HP_RATE);
  // Health is scaled twice, attack once: an Hp of 2 with a rate of 5 reinforces by 10.
  hero->Status()->Reinforce(difficulty->Attack, difficulty->Hp * hpRate);
  hero->SetEnemy(E_Team::Neutral);
  hero->SetUsesSkills(difficulty->IsSkillUse == 1);
  for (auto petData : data->Pets()) {
    // Moved on before each pet, so that the first doesn't stand inside the hero and the next not
    // inside the first.
    place += Right;
    auto pet = co_await _neutralManager->CreatePetAsync(petData, place);
    pet->SetMaster(hero, 0);
  }
}

// The order matters: the old waves are released while the member still holds them, and the new
// ones read the world stored here.
Task<> StageManager::UpdateForNextStageAsync(Ref<DataWorld> world) {
  _dataWorld = std::move(world);
  Release();
  return CreateWavesAsync(true);
}

Task<> StageManager::CreateWavesAsync(bool isReset) {
  _stageWaveManager = New<StageWaveManager>();
  _stageWaveManager->Initialize(this, _enemyManager, _dataWorld->DataStage(), _selectSkills, _dataWorld);
  return _stageWaveManager->CreateAsync(isReset);
}

void StageManager::Start(int32_t) {
  _stageWaveManager->Play().Forget();
  // The league gets no relay, so the end of its waves isn't reported from here.
  if (_dataWorld->WorldType() == E_WorldType::League) return;
  _completeRelay = _stageWaveManager->OnStageComplete().Subscribe([this] { _subjectStageComplete.Send(); });
}

void StageManager::CheckManualClear() {
  if (_stageWaveManager->IsClear()) _subjectStageComplete.Send();
}

void StageManager::Stop() { _stageWaveManager->StopSpawn(); }

void StageManager::Release() {
  // The destructor comes here too, even if no stage was ever created.
  if (_stageWaveManager) _stageWaveManager->ReleaseAsync().Forget();
}
