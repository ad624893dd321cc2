#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Ref.h"

struct ChallengeBattleMaster;

/// A challenge as one player has it: whether it is open, and until when. All times are Unix seconds.
class DataChallenge : public Object {
public:
  enum class CheckTimeMode : int32_t { All, CreateAccount };

  /// `createTime` is when the player's record of it was made.
  DataChallenge(Ref<ChallengeBattleMaster> master, int64_t createAccount, int64_t createTime);

  const Ref<ChallengeBattleMaster>& Master() const { return _master; }
  int64_t CreateTime() const { return _createTime; }
  int64_t CreateAccountTime() const { return _createAccountTime; }
  const std::string& Title() const { return _title; }
  const std::string& Tip() const { return _tip; }

  bool IsActive(int64_t current) const;
  /// Whether it has an end.
  bool IsPeriod() const;
  /// In UTC; the present time where it has no end.
  DateTime GetEndTime() const;

private:
  Ref<ChallengeBattleMaster> _master;
  int64_t _createAccountTime, _createTime;
  std::string _title, _tip;
};
