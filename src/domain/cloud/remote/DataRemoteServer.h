#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/Fields.h"

class UserDataModel;

/// A season of the stage ranking. Only those take part who have ascended or begun since it started.
struct DataRemoteSeasonStageRanking : Object {
  int32_t Season = 0;
  int64_t StartTs = 0;

  bool IsValid() const { return Season >= 1 && StartTs > 0; }
  bool IsEntry(const Ref<UserDataModel>& user) const;
};

/// One game server. Times are Unix milliseconds; a start below 1 has passed. An event without an end goes on for ever,
/// a maintenance without one never begins.
struct ServerEntity : Record {
  int32_t ServerIndex = 0;
  int32_t Status = 0;  ///< 2: under maintenance, whatever the time.
  int32_t IsNew = 0;
  int64_t MaintenanceStartTime = 0, MaintenanceEndTime = 0;
  int32_t Season = 0;
  int64_t SeasonStart = 0;
  int64_t LeagueOpen = 0, RaidOpen = 0;
  int64_t AutoLeagueUpload = 0, IsShowDefenceRank = 0, IsShowNoDieBossRank = 0, DisableRankEvent = 0;
  int64_t EventBonusAscend = 0, EventAscendStart = 0, EventAscendEnd = 0;  ///< Bonuses are thousandths.
  int64_t EventBonusCoin = 0, EventCoinStart = 0, EventCoinEnd = 0;
  int64_t HideRankDifficulty = 0;
  std::string RaidPath;                       ///< The node in which several servers share their raids; may be empty.
  int32_t ReviewApple = 0, ReviewGoogle = 0;  ///< The app version under review, which no maintenance holds back.
  FIELDS(ServerIndex, Status, IsNew, MaintenanceStartTime, MaintenanceEndTime, Season, SeasonStart, LeagueOpen,
         RaidOpen, AutoLeagueUpload, IsShowDefenceRank, IsShowNoDieBossRank, DisableRankEvent, EventBonusAscend,
         EventAscendStart, EventAscendEnd, EventBonusCoin, EventCoinStart, EventCoinEnd, HideRankDifficulty, RaidPath,
         ReviewApple, ReviewGoogle)

  bool IsMaintenance() const;
  /// Between the announced start and end. A maintenance may go on at any other time too, and then its end isn't known.
  bool IsMaintenanceTime() const;
  DateTime DateTimeMaintenanceStartTime() const { return DateTime::FromUnixMs(MaintenanceStartTime); }
  int32_t GetReviewVersion() const { return ReviewGoogle; }
  /// Null where the server has none.
  Ref<DataRemoteSeasonStageRanking> SeasonStageRanking() const;

  bool IsEventAscend() const { return EventBonusAscend > 0 && IsPeriod(EventAscendStart, EventAscendEnd); }
  bool IsEventCoin() const { return EventBonusCoin > 0 && IsPeriod(EventCoinStart, EventCoinEnd); }
  float GetEventBonusAscend() const { return IsEventAscend() ? float(EventBonusAscend) * 0.001f : 0; }
  float GetEventBonusCoin() const { return IsEventCoin() ? float(EventBonusCoin) * 0.001f : 0; }
  std::string GetEventAscendRemainTime() const;
  std::string GetEventCoinRemainTime() const;

private:
  static bool IsPeriod(int64_t start, int64_t end);
};

/// The list of game servers.
struct DataRemoteServer : Object {
  struct DTO : Record {
    int64_t MaintenanceStartTime = 0, MaintenanceEndTime = 0;  ///< Where both are given, they hold for all servers.
    List<Ref<ServerEntity>> Servers;
    FIELDS(MaintenanceStartTime, MaintenanceEndTime, Servers)
  };

  explicit DataRemoteServer(const Ref<DTO>& dto);

  List<Ref<ServerEntity>> Servers;
};
