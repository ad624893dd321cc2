/*
 * Pays coins and chest items for the time a player was away. Leave notes the start of an absence
 * in _absence, StartAsync and ResumeAsync note its end, and CheckReward does the rest:
 * GetLastTsAsync says from when to count, PayAsync asks the player, settles and grants, and
 * SaveAndShowAsync saves and displays. An absence that can't be judged yet stays unsettled, so a
 * later check finds it again. Stop may clear _absence during a wait, which is why it is tested
 * again after waits.
 */
#include "app/battle/OfflineRewardManager.h"

#include "app/flow/BattleFlow.h"
#include "app/flow/FightPause.h"
#include "app/flow/ServerWatch.h"
#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/account/DB_OfflineUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/util/FlagScope.h"
#include "master/PassingMessage.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/GrowthEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/mission/OfflineRewardPopup.h"

namespace {
constexpr float secondsBetweenChecks = 10;

bool IsAwayStampInCloud() { return App::Firebase()->Remote()->IsOfflineManagerDB(); }

/// 0 where the time away was too short.
float PaidMinutesOf(int64_t milliseconds) {
  const auto away = float(double(milliseconds) / 60'000);
  const auto least = float(GlobalConfigMaster::GetInt(E_GlobalConfig::OfflineRewardTimeMin));
  // With a minimum of 10, an absence of 9.9 minutes is floored to 9 and earns nothing. One of 25.5
  // minutes counts as 15.5 in mode 1 and as 25.5 otherwise. In mode 1 exactly 10 minutes also give
  // 0.
  if (std::floor(away) < least) return 0;
  return GlobalConfigMaster::GetInt(E_GlobalConfig::OfflineCalcurateMode) == 1 ? away - least : away;
}

/// The device's own clock earns nothing.
Task<bool> WaitForServerClockAsync() {
  const double end = Time::Now(Clock::Real) + GlobalConfigMaster::GetInt(E_GlobalConfig::OfflineExceptionTime);
  if (!App::Ntp()->IsCached()) co_await Until([end] { return App::Ntp()->IsCached() || Time::Now(Clock::Real) > end; });
  if (App::Ntp()->IsCached()) co_return true;
  // The message stays up until the clock is there. The false result leaves the absence unsettled,
  // so that it can be paid later.
  ShowPassingMessage(App::Popup(), ToText(E_Localize::InvalidTime), [] { return App::Ntp()->IsCached(); }).Forget();
  co_return false;
}

/// For whoever has only looked at another app. Much of what they may tap needs the clock, but the game goes on without.
Task<> WaitForClockInPassingAsync() {
  constexpr float longestWait = 3;
  // Without a network the clock can't arrive, so there is no point in waiting the 3 seconds.
  const auto isOver = [] { return App::Ntp()->IsCached() || !ProjectUtil::IsNetworkable(); };
  if (!isOver()) co_await WhenAny(Until(isOver), Delay(longestWait, Clock::Real));
}

/// Nothing where it can't be told.
Task<std::optional<bool>> IsLatestDeviceAsync() {
  if (App::Firebase()->Remote()->GlobalInt()->DisableOfflineDevice != 0) co_return true;
  auto login = co_await New<DB_DeviceCheckUseCase>()->GetStatusAsync();
  // Kept apart from false: an unknown device leaves the absence open, whereas an outdated one
  // loses it.
  if (!login) co_return std::nullopt;
  co_return login->Device == UserAccount::Instance()->Device;
}

int64_t WholeCoins(float coins) { return std::llrint(coins); }

// Bonuses are in thousandths and add up before they multiply. An upgrade of 200 and an account
// skill of 100 make a rate of 1.3; with a coin drop of 1500, a share of 0.5 and 100 kills at 20
// coins, that is 1.3 * 1.5 * 0.5 * 2000 = 1950. A negative account skill counts as 0.
int64_t CoinsWhileAway(const BattleManager& battle, int32_t kills) {
  // Only the coins fall away here; chests are still counted by the caller.
  if (battle.SceneParam()->UserModel->LastDifficulty() > 0 &&
      GlobalConfigMaster::GetInt(E_GlobalConfig::BattleDifficultyNoCoinDrop) == 1) {
    return 0;
  }
  float rate = 1;
  auto upgrade = New<UserAscendUpgradeUseCase>()->GetModel(E_AscendUpgradeType::OfflineCoin);
  if (upgrade) rate += float(upgrade->Data()->SkillValue()) * 0.001f;
  rate += float(std::max(0, battle.AccountSkill()->Coin())) * 0.001f;
  const float coinDrop = float(battle.PlayerManager()->ControlHero()->StatusHero()->CoinDrop()) * 0.001f;
  const float share = GlobalConfigMaster::GetFloat(E_GlobalConfig::REST_COIN_RATE);
  // The kills are widened first, so that a long absence on a rich stage doesn't overflow 32 bits.
  return WholeCoins(rate * (coinDrop * (share * float(int64_t(kills) * battle.DataWorld()->BaseCoin()))));
}

/// Other modes have no chests for those who were away.
Ref<DataWorld> IdleStageOf(const UserDataModel& user) {
  return New<DataWorld>(user.LastWorld(), user.LastStageIndex(), user.LastDifficulty(), true);
}

int32_t SeedOfAbsence(const UserDataModel& user) {
  // Rests only on the account's creation time and its count of offline rewards, so the draw
  // repeats until that count changes. The + 1 lets the constant take part at a count of 0 too, and
  // the unsigned arithmetic may wrap around, which signed arithmetic must not.
  return int32_t(uint32_t(user.CreateTs() / 1000) + 0x9E3779B1u * uint32_t(user.OfflineCount() + 1));
}

/// The same ones whenever the player is asked, here or on another device, until they take them.
List<Ref<DataRewardItem>> OpenChestsWhileAway(const UserDataModel& user, int32_t chests) {
  const auto drop = IdleStageOf(user)->OfflineDrop();
  // Drop draws from the shared generator, so that is swapped for a seeded one and put back
  // afterwards. Nothing in between may wait, or other code would draw from the seeded numbers and
  // shift the result.
  const Random before = std::exchange(Random::Shared(), Random(SeedOfAbsence(user)));
  List<Ref<DataRewardItem>> rewards;
  for (int32_t chest = 0; drop && chest < chests; ++chest) {
    auto [treasures, items] = drop->Drop();
    for (auto& treasure : treasures) rewards.Add(New<DataRewardItem>(treasure, true));
    rewards.AddRange(items);
  }
  Random::Shared() = before;
  return rewards;
}

}  // namespace

Task<> OfflineRewardManager::StartAsync(Ref<BattleManager> battle) {
  // Drops the subscriptions of the battle before, which would otherwise note each pause and resume
  // twice.
  Stop();
  _absence = OfflineSaveData::Load();
  _absence->Return(App::Ntp()->UnixTimeMs());
  Object* scene = &*battle->Mono();
  _dispose.Add(
      _watcher->OnAppResume().Subscribe(scene, [this, battle = Handle(battle)] { return ResumeAsync(battle); }));
  _dispose.Add(_watcher->OnAppPause().Subscribe([this] { Leave(); }));  // also while the next scene is on its way
  auto& world = *battle->DataWorld();
  // Other stages still note leaving and returning; only the first check and the repeated ones
  // belong to the idle stage.
  if (world.WorldType() != E_WorldType::Normal || !world.IsParkingStage()) co_return;

  // A slow line may leave the absence unpaid, and so does a player who leaves again before taking the reward.
  _dispose.Add(Interval(secondsBetweenChecks, Clock::Real).Subscribe(scene, [this, battle = Handle(battle)](int64_t) {
    // Without the server's clock each round would end in the message about the invalid time, so it
    // is passed over.
    if (App::Ntp()->IsCached()) CheckReward(Ref(&*battle), true).Forget();
  }));
  co_await CheckReward(battle, false);
}

Task<> OfflineRewardManager::ResumeAsync(Handle<BattleManager> battle) {
  _absence->Return(App::Ntp()->UnixTimeMs());
  co_await CheckReward(Ref(&*battle), true);
  // The check may have waited long enough for the battle to end.
  if (!BattleFlow::Current()) co_return;
  co_await BattleFlow::Current()->Server().UpdateRemoteConfig();
  App::Firebase()->Database()->CheckMaintenanceSystemChat();
}

void OfflineRewardManager::ForceAppPause() {
  // Has to come before Stop, which drops the absence that Leave writes to. Where it is null
  // already, the count was stopped and stays so.
  if (_absence) Leave();
  Stop();
}

void OfflineRewardManager::Stop() {
  _absence = nullptr;
  _dispose.Dispose();
}

void OfflineRewardManager::Leave() {
  int64_t since = _watcher->LastAwake();
  const int64_t lastDeed = PlaySession::CurrentUser()->FootPrintTs();  // 0 before a newcomer's first
  if (App::Firebase()->Remote()->GlobalInt()->UseOfflineFootPrint == 1 && lastDeed > 0)
    since = std::min(since, lastDeed);
  _absence->Leave(since);
  // Sends the tick that _absence holds rather than since, so that cloud and device name the same
  // moment.
  if (IsAwayStampInCloud()) New<DB_OfflineUseCase>()->Stamp(_absence->LastTick).Forget();
}

// Closes an absence, paid or not. The milliseconds run from LastTick, whatever later start the
// cloud may have given for the payment.
void OfflineRewardManager::Settle(int64_t milliseconds) {
  if (IsAwayStampInCloud()) New<DB_OfflineUseCase>()->Clear().Forget();
  // The battle may have ended behind the window, and the player with it.
  (_absence ? _absence : OfflineSaveData::Load())->Settle(milliseconds);
}

// Goes from cheap to costly: first the device's own ticks, then the server's clock, the login's
// device and the cloud's stamp. A 0 comes either with the absence settled, when it was too short
// or belongs to another device, or with it left open for a later check.
Task<int64_t> OfflineRewardManager::GetLastTsAsync() {
  if (!_absence->IsOver()) co_return 0;
  Connecting sign;
  // Judged by the local ticks alone, so a short look at another app is settled without asking the
  // server.
  if (const int64_t away = _absence->ReturnTick - _absence->LastTick; PaidMinutesOf(away) <= 0) {
    Settle(away);
    co_await WaitForClockInPassingAsync();
    co_return 0;
  }
  if (!co_await WaitForServerClockAsync()) co_return 0;
  const auto isLatest = co_await IsLatestDeviceAsync();
  if (!isLatest || !_absence) co_return 0;
  if (!*isLatest) {  // which is paid for it instead
    PopupExtension::ShowOk(App::Popup(), E_Localize::ErrorOfflineDeviceCheck).Forget();
    const int64_t end = _absence->EndBy(App::Ntp()->UnixTimeMs());
    Settle(end - _absence->LastTick);
    co_return 0;
  }
  const int64_t inCloud = IsAwayStampInCloud() ? co_await New<DB_OfflineUseCase>()->GetOffTime() : 0;
  // The later start counts, so time already covered elsewhere isn't paid twice: with 1000 here and
  // 5000 in the cloud it is 5000. A cloud value of 0 leaves the local one.
  co_return _absence ? std::max(_absence->LastTick, inCloud) : 0;
}

Task<> OfflineRewardManager::CheckReward(Ref<BattleManager> battle, bool waitRewardAnimation) {
  if (_isChecking || !_absence || App::ScreenSaver()->IsShow()) co_return;  // nobody would see the reward
  if (battle->IsBossRushMode()) co_return;                                  // the stage to which it leads pays more
  const FightPause paused(battle);  // also where the line is slow: nothing can be tapped meanwhile
  Gain gain;
  {
    FlagScope checking(_isChecking);
    const int64_t left = co_await GetLastTsAsync();
    if (left == 0 || !_absence) co_return;  // at the title it waits for the next battle

    // Two spans with one end: owed runs from the local tick and is what gets settled, while the
    // payment runs from left. If the cloud's stamp is 30 minutes later than the local one and 90
    // minutes have passed, 90 are settled and 60 go into the payment.
    const int64_t end = _absence->EndBy(App::Ntp()->UnixTimeMs()), owed = end - _absence->LastTick;
    const float counted = PaidMinutesOf(end - left);
    if (counted <= 0) co_return Settle(owed);
    gain = co_await PayAsync(battle, counted, owed);
  }
  // An empty Battle means that nothing was granted, so there is nothing to save or show.
  if (gain.Battle)
    co_await SaveAndShowAsync(gain, waitRewardAnimation);  // meanwhile the player may leave and come back once more
}

Task<OfflineRewardManager::Gain> OfflineRewardManager::PayAsync(Ref<BattleManager> battle, float totalMinute,
                                                                int64_t milliseconds) {
  using enum E_GlobalConfig;
  // The maximum is given in hours: with 8, an absence of 600 minutes is paid as 480. At 6 kills a
  // minute that makes 2880 kills, and at 30 minutes a chest 16 chests.
  const float minutes = std::min(totalMinute, float(GlobalConfigMaster::GetInt(REST_COIN_MAX_TIME) * 60));
  const int32_t kills = RoundEven(minutes * float(GlobalConfigMaster::GetInt(REST_COIN_1MINUTE_COUNT)));
  const int32_t minutesForChest = GlobalConfigMaster::GetInt(OfflineChestByMinute);
  // A setting below 1 turns the chests off, which also keeps the division away from zero.
  const int32_t chests = minutesForChest >= 1 ? RoundEven(minutes / float(minutesForChest)) : 0;
  // Held on to from before the window, so the log names the stage that the reward was reckoned for
  // even if the battle is another one by then.
  const Ref<DataWorld> world = battle->DataWorld();
  int64_t coins = CoinsWhileAway(*battle, kills);
  auto rewards = OpenChestsWhileAway(*battle->SceneParam()->UserModel, chests);
  if (coins == 0 && rewards.empty()) {  // a short time on hard: nobody wants to claim nothing
    Settle(milliseconds);
    co_return Gain();
  }

  const bool tookAdvert = co_await OpenWindow<OfflineRewardPopup>(kills, coins, rewards.Count(), ToInt32(minutes));
  // The advert adds a share in thousandths to the coins only: 1000 coins at a rate of 500 become
  // 1500, and the chest items stay as they are.
  if (tookAdvert) coins += WholeCoins(float(coins) * float(GlobalConfigMaster::GetInt(OfflineRewardAdRate)) * 0.001f);
  while (App::Firebase()->Remote()->CheckOfflineNetwork() && !ProjectUtil::IsNetworkable()) {
    co_await ShowPassingMessage(App::Popup(), ToText(E_Localize::RemoteConfigError), ProjectUtil::IsNetworkable);
  }
  // Leaves without settling, so the absence stays owed.
  if (App::Device()->HasEnded()) co_return Gain();  // the next login pays, here or elsewhere

  // The scene may have changed behind the window, and with it the models that count.
  if (BattleManager::IsExist()) battle = Ref(&*BattleManager::Instance());
  auto param = battle->SceneParam();
  if (coins > 0) rewards.Add(New<DataRewardItem>(E_ItemType::Coin, coins));
  Settle(milliseconds);  // in one breath with the save that follows: from here on, no way of leaving brings the reward
                         // again
  New<RewardUseCase>(param->UserModel, param->CharacterModel)->Apply(rewards);
  param->UserModel->AddOfflineReward();
  New<UserLogUseCase>()->GetItem(E_LogEvent::OfflineReward, rewards, {world->World(), world->StageIndex()});
  battle->AddLog("Offline Reward " + std::to_string(chests));
  // Hands on the minutes before the cap, which is what the analytics event reports: 600 in the
  // example above, not 480.
  co_return Gain{battle, rewards, totalMinute, tookAdvert};
}

Task<> OfflineRewardManager::SaveAndShowAsync(Gain gain, bool waitRewardAnimation) {
  // Saved before anything is displayed, so the reward doesn't depend on the player watching it to
  // the end.
  co_await gain.Battle->SaveToCloud();

  const auto fromChest = gain.Rewards.Find([](auto& reward) { return reward->ItemType() != E_ItemType::Coin; });
  // Coins alone get no reward panel, just the sound, and neither does a battle whose scene has
  // gone.
  if (fromChest && gain.Battle->Mono()) {
    auto display =
        PanelManager::Instance()->ShowRewardMulti(gain.Rewards, Localize::Get(E_Localize::OfflineRewardTitle), true);
    if (waitRewardAnimation && GlobalConfigMaster::GetInt(E_GlobalConfig::DisableWaitOfflineRewardAni) == 0) {
      co_await display;
    } else {
      display.Forget();
    }
  }
  App::Sound()->PlaySe("se_get_coin_1");
  App::Firebase()->Event()->OfflineReward(gain.Minutes, gain.TookAdvert);
  if (gain.TookAdvert) App::Firebase()->Event()->ShowAds("Offline");
}
