/*
 * Settles the end of a raid for the player. A clear is paid in one go: the rewards are rolled,
 * granted, logged and saved to the cloud, and only then shown. A failure gives back the point that
 * the raid had cost. ClearReward and FailReward decide whether there is anything to settle, and
 * the ranking by boss damage comes as the last window.
 */
#include "ui/modes/raid/RaidEnding.h"

#include <set>

#include "base/App.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/mode/RaidMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/ranking/RankingPopup.h"

// The owner's role is read once here, and all later steps use that copy: the bonus, the drop
// table, the log and the kind of point that is given back.
RaidEnding::RaidEnding(Ref<DataRaidRoom> room) : _room(std::move(room)), _isOwner(App::Raid()->IsOwner()) {}

Task<> RaidEnding::ClearAsync() {
  if (_isOwner) PlaySession::CurrentUser()->UpdateLastRaid(_room->RaidLevel());
  // Whether the player took part is read before ClearReward is called, and decides between the
  // payment and a mere notice.
  const bool hasFought = App::Raid()->IsBattleEntry(true);
  // A refusal ends everything here, the ranking included; after a failed raid the ranking is shown
  // in either case.
  if (!co_await App::Raid()->ClearReward()) co_return;
  co_await (hasFought ? PayAsync() : PopupExtension::ShowOk(App::Popup(), E_Localize::RaidNoPlayWarning));
  co_await ShowDamageRank();
}

RaidEnding::Rewards RaidEnding::RollClearRewards() const {
  int32_t rubies = Random::Shared().Range(_room->Master()->RubyMin, _room->Master()->RubyMax);
  // The rate is a factor on the whole amount, not an extra share: 20 rubies at a rate of 1.5
  // become 30.
  if (_isOwner) rubies = RoundEven(float(rubies) * GlobalConfigMaster::GetFloat(E_GlobalConfig::RaidOwnerBonusRate));
  Rewards rewards{New<DataRewardItem>(E_ItemType::Ruby, int64_t(rubies))};
  // Both drop tables have to be there before either is rolled. The owner then rolls their own
  // table in place of the common one, not on top of it.
  if (_room->ClearDrop() && _room->ClearDropOwner())
    rewards.AddRange(DataDrop::Roll(_isOwner ? _room->ClearDropOwner() : _room->ClearDrop()));
  return rewards;
}

int32_t RaidEnding::CountOwnStages() {
  // A set, because a stage cleared several times counts once: the player's clears at Index 2, 2, 5
  // and 0 make two stages, as Index 0 is left out.
  std::set<int32_t> stages;
  for (auto& log : App::Raid()->BattleLogs()) {
    if (log->Uid == Ranker::Uid() && log->StatusEnum() == E_RaidBattleStatus::Clear && log->Index != 0)
      stages.insert(log->Index);
  }
  return int32_t(stages.size());
}

RaidEnding::Rewards RaidEnding::RollStageRewards(int32_t stages) const {
  auto world = WorldMaster::Get(_room->Master()->TargetId);
  auto drop = world ? DataDrop::TryCreate(world->DropGroupKey) : nullptr;
  Rewards rewards;
  // Each stage gets a roll of its own, of which only the treasures are kept. Without a world or
  // its drop group the list stays empty.
  for (int32_t i = 0; drop && i < stages; ++i)
    rewards.AddRange(DataDrop::DropResult{.Treasures = drop->Drop().Treasures}.ToRewards());
  return rewards;
}

Task<> RaidEnding::PayAsync() {
  const int32_t stages = CountOwnStages();
  const Rewards forClear = RollClearRewards(), forStages = RollStageRewards(stages);
  // The copy keeps forClear apart from the sum, as the two parts are shown in separate windows
  // later.
  Rewards all = forClear.Copy();
  all.AddRange(forStages);
  ModeRewards::Grant(all);
  New<UserLogUseCase>()->GetItem(E_LogEvent::RaidClear, all, {_room->RaidLevel(), _isOwner ? 1 : 0});
  // The save is awaited, so closing the game during the reward windows can't cost the player what
  // was granted.
  co_await IBattleProgress::Current().SaveToCloud();

  co_await PanelManager::Instance()->ShowReward(forClear, "", true);
  if (forStages.empty()) co_return;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ShowRaidRoomClearMessage) == 1) {
    co_await PopupExtension::ShowOkText(App::Popup(),
                                        Localize::GetWithArgs(E_Localize::RaidRoomClearRewardMessage, stages));
  } else {
    co_await DelayMs(300, Clock::Real);
  }
  co_await PanelManager::Instance()->ShowRewardMulti(forStages, "", true);
}

Task<> RaidEnding::FailAsync() {
  if (co_await App::Raid()->FailReward()) {
    auto counters = New<UserRecoveryUseCase>();
    // An owner paid with a RaidCreate point and a member with a Raid point, so each gets back the
    // same kind.
    auto points = counters->GetModel(_isOwner ? E_RecoveryType::RaidCreate : E_RecoveryType::Raid);
    points->GiveBack(1);
    // The changed counter is handed back before the log and the save, both of which come after the
    // refund.
    counters->Update(points);
    New<UserLogUseCase>()->Log(E_LogEvent::RaidFail, points->Master()->Key,
                               {_room->RaidLevel(), points->GetPointByTimeElapsed()});
    IBattleProgress::Current().SaveInPassing().Forget();
    co_await PopupExtension::ShowOk(App::Popup(), _isOwner ? E_Localize::RaidCreateTicketRecoveryByFail
                                                           : E_Localize::RaidEnterTicketRecoveryByFail);
  }
  co_await ShowDamageRank();
}

List<Ref<DataRank>> RaidEnding::DamageRanking(const DataRaidRoom& room, const List<Ref<DataRaidUser>>& members) {
  List<Ref<DataRank::DTO>> rows;
  // Finds the member's row or adds a new one, so several logs of one member add up in a single
  // row.
  auto rowOf = [&](const DataRaidUser& member) {
    if (auto row = rows.Find([&](auto& known) { return known->Uid == member.Uid(); })) return row;
    auto row = New<DataRank::DTO>();
    row->Uid = member.Uid();
    row->Nick = member.Nick();
    row->HeroId = member.HeroId();
    rows.Add(row);
    return row;
  };
  // The first battle room is the boss's. Logs of people who are not in the member list are passed
  // over.
  for (auto& log : room.BattleRooms().First()->Logs()) {
    auto member = members.Find([&](auto& user) { return user->Uid() == log->Uid; });
    if (member) rowOf(*member)->Score += log->BossDamage;
  }
  rows.Sort([](auto& a, auto& b) { return a->Score > b->Score; });
  // Members without a row are added after the sort and so come last. If A dealt 300 and 200, B 700
  // and C nothing, the order is B, A, C.
  for (auto& member : members) rowOf(*member);

  int32_t rank = 0;
  return rows.Select([&](auto& row) {
    // Ranks simply count up, so equal scores still get different ranks.
    row->Rank = ++rank;
    return New<DataRank>(row->Uid, row);
  });
}

Task<> RaidEnding::ShowDamageRank() {
  auto rows = DamageRanking(*_room, App::Raid()->Users());
  // This is null when the player is not among the members, and is passed on like that.
  auto mine = rows.Find([](auto& row) { return row->Uid() == Ranker::Uid(); });
  return OpenWindow<RankingPopup>(Localize::Get(E_Localize::RaidBossDamageRanking),
                                  Localize::Get(E_Localize::RaidBossDamageRankingTip), rows, mine, false);
}
