/*
 * Carries a won battle from the last blow to whatever comes next. BattleClearProcess claims the
 * Ending phase, freezes the hero, keeps the outcome on the device, waits for the drops and then
 * branches by world type. Normal stages advance the world and move on; the other modes settle
 * first and return to the normal stage with a start panel, except that the league finishes by
 * itself. World() changes its meaning on the way: after Advance or a rush jump it is the next
 * stage, so rewards, record and log have to be done before that.
 */
#include "app/flow/ending/StageClear.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/GameOver.h"
#include "app/flow/ending/ModeResults.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/flow/ending/StageMoves.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleEventCollector.h"
#include "battle/rules/BattleTally.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/input/IHeroController.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/store/AdManager.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "framework/fader/ScreenFader.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/E_TipType.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/reward/EarnedRewards.h"

namespace {
/// Hops for joy, facing the player, until it moves or fights again.
void Cheer(GoCharacterHero& hero) {
  if (hero.IsDie()) return;  // or it would cheer when it is back
  hero.Animation()->Idle();
  hero.LookAtDirect(hero.Position() - Forward);
  hero.Animation()->SetTrigger("Win", false);
}
}  // namespace

Task<> StageClear::BattleClearProcess() {
  // A battle that is already ending or being left gives no turn, so a victory is settled once.
  const BattleTurn turn = _battle->Enter(BattlePhase::Ending);
  if (!turn) co_return;
  Freeze();
  EndMusic();
  TellRaidEnd(true);
  _battle->SendBattleClear();
  _battle->SceneParam()->BattleEventCollector->Stop();
  App::Firebase()->Event()->GameClear(World(), Character()->DataCharacter());
  // Comes after Freeze, which has counted the coins, and before the first wait, so a game killed
  // during the fanfare still has its victory.
  KeepOutcome();

  // In a boss rush the clock is stopped further down, after the drops are in. JumpInBossRushAsync
  // then reads the play time and the remaining time from it.
  if (!_battle->IsBossRushMode()) {  // whose time runs on
    _battle->Clock().Stop();
    co_await LingerAsync(DelayMs(1000));
  }
  co_await WaitForDropsAsync();
  co_await LingerAsync(DelayMs(500));
  _battle->Clock().Stop();
  // The player may have left during the waits. Whoever took over does the saving, and nothing more
  // may be paid from here.
  if (!turn) co_return;
  _battle->Controller()->Stop();
  StoreCharacter();

  switch (World()->WorldType()) {
    case E_WorldType::Normal: co_await ClearNormalAsync(); break;
    case E_WorldType::League:
      // The hero has stopped, but something may still be in flight. Enemies that can't be hurt
      // keep the kill count steady while the league is told of it.
      _battle->EnemyManager()->SetInvincibilityMode(true);
      co_await _flow->Results().ShowLeagueResult();
      break;
    case E_WorldType::NoDieBoss:
    case E_WorldType::Coin:
      App::ScreenFader()->SetTip(E_TipType::GameClear);
      _flow->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
      break;
    // These modes announce the clear before the scene goes and the end of the game after it, so
    // they return here and skip the shared calls below.
    default: {
      const E_StartPanel panel = co_await SettleModeAsync();
      _battle->SendBattleClearAfter();
      App::ScreenFader()->SetTip(E_TipType::GameClear);
      co_await _flow->Scenes().MoveToSceneForNormalStage(false, panel);
      co_return _battle->SendGameEnd();
    }
  }
  _battle->SendBattleClearAfter();
  _battle->SendGameEnd();
}

void StageClear::KeepOutcome() const {
  switch (World()->WorldType()) {
    case E_WorldType::Normal:
      // Neither a parking stage nor a rush stage is settled through the common process, so there
      // is no outcome to keep for them.
      if (World()->IsParkingStage() || _battle->IsBossRushMode()) return;
      [[fallthrough]];
    case E_WorldType::FarmingDungeon:
    case E_WorldType::Challenge: return Keep(Outcome(true), ClearRewards());
    case E_WorldType::Raid: return NoteRaid(true, RaidBossHealth());
    case E_WorldType::Dungeon:
    case E_WorldType::League: return _flow->Results().KeepOutcome(true);
    default: return;
  }
}

void StageClear::Freeze() {
  Hero()->SetInvincibilityMode(true);
  Hero()->StopLogic();
  Hero()->ControlOff();
  Cheer(*Hero());
  _battle->ActiveSkills()->StopAutoSkill();
  // The drops must reach the player before the coins are counted. If one step throws, the rest of
  // the tidying is skipped and the clear goes on.
  try {
    _battle->FieldDrop()->MoveToPlayer();
    _battle->FieldDrop()->CountCoins();  // so that the save that keeps the victory has them
    _battle->MissileManager()->ClearFieldMissile();
  } catch (const std::exception& error) {  // no reason to withhold the victory
    LogWarning(std::string("The field can't be tidied: ") + error.what());
  }
}

Task<> StageClear::ClearNormalAsync() {
  _flow->Auto().Stop();
  // Asked before the parking stage, so that a rush always leaves by its jump.
  if (_battle->IsBossRushMode()) co_return co_await JumpInBossRushAsync();
  if (World()->IsParkingStage()) {
    User()->UpdateLastStage(World(), 0);
    co_return _flow->Stages().MoveToNextStage(World()).Forget();
  }
  co_await BattleClearProcessCommon(true);
  App::ScreenFader()->SetTip(E_TipType::GameClear);
  if (DataWorld::IsSameSceneMode()) {
    _flow->Stages().MoveToNextStageSameScene(World(), false).Forget();
  } else {
    _flow->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  }
}

Task<> StageClear::JumpInBossRushAsync() {
  const float slow = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendJumpTimeMax);
  const float fast = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendJumpTimeMin);
  // Turns the play time into a speed from 0 to 1, where less time is better. With 30 as slow and
  // 10 as fast, a time of 15 gives (15 - 30) / (10 - 30) = 0.75. Equal limits would divide by
  // zero, so they count as the slowest.
  const float speed = slow == fast ? 0 : std::clamp((_battle->PlayTime() - slow) / (fast - slow), 0.0f, 1.0f);
  // With a speed of 0.75 and a longest jump of 8, the rush goes on 6 stages. However slow the win,
  // it moves by at least 1.
  const int32_t jump =
      ToInt32(std::max(1.0f, speed * float(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendJumpStage))));
  const float coinRate = GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendBossRushClearCoinRate);
  // Pays for the stages jumped at the coin value of the stage just won, so it must run before the
  // world is replaced. A jump of 6 at 200 coins and a rate of 0.5 pays 600. The product is taken
  // in 64 bits because high stages could overflow 32.
  _flow->Over().PayInRush(RoundEven(coinRate * float(int64_t(jump) * World()->ClearCoin())));

  // A stage that was never won has to be won in earnest.
  const int32_t before = World()->CurrentStage(), end = Ascension::RushEnd();
  // A jump never passes the end of the rush: from 98 with a jump of 6 and an end of 100 it lands
  // on 100, and the check below then finishes the rush.
  const WorldStage next = DataWorld::GetStageToWorld(std::min(before + jump, end));
  _battle->SetDataWorld(New<DataWorld>(next.World, next.StageIndex, 0, false));
  User()->UpdateLastStage(World(), 0);
  User()->UpdateLastAscendStage(World()->CurrentStage());
  StoreUser();
  if (World()->CurrentStage() >= end) co_return co_await _flow->Over().ReturnFromBossAsync();
  _battle->SaveRepositoryWithoutServer();
  _flow->Stages().MoveToNextBossRush(World(), before, World()->CurrentStage(), RoundEven(RemainTimeOfRush())).Forget();
}

// Settles the mode and names the panel that the normal stage is to open with, so the player comes
// back to where the battle was chosen.
Task<E_StartPanel> StageClear::SettleModeAsync() {
  switch (World()->WorldType()) {
    case E_WorldType::FarmingDungeon:
      co_await BattleClearProcessCommon(false);
      ModeResults::ForgetChosenLevel("LastFarmnigDungeon");
      co_return E_StartPanel::Farming;
    case E_WorldType::Raid: co_await ReportRaidAsync(true, RaidBossHealth()); co_return E_StartPanel::Raid;
    case E_WorldType::Defence: ModeResults::ForgetChosenLevel("LastDefenceDungeon"); co_return E_StartPanel::Defence;
    case E_WorldType::Challenge: co_await BattleClearProcessCommon(false); co_return E_StartPanel::Challenge;
    case E_WorldType::Dungeon:
      co_await _flow->Results().DungeonResultProcess(true);
      ModeResults::ForgetChosenLevel("LastDungeon" + std::to_string(App::FlashMemory()->DungeonKey));
      co_return E_StartPanel::Dungeon;
    default: co_return E_StartPanel::None;
  }
}

Task<> StageClear::BattleClearProcessCommon(bool checkNextStage) {
  // Read before anything is recorded or paid, as experience among the rewards can raise the level;
  // the level-up display compares the two.
  const int32_t levelBefore = User()->Level();
  _battle->Contents()->StampForDiff();
  const Rewards rewards = Joined(ClearRewards(), _battle->Tally().GetDropItems());
  const Rewards firstRewards = Outcome(true).Record(World());
  Pay(Joined(rewards, firstRewards));
  LogClear(Joined(rewards, firstRewards));

  // Advance replaces the battle's world. The panel has to show the stage that was won, so it is
  // held here.
  const Ref<DataWorld> cleared = World();
  // Without checkNextStage, Advance isn't called at all, and the modes keep their world. It runs
  // before the save, so a game closed at the panel resumes on the next stage.
  const bool isAtTheEnd = checkNextStage && !Advance();
  StoreUser();
  co_await (IsCloudSaveForced() ? _battle->SaveToCloud() : _battle->SaveWhenDue());
  if (isAtTheEnd) co_await TellOfTheEndAsync();

  if (World()->WorldType() == E_WorldType::Normal) App::ScreenSaver()->SetMoveNextScene(*World());
  co_await ShowClearAsync(cleared, rewards, firstRewards);
  co_await EarnedRewards::ShowUserLevelUp(levelBefore, User()->Level());
  co_await ShowAdvertAsync();
}

StageClear::Rewards StageClear::ClearRewards() const {
  Rewards rewards;
  if (World()->ClearExp() > 0) rewards.Add(New<DataRewardItem>(E_ItemType::UserExp, World()->ClearExp()));
  if (const int32_t coins = World()->ClearCoin(); coins > 0) {
    // The two Coin values are in thousandths, while the advert bonus is already a fraction. 100
    // and 50 with a bonus of 0.5 make 0.65, so 200 coins become 200 + 130 = 330.
    const float bonus = float(_battle->AccountSkill()->Coin()) * 0.001f + float(Hero()->DataHero()->Coin()) * 0.001f +
                        User()->GetAdsBuffCoin();
    rewards.Add(New<DataRewardItem>(E_ItemType::Coin, int64_t(coins) + RoundEven(bonus * float(coins))));
  }
  rewards.AddRange(DataDrop::Roll(World()->ClearReward()));
  return rewards;
}

void StageClear::LogClear(const Rewards& rewards) const {
  // Normal stages are won so often that they are logged by choice; a clear in another mode is
  // always logged.
  if (World()->WorldType() == E_WorldType::Normal && !IsStageLogged()) return;
  New<UserLogUseCase>()->GetItem(E_LogEvent::GameClear, rewards,
                                 {World()->World(), World()->StageIndex(), World()->Difficulty(),
                                  ToInt32(_battle->PlayTime()), Kills(), App::FlashMemory()->AutoBattle ? 1 : 0});
}

bool StageClear::Advance() {
  const Ref<DataWorld> next = BattleOutcome::NextStage(*World());
  if (next) {
    _battle->SetDataWorld(next);
  } else {
    // At the end of the road the world stays and becomes a parking stage. Later wins there take
    // the short branch in ClearNormalAsync, without rewards or panel.
    World()->SetParkingStage();
  }
  // The scene's parameter follows the battle's world, so that both name the same stage in either
  // case.
  _battle->SceneParam()->DataWorld = World();
  User()->UpdateLastStage(World(), 0);
  return bool(next);
}

bool StageClear::IsCloudSaveForced() const {
  const int32_t mode = GlobalConfigMaster::GetInt(E_GlobalConfig::ForceSaveBattle);
  // 2 forces the cloud save in every world, 1 in all but the normal one; with any other value it
  // is made when due.
  return mode == 2 || (mode == 1 && World()->WorldType() != E_WorldType::Normal);
}

/// Hard is told apart: nobody is sent there who has just walked it.
Task<> StageClear::TellOfTheEndAsync() {
  const bool isHard = User()->LastDifficulty() > 0;
  const char* toldForWorld = isHard ? "MaxStageClearPopupHard" : "MaxStageClearPopup";
  // The world last told of is remembered, separately for hard. The same end is told once, and an
  // end that lies in another world is told anew.
  if (SaveDataManager::Store().GetInt(toldForWorld) == World()->World()) co_return;
  SaveDataManager::Store().SetInt(toldForWorld, World()->World());
  auto word =
      PopupExtension::ShowOkText(App::Popup(), Localize::Get(isHard ? "EndOfHardRoad" : "MaxStageWaitForNextUpdate"));
  // Who is away reads it later, and doesn't stand on a won stage until then.
  co_await WhenAny(word, Until(AutoBattle::HasPlayerGone));
}

Task<> StageClear::ShowAdvertAsync() {
  auto stamps = New<UserTimeStampUseCase>();
  if (!IsAdvertWanted() || !stamps->IsDue(E_TIMESTAMP::INTERSTITIAL_AD) || !App::Ads()->IsInterstitialReady())
    co_return;
  // Stamped before the advert plays, so one that breaks off still starts the waiting time.
  stamps->Stamp(E_TIMESTAMP::INTERSTITIAL_AD);
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AdsPassLive) == 0) co_await App::Ads()->PlayInterstitialAd();
}

bool StageClear::IsAdvertWanted() const {
  constexpr int32_t advertPass = 9001;
  auto& remote = *App::Firebase()->Remote();
  const auto language = E_Language(OptionSaveData::Instance()->LanguageIndex);
  // Languages other than Korean and Japanese share one switch.
  const bool isOn = language == E_Language::Kor   ? remote.ForceAdKr()
                    : language == E_Language::Jpn ? remote.ForceAdJp()
                                                  : remote.ForceAdUs();
  // All of these must hold: the player is present, has bought nothing, owns no advert pass, and
  // has ascended more often than the setting says. With a setting of 3, adverts begin after the
  // fourth ascension.
  return isOn && !AutoBattle::HasPlayerGone() && User()->IAP().empty() &&
         User()->AscendCount() > GlobalConfigMaster::GetInt(E_GlobalConfig::AutoAdStartAscendCount) &&
         New<UserItemUseCase>()->GetModel(advertPass)->Count() <= 0;
}
