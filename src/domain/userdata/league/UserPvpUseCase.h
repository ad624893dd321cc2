#pragma once
#include <utility>

#include "domain/userdata/league/UserPvpRepository.h"
#include "engine/core/Task.h"

class DataPVPScore;
class DataPvpBattleEntity;
class DataRewardItem;
class UserPvpModel;
struct DataPlayerPVPDTO;

/// Keeps the league's books: start and end of each battle, here and in the cloud, and the team that others fight.
/// Where the week's score can't be read from the cloud, an operation fails with that error and changes nothing.
///
/// The cloud may know of battles of which the save knows nothing, as they were fought on another device or ended by a
/// kill. Whatever takes its score over pays for the leagues that they have led to.
class UserPvpUseCase : public Object {
public:
  UserPvpUseCase();

  /// Drops the scores of weeks more than two back.
  Ref<UserPvpModel> GetModel() const;
  void Update(const Ref<UserPvpModel>& model) const;

  /// The player's score in the cloud, without battles that were booked and never begun. A server that was restored from
  /// a copy has forgotten battles that the save still knows, and is told of them.
  Task<Ref<DataPVPScore>> GetScoreAsync(int32_t year, int32_t week) const;
  /// Tells the cloud what it has missed, and takes its score over. False where it doesn't take a result.
  Task<bool> CatchUpAsync(int32_t year, int32_t week);
  /// The save's score becomes this one of the cloud's, except for the mark of the week's reward: the save knows better
  /// whether it was had. A week that the save has forgotten stays so.
  void Keep(const Ref<UserPvpModel>& model, int32_t year, int32_t week, const DataPVPScore& score);
  /// What the leagues have paid since this was asked last.
  List<Ref<DataRewardItem>> TakeLeagueUps() { return std::exchange(_leagueUps, {}); }
  /// Notes that a battle begins; false where this opponent has been fought since the last refresh.
  Task<bool> SetReadyBattle(Ref<UserPvpModel> model, Ref<DataPvpBattleEntity> target, int32_t difficulty);
  /// On the device: should the game be killed before `SetPvpScoreAsync`, `TellResultAsync` knows of it.
  static void NoteResult(const DataPvpBattleEntity& target, int32_t result, int32_t score);
  /// Notes its outcome in the week in which it began. Gives whether that battle was known, and the week's score.
  Task<std::pair<bool, int32_t>> SetPvpScoreAsync(Ref<DataPvpBattleEntity> target, int32_t result, int32_t score);
  /// The same for an outcome that the cloud has missed, if there is one.
  Task<std::pair<bool, int32_t>> TellResultAsync();

  Ref<DataPlayerPVPDTO> GetMyPvpUserData() const;
  /// Publishes the team.
  Task<> SetPvpUserData();
  /// The same now and then, for players who have ascended, on servers that ask for it.
  Task<> AutoUpload();

  /// The player goes on with the first save, and without the other. What that one was rewarded with is owed.
  static void OweRewards(Ref<UserPvpEntity>& save, const Ref<UserPvpEntity>& other);

private:
  Ref<IUserPvpRepository> _repository;
  List<Ref<DataRewardItem>> _leagueUps;
};
