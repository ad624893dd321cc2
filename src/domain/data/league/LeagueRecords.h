#pragma once
#include "domain/data/league/RebuiltTeam.h"
#include "domain/data/social/DataRank.h"
#include "framework/save/SaveData.h"

// Teams and rankings of the league, as the cloud holds them and the device keeps them.

/// A team as its player has published it: the hero in play, then that of the last ascension.
struct DataPlayerPVPDTO : TeamRecord {
  std::string nick, uid;
  int64_t battle_rate = 0;  ///< Combat power, by which opponents are chosen.
  int32_t win = 0, lose = 0;
  int64_t pt = 0;   ///< Seconds played.
  int64_t ts = 0;   ///< When it was published, in Unix ms.
  int32_t ver = 0;  ///< Of the app that did so.
  FIELDS(nick, uid, battle_rate, win, lose, pt, ts, ver)
};

/// A team with its place among those of one draw.
struct DataPvpBattleEntityDTO : Record {
  Ref<DataPlayerPVPDTO> Data;
  int32_t MaxUser = 0, Rank = 0;
  FIELDS(Data, MaxUser, Rank)
};

/// The teams of one draw.
struct DataPvpBattleDTO : Record {
  int64_t Ticks = 0;
  List<Ref<DataPvpBattleEntityDTO>> Users;
  FIELDS(Ticks, Users)
};

/// The ranking of one week.
struct PvpRankScoreList : Record {
  PvpRankScoreList() = default;
  PvpRankScoreList(int32_t year, int32_t week, const List<Ref<DataRank::DTO>>& list, Ref<DataRank::DTO> myRank)
      : week(week), year(year), list(list.Copy()), myRank(std::move(myRank)) {}

  int32_t week = 0, year = 0;
  List<Ref<DataRank::DTO>> list;
  Ref<DataRank::DTO> myRank;  ///< Null for a player who isn't ranked.
  FIELDS(week, year, list, myRank)
};

/// The last ranking that was read and the opponents on offer, kept on the device.
struct PvpSaveData : SaveData<PvpSaveData> {
  Ref<PvpRankScoreList> CurrentWeekRankList;
  Ref<DataPvpBattleDTO> PvpBattle;
  int32_t battleYear = 0, battleWeek = 0, battleCount = 0;
  List<std::string> offered;  ///< Ids of all opponents of that week so far.
  FIELDS(CurrentWeekRankList, PvpBattle, battleYear, battleWeek, battleCount, offered)
  TYPE(Brisolt.Data.PvpSaveData)

  void SetBattle(int32_t year, int32_t week, int32_t count, Ref<DataPvpBattleDTO> data) {
    for (auto& team : data->Users) offered.Add(team->Data->uid);
    battleYear = year;
    battleWeek = week;
    battleCount = count;
    PvpBattle = std::move(data);
  }
  bool IsBattleValid(int32_t year, int32_t week, int32_t count) const {
    return battleYear == year && battleWeek == week && battleCount == count && PvpBattle && PvpBattle->Users &&
           !PvpBattle->Users.empty();
  }
  bool IsRankingValid(int32_t year, int32_t week) const {
    return CurrentWeekRankList && CurrentWeekRankList->year == year && CurrentWeekRankList->week == week;
  }
};
