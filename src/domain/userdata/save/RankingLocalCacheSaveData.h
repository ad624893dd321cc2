/*
 * Keeps downloaded rankings in their raw form and turns them into `DataRank` objects on request.
 * The getters build new objects with each call, so a caller who needs them repeatedly does well to
 * keep the result.
 */
#pragma once
#include "domain/data/social/DataRank.h"
#include "framework/save/SaveData.h"

/// The rankings that were downloaded last, each with the player's own entry, which may be null. How fresh they are is
/// told by their time stamps.
struct RankingLocalCacheSaveData : SaveData<RankingLocalCacheSaveData> {
  List<Ref<DataRank::DTO>> StageRaw, StageHardRaw, DefenceRaw, NoDieBossRaw;
  Ref<DataRank::DTO> StageMyRankRaw, StageHardMyRankRaw, DefenceMyRankRaw, NoDieBossMyRankRaw;
  // A further ranking needs both its list and its own entry named here, or they stay out of the
  // save.
  FIELDS(StageRaw, StageMyRankRaw, StageHardRaw, StageHardMyRankRaw, DefenceRaw, DefenceMyRankRaw, NoDieBossRaw,
         NoDieBossMyRankRaw)
  TYPE(Brisolt.UserData.User.RankingLocalCacheSaveData)

  List<Ref<DataRank>> Stage() const { return Ranks(StageRaw); }
  List<Ref<DataRank>> StageHard() const { return Ranks(StageHardRaw); }
  List<Ref<DataRank>> Defence() const { return Ranks(DefenceRaw); }
  List<Ref<DataRank>> NoDieBoss() const { return Ranks(NoDieBossRaw); }
  Ref<DataRank> StageMyRank() const { return Rank(StageMyRankRaw); }
  Ref<DataRank> StageHardMyRank() const { return Rank(StageHardMyRankRaw); }
  Ref<DataRank> DefenceMyRank() const { return Rank(DefenceMyRankRaw); }
  Ref<DataRank> NoDieBossMyRank() const { return Rank(NoDieBossMyRankRaw); }

private:
  // A player without an entry gives null, which callers have to expect.
  static Ref<DataRank> Rank(const Ref<DataRank::DTO>& raw) { return raw ? New<DataRank>(raw->Uid, raw) : nullptr; }
  static List<Ref<DataRank>> Ranks(const List<Ref<DataRank::DTO>>& raws) {
    List<Ref<DataRank>> ranks;
    // A hole in the raw list stays as a null, so that the entries after it keep their places.
    for (auto& raw : raws) ranks.Add(Rank(raw));
    return ranks;
  }
};
