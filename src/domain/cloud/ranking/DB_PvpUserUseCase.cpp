/*
 * Publishes the player's team and hands out opponents for the league. A choice is kept on the
 * device under its year, week and count, and the same three get it back without any network.
 * Otherwise a group drawn by the server is read, with older draws as a fallback, then filtered,
 * narrowed down by battle rate and saved. Teams in the kept `offered` are passed over until too
 * few others are left or the week changes.
 */
#include "domain/cloud/ranking/DB_PvpUserUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
using DrawnTeams = List<Ref<DataPvpBattleEntityDTO>>;

constexpr const char* LeagueDraws = "pvp_battle";

/// The nearest stronger teams, then the nearest weaker ones; where one side has too few, the other makes up for it.
/// Teams of just the player's power are never offered.
DrawnTeams ChooseOpponents(const DrawnTeams& teams, int64_t battleRate) {
  int32_t rivals = GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_TARGETS_RIVAL_COUNT);
  const int32_t wanted = DB_PvpUserUseCase::OpponentsOfADraw();
  auto stronger = teams.Where([=](auto& team) { return team->Data->battle_rate > battleRate; });
  auto weaker = teams.Where([=](auto& team) { return team->Data->battle_rate < battleRate; });
  // Both lists are sorted by their distance from the player, nearest first, so the loops below can
  // simply take from the front.
  stronger.Sort([](auto& a, auto& b) { return a->Data->battle_rate < b->Data->battle_rate; });
  weaker.Sort([](auto& a, auto& b) { return a->Data->battle_rate > b->Data->battle_rate; });

  DrawnTeams choice;
  for (auto& team : stronger) {
    if (choice.Count() < rivals) choice.Add(team);
  }
  for (auto& team : weaker) {
    if (choice.Count() < wanted) choice.Add(team);
  }
  // Say 2 rivals of 5 wanted, a battle rate of 100 and teams of 150, 120, 110, 90 and 80. The
  // first loop takes 110 and 120, the second 90 and 80, and this one fills the last place with
  // 150. It starts from the front again, so those already chosen are recognised by their rank.
  for (auto& team : stronger) {
    bool isChosen = bool(choice.Find([&](auto& chosen) { return chosen->Rank == team->Rank; }));
    if (choice.Count() < wanted && !isChosen) choice.Add(team);
  }
  return choice;
}
}  // namespace

DB_PvpUserUseCase::DB_PvpUserUseCase() : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

int32_t DB_PvpUserUseCase::OpponentsOfADraw() {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_TARGETS_RIVAL_COUNT) +
         GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_TARGETS_DEFEAT_COUNT);
}

Task<> DB_PvpUserUseCase::SetPvpUserDataAsync(std::string appuid, Ref<DataPlayerPVPDTO> dto) {
  // The uid goes into the record itself, since `GetPvpBattle` tells the player's own team in a
  // draw by the uid in its data.
  dto->uid = appuid;
  co_await _db->SetDataAsync(_root.Child(appuid), dto, true);
}

Task<Ref<DataPvpBattle>> DB_PvpUserUseCase::GetPvpBattle(int32_t year, int32_t week, int32_t count,
                                                         int64_t battleRate) {
  if (auto kept = PvpSaveData::Load(); kept->IsBattleValid(year, week, count)) {
    co_return New<DataPvpBattle>(kept->PvpBattle);
  }
  if (!ProjectUtil::IsNetworkable()) co_return nullptr;  // three vain reads would take most of a minute
  auto group = co_await ReadGroupAsync(year, week, count);
  // Nothing is saved here, so the next call tries the database again.
  if (!group || !group->Users) co_return nullptr;

  // A draw is the same for everybody, so it may hold the player's own team as it was some time ago.
  auto others = group->Users.Where([uid = Ranker::Uid()](auto& team) {
    // `ChooseOpponents` reads `Data` unchecked, so entries without it must be gone by now.
    return team && team->Data && team->Data->uid != uid && team->Data->Characters && !team->Data->Characters.empty();
  });
  // Loaded after the reads, so that what is saved below doesn't rest on a state from before them.
  auto kept = PvpSaveData::Load();
  if (!kept->offered || kept->battleYear != year || kept->battleWeek != week) kept->offered = {};
  group->Users =
      ChooseOpponents(others.Where([&](auto& team) { return !kept->offered.Contains(team->Data->uid); }), battleRate);
  // If 5 are wanted and only 2 are new, up to 3 known ones join them. Both choices come from
  // `others`, so `Contains` finds a team that is already in. With too few teams in all, the group
  // stays short.
  if (group->Users.Count() < OpponentsOfADraw()) {  // all have had their turn
    kept->offered = {};
    for (auto& team : ChooseOpponents(others, battleRate)) {
      if (group->Users.Count() < OpponentsOfADraw() && !group->Users.Contains(team)) group->Users.Add(team);
    }
  }
  kept->SetBattle(year, week, count, group);
  kept->Save();
  co_return New<DataPvpBattle>(group);
}

/// The draw for this refresh; failing that the last of the week before, then the last of this week.
Task<Ref<DataPvpBattleDTO>> DB_PvpUserUseCase::ReadGroupAsync(int32_t year, int32_t week, int32_t count) {
  auto draws = _db->GetCollection(LeagueDraws).Child(DB_PvpScoreUseCase::WeekPath(year, week));
  auto group = co_await _db->GetDataAsync<DataPvpBattleDTO>(draws.Child(std::to_string(count)));
  if (group) co_return group;

  // The week before is counted from the present time, not from the arguments, and goes through
  // `GetLeagueTime` to get the right year too.
  auto [lastYear, lastWeek] = ProjectUtil::GetLeagueTime(ProjectUtil::GetPreviousWeek(App::Ntp()->UtcNow()));
  group = co_await ReadLastGroupAsync(lastYear, lastWeek);
  if (!group) group = co_await ReadLastGroupAsync(year, week);
  co_return group;
}

Task<Ref<DataPvpBattleDTO>> DB_PvpUserUseCase::ReadLastGroupAsync(int32_t year, int32_t week) {
  auto draws = _db->GetCollection(LeagueDraws).Child(DB_PvpScoreUseCase::WeekPath(year, week));
  // Without an order of its own the query goes by key, and the database sorts whole numbers by
  // value: draw 10 comes after draw 9.
  auto last = co_await _db->GetDataListAsync<DataPvpBattleDTO>(draws.LimitToLast(1));
  co_return last.empty() ? nullptr : (*last.begin()).second;
}
