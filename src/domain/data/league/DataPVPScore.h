#pragma once
#include <string>

#include "engine/core/Fields.h"

/// One league battle as it is saved and sent. Times are Unix ms.
struct PvpResultDTO : Record {
  std::string target;  ///< The opponent's account.
  int32_t result = 0, score = 0;
  int32_t refreshCount = 0;  ///< How often the player had asked for new opponents in that week.
  int64_t ts = 0;
  int64_t endts = 0;  ///< 0 until the battle is decided.
  int32_t difficulty = 0;
  FIELDS(target, result, score, refreshCount, ts, endts, difficulty)
};

/// One league battle. It counts as lost from its start until it is decided, so that leaving it gains nothing.
struct PvpResult : Object {
  using DTO = PvpResultDTO;
  static constexpr int32_t Win = 1, Lose = 2;

  explicit PvpResult(const Ref<DTO>& dto);
  PvpResult(int32_t difficulty, std::string target, int32_t refreshCount, int64_t ts);

  void UpdateResult(int32_t result, int32_t score);
  Ref<DTO> dto() const;

  std::string target;
  int32_t result = Lose, score = 0, weekCount = 0, difficulty = 0;
  int64_t ts = 0, endTs = 0;
};

/// A player's week in the league as it is saved and sent.
struct DataPVPScoreDTO : Record {
  DataPVPScoreDTO() = default;
  DataPVPScoreDTO(std::string name, int32_t tid) : name(std::move(name)), tid(tid) {}
  DataPVPScoreDTO(int32_t score, std::string name, int32_t tid, int32_t rwd, int64_t ts, List<Ref<PvpResultDTO>> result)
      : score(score), name(std::move(name)), rwd(rwd), ts(ts), tid(tid), result(std::move(result)) {}

  int32_t score = 0;
  std::string name;
  /// 1 once the week's reward was had. In a save also `Owed`: the cloud says so of another save, with which the player
  /// hasn't gone on.
  int32_t rwd = 0;
  static constexpr int32_t Owed = -1;
  int64_t ts = 0;   ///< When the record was made, in Unix ms.
  int32_t tid = 0;  ///< The hero shown beside the name.
  List<Ref<PvpResultDTO>> result;
  FIELDS(score, name, rwd, ts, tid, result)
};

/// A player's week in the league. A battle is known by its opponent and the refresh that offered them.
class DataPVPScore : public Object {
public:
  using DTO = DataPVPScoreDTO;

  DataPVPScore(std::string deviceId, const Ref<DTO>& dto);

  int32_t score() const { return _score; }
  const std::string& name() const { return _name; }
  /// The account whose score it is.
  const std::string& device_id() const { return _deviceId; }
  /// The battles that the record held when it was read.
  int32_t battle_count() const { return _battleCount; }
  int32_t rewarded() const { return _rewarded; }
  int64_t refresh_ts() const { return _refreshTs; }
  int32_t icon_id() const { return _iconId; }
  const List<Ref<PvpResult>>& Results() const { return _results; }
  int32_t win() const;
  int32_t lose() const;
  Ref<DTO> dto() const;

  /// Takes name and hero from the player of this device.
  void UpdateMyInfo();
  /// Notes the start of a battle; false where this one was begun before.
  bool AddResult(const std::string& target, int32_t difficulty, int32_t weekCount);
  /// Forgets the battle that began at this time.
  void Cancel(int64_t start);
  /// Decides a battle and sums the week anew; false where it was never begun.
  bool SetResult(const std::string& target, int32_t result, int32_t score, int32_t weekCount);
  /// Takes the battles over that are missing here, or undecided; false where there are none.
  bool Complete(const DataPVPScore& known);
  void Rewarded() { _rewarded = 1; }

private:
  Ref<PvpResult> FindResult(const std::string& target, int32_t weekCount) const;
  void SumUp();

  int32_t _score;
  std::string _name, _deviceId;
  int32_t _battleCount = 0, _rewarded;
  int64_t _refreshTs;
  int32_t _iconId;
  List<Ref<PvpResult>> _results;
};
