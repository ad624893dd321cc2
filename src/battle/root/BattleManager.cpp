/*
 * Holds what one battle shares and passes most work on: coins, kills and score to the tally, play
 * time to the clock, saving to a fresh `BattleSaver` for each call. Phase changes go through `Go`,
 * which numbers them, so that a `BattleTurn` kept across a wait can tell whether the battle has
 * gone on meanwhile. `Clear` ends it, announcing the release before it empties the cache and gives
 * up `_instance`.
 */
#include "battle/root/BattleManager.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/sound/SoundManager.h"
#include "battle/character/effects/CharacterHpLinkManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/EventPassManager.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleSound.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleSaver.h"
#include "battle/rules/BattleTally.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/AppEnums.h"

BattleManager::BattleManager()
    : CurrentMenu(E_CommonMenu::Battle),
      _hpLinkManager(New<CharacterHpLinkManager>()),
      _field(New<BattleField>(this)),
      _tally(New<BattleTally>(this)),
      _clock(New<BattleClock>(this)),
      _mission(New<MissionManager>()),
      _eventPassManager(New<::EventPassManager>()) {}

BattleManager::~BattleManager() = default;

void BattleManager::Clear() {
  _subjectReleased.Send();  // the scene may go before the field has let go by itself
  if (_prefabCache) _prefabCache->ClearAll();
  // Another battle may have become the running one by now; its entry has to stay.
  if (_instance == this) _instance = nullptr;
  Close();
}

Ref<DataCharacterHero> BattleManager::HeroMainData() const { return SceneParam()->CharacterModel->DataCharacter(); }

Handle<Node> BattleManager::WorldRoot() const { return _stage ? _stage->WorldRoot() : nullptr; }

// False for an empty turn, after the battle has gone, and once `Go` has counted on: a turn
// numbered 3 ends when the next phase gets 4.
BattleTurn::operator bool() const { return _battle && _battle->_turn == _number; }

// Compares by the order of the enum. If two callers both want `Ending` during `Fighting`, the
// first gets a valid turn and the second an empty one, so that the battle is settled once.
BattleTurn BattleManager::Enter(BattlePhase phase) { return phase > _phase ? Go(phase) : BattleTurn(); }

// The way back to an earlier phase. It counts on even if the battle is preparing already, which
// ends the turns given out before.
BattleTurn BattleManager::PrepareAnew() { return Go(BattlePhase::Preparing); }

BattleTurn BattleManager::Go(BattlePhase phase) {
  _phase = phase;
  BattleTurn turn;
  turn._battle = this;
  turn._number = ++_turn;
  return turn;
}

Handle<GoCharacterHero> BattleManager::PlayersHero() {
  return _instance && _instance->_playerManager ? _instance->_playerManager->ControlHero() : nullptr;
}

void BattleManager::PlayBgm() const {
  auto& world = SceneParam()->DataWorld;
  App::Sound()->PlayBGM(world->IsParkingStage() ? world->BgmParking() : world->Bgm());
}

void BattleManager::SetBattleScreenMode(bool on) {
  if (_isBattleScreenMode == on) return;
  if (_dataWorld->IsParkingStage()) SceneParam()->UserModel->FootPrint();
  // Set before the loops are fitted, since `FitBattleLoops` reads this flag to choose their
  // volume.
  _isBattleScreenMode = on;
  SoundExtension::FitBattleLoops();
  _camera->GetNode().SetActive(on);
  _subjectBattleCameraOn.Send(on);
}

// Needs a controlled hero, and for skills the row as well. An option that is off leads to no call;
// nothing is switched off here.
void BattleManager::CheckAutoButton() {
  auto& options = OptionSaveData::Instance();
  auto hero = _playerManager->ControlHero();
  if (options->AutoDash) hero->AutoDash();
  if (options->AutoSkill) _activeSkills->AutoSkill(hero);
}

void BattleManager::AddCoin(int32_t coin, float addRate) { _tally->AddCoin(coin, addRate); }
int32_t BattleManager::GetComboBonus() const { return _tally->GetComboBonus(); }
int64_t BattleManager::Score() const { return _tally->Score(); }
int32_t BattleManager::MonsterKill() const { return _tally->MonsterKill(); }
int32_t BattleManager::MonsterKillCombo() const { return _tally->MonsterKillCombo(); }
float BattleManager::BattleTimeRate() const { return _clock->BattleTimeRate(); }
void BattleManager::SetPauseEvent(bool on) { _clock->SetPauseEvent(on); }

Task<bool> BattleManager::SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) {
  return New<BattleSaver>(Ref(this))->SaveRepository(showConnect, forceServer, fakeConnect);
}

void BattleManager::SaveRepositoryWithoutServer() { New<BattleSaver>(Ref(this))->SaveRepositoryWithoutServer(); }
