/*
 * Connects the battle's events to the tally. WatchBattle hooks up what lasts beyond a single
 * stage, while WatchStage clears the stage's state and puts its subscriptions into the caller's
 * list. The world type then decides whether kills move a progress bar, score for a league side or
 * do neither. One enemy's death can reach several handlers: the combo, the kill counter and the
 * stage progress, which also pays experience.
 */
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/rules/BattleTally.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_BattleFieldDropType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {
// These settings are whole thousandths: 300 gives 0.3.
float SettingAsRate(E_GlobalConfig key) { return float(GlobalConfigMaster::GetInt(key)) * 0.001f; }
}  // namespace

void BattleTally::WatchBattle() {
  // These handlers are tied to this owner and not to a stage's list, so a second call would count
  // each wound and treasure twice.
  auto* owner = &*_battle->Mono();
  _battle->FieldDrop()->OnGetTreasure().Subscribe(owner, [this](auto treasure) {
    // On the idle stage and in a boss rush nothing is listed, so FoundItems gives only what the
    // field still holds.
    if (!_battle->DataWorld()->IsParkingStage() && !_battle->IsBossRushMode()) _dropTreasures.Add(treasure);
  });
  _battle->PlayerManager()->OnPlayerDamage().Subscribe(owner, [this](const DamageInfo& hit) {
    // A hit with neither dealer nor executor is charged to the name kept from before: a bite of 10
    // and a nameless burn of 5 put 15 on the biter.
    if (hit.Dealer || hit.Executor)  // else it is what an earlier hit has left
      _lastAttacker = hit.Dealer ? hit.Dealer->Name() : "";
    // Damage beyond the health read here is not counted: 50 on a hero with 30 left adds 30.
    _wounds[_lastAttacker] += std::min(hit.Damage, hit.DamagedCharacter->CurrentHp());
  });
  // The combo moves only on the idle stage; in other worlds it stays at 0.
  if (!_battle->DataWorld()->IsParkingStage()) return;
  _battle->PlayerManager()->OnPlayerDamage().Subscribe(owner, [this](const DamageInfo&) { SetCombo(0); });
  _battle->EnemyManager()->OnEnemyDieBefore().Subscribe(owner, [this](auto) { SetCombo(_monsterKillCombo + 1); });
}

void BattleTally::WatchStage(const Ref<DataStageRoomBattle>& room, Subscriptions& stage) {
  // Finds, wounds and score start afresh with each stage. The kill count and the kept fraction of
  // a coin run on.
  _dropTreasures.Clear();
  _wounds.clear();
  WatchMode(room, stage);
  _score = 0;

  auto& drops = *_battle->FieldDrop();
  stage.Add(drops.OnGetCoin().Subscribe([this](auto...) { PickUpCoin(); }));
  stage.Add(drops.OnGetHeal().Subscribe([this](auto...) {
    _battle->PlayerManager()->ControlHero()->HealByRate(SettingAsRate(E_GlobalConfig::HealKit));
  }));
  stage.Add(drops.OnGetBattleFieldItem().Subscribe([this](Ref<DataItem> item) { PickUpItem(item); }));
  stage.Add(drops.OnGetTreasure().Subscribe([](auto) { SoundExtension::PlayBattleSe("se_get_treasure"); }));

  auto& enemies = *_battle->EnemyManager();
  if (_battle->DataWorld()->WorldType() == E_WorldType::NoDieBoss) {
    stage.Add(enemies.OnEnemyDamage().Subscribe([this](const DamageInfo& hit) {
      if (_battle->Phase() >= BattlePhase::Ending) return;
      auto enemy = hit.DamagedCharacter ? As<DataCharacterEnemy>(hit.DamagedCharacter->Data()) : nullptr;
      // The score is raised first and then sent as a running total: hits of 30 and 20 send 30 and
      // 50.
      if (enemy && enemy->Grade() == E_EnemyGrade::Boss) _subjectBossDamage.Send(_score += hit.Damage);
    }));
  }
  stage.Add(enemies.OnEnemyDieBefore().Subscribe([this](auto) { _subjectKill.Send(++_monsterKill); }));
}

void BattleTally::WatchMode(const Ref<DataStageRoomBattle>& room, Subscriptions& stage) {
  auto& world = *_battle->DataWorld();
  auto& param = *_battle->SceneParam();
  _isProgressShown = room && room->HasKillTarget();
  switch (world.WorldType()) {
    case E_WorldType::Normal:
      // Replaces the value set above: in normal worlds the bar depends on the idle stage alone.
      // Kills resume from the saved number, so 30 saved against a target of 100 start the bar at
      // 0.3.
      _isProgressShown = world.IsParkingStage();
      return CheckComboAndStageProgress(param.UserModel->LastStageKill(), room, world.IsParkingStage(), stage);
    case E_WorldType::League: return WatchLeague(stage);
    case E_WorldType::FarmingDungeon: _isProgressShown = false; [[fallthrough]];
    case E_WorldType::Challenge:
    case E_WorldType::Dungeon: return CheckComboAndStageProgress(0, room, false, stage);
    case E_WorldType::Raid: return CheckComboAndStageProgress(param.RaidData->TotalKill(), room, false, stage);
    // NoDieBoss and Defence end up here, so their kills bring neither progress nor experience.
    default: return;
  }
}

/// Each fall of a hero counts for the other side, also one by a pet, a fire or a bomb. Allies who were called don't
/// count: they would give away more than they bring.
void BattleTally::WatchLeague(Subscriptions& stage) {
  auto count = [&](ITeamManager& losers, int32_t& score) {
    // The capture refers to the member behind `score`, not to the parameter, so it holds after
    // this method returns, as long as the tally lives.
    stage.Add(losers.OnDieBefore().Subscribe([this, &score](auto&&) {
      ++score;
      _subjectLeagueScore.Send(_playerScore, _enemyScore);
    }));
  };
  // The neutral team is the opponent here, so its falls raise the player's score.
  count(*_battle->NeutralManager(), _playerScore);
  count(*_battle->PlayerManager(), _enemyScore);
}

void BattleTally::CheckComboAndStageProgress(int32_t currentKillCount, const Ref<DataStageRoomBattle>& dataStageBattle,
                                             bool isNextBossBattle, Subscriptions& stage) {
  // The room must exist for each mode that comes this way, although WatchMode itself accepts null.
  int32_t target = dataStageBattle->Master()->TargetMonsterKill;
  // Sets the bar before the first kill, so a resumed stage doesn't begin at zero.
  UpdateStageProgress(currentKillCount, target, isNextBossBattle);
  // The handler owns its copy of the count: begun at 5, it reports 6 on the first death.
  stage.Add(_battle->EnemyManager()->OnEnemyDieBefore().Subscribe([=, this, kills = currentKillCount](auto) mutable {
    ++kills;
    // Paid before the progress is looked at, so a hidden bar or a late phase doesn't cost the
    // player experience.
    AddExp(_battle->DataWorld()->BaseExp());
    switch (_battle->DataWorld()->WorldType()) {
      case E_WorldType::Normal: return UpdateStageProgress(kills, target, isNextBossBattle);
      case E_WorldType::Raid:
      case E_WorldType::Challenge:
      // False keeps these kills out of the saved stage progress, whatever the caller passed.
      case E_WorldType::Dungeon: return UpdateStageProgress(kills, target, false);
      // The farming dungeon lands here: its kills give experience and move no bar.
      default: return;
    }
  }));
}

void BattleTally::PickUpCoin() {
  auto& world = *_battle->DataWorld();
  // In Defence a coin on the field is worth score and pays no money.
  if (world.WorldType() == E_WorldType::Defence) {
    SoundExtension::PlayBattleSe("se_get_score", 0.2f);
    auto level = DefenceBattleMaster::Get(world.Master()->Index);
    // An index without a row of its own takes the score of the last row.
    return AddScore((level ? level : DefenceBattleMaster::GetList().Last())->Score);
  }
  SoundExtension::PlayBattleSe("se_get_coin_2", 0.2f);
  // The bonus is a percentage and becomes a rate: 5 would give 0.05.
  AddCoin(world.BaseCoin(), float(GetComboBonus()) * 0.01f);
}

void BattleTally::PickUpItem(const Ref<DataItem>& item) {
  if (!DataBattleFieldDrop::IsBattleFieldItem(item)) return;
  auto hero = _battle->PlayerManager()->ControlHero();
  switch (DataBattleFieldDrop::ConvertType(item)) {
    /// Heals by the setting `HealKit`.
    case E_BattleFieldDropType::Heal:
      SoundExtension::PlayBattleSe("se_heal");
      hero->HealByRate(SettingAsRate(E_GlobalConfig::HealKit));
      break;
    /// Draws in all that lies on the field.
    case E_BattleFieldDropType::Magnet:
      SoundExtension::PlayBattleSe("se_get_magnet");
      _battle->FieldDrop()->MoveToPlayerOnce();
      break;
    /// Gives mana by the setting `ManaRecoveryKit`.
    case E_BattleFieldDropType::Mana:
      SoundExtension::PlayBattleSe("se_get_mana");
      hero->HealMana(SettingAsRate(E_GlobalConfig::ManaRecoveryKit));
      break;
    /// Stuns all monsters.
    case E_BattleFieldDropType::Thunder:
      SoundExtension::PlayBattleSe("se_get_thunder");
      for (auto& enemy : _battle->EnemyManager()->Characters()) {
        // Empty entries and enemies already dead are passed over.
        if (enemy && !enemy->IsDie())
          enemy->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("StunForBattleItem"), 1, nullptr, 0));
      }
      break;
    /// Nothing hurts the hero for a while.
    case E_BattleFieldDropType::Star:
      SoundExtension::PlayBattleSe("se_get_star");
      hero->InvincibilityByBattleFieldItem();
      break;
    default: break;
  }
}
