/*
 * Works out whether a challenge is open for a player and when it ends. A CheckTime in the row
 * gives each player a span counted from their own record; without one, the shared Start and End
 * decide.
 */
#include "domain/data/world/DataChallenge.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "framework/time/TimeUtility.h"
#include "master/mode/ChallengeBattleMaster.h"
#include "master/text/Localize.h"

DataChallenge::DataChallenge(Ref<ChallengeBattleMaster> master, int64_t createAccount, int64_t createTime)
    : _master(std::move(master)),
      _createAccountTime(createAccount),
      _createTime(createTime),
      _title(Localize::Get("ChallengeBattleTitle_" + std::to_string(_master->Key))),
      _tip(Localize::Get("ChallengeBattleTip_" + std::to_string(_master->Key))) {}

bool DataChallenge::IsActive(int64_t current) const {
  const ChallengeBattleMaster& row = *_master;
  // Whoever has a time of their own only has to begin within the challenge's dates.
  int64_t reference = row.CheckTime != 0 ? _createTime : current;
  // A Start or End below 1 sets no bound on that side.
  if (row.Start >= 1 && reference < row.Start) return false;
  if (row.End >= 1 && reference > row.End) return false;
  // In this mode a record older than the account doesn't count.
  if (CheckTimeMode(row.CheckType) == CheckTimeMode::CreateAccount && _createTime < _createAccountTime) return false;
  // With CheckTime 3600 and a record made at 10000, the challenge is open through 13600, even if
  // End is 11000.
  return row.CheckTime < 1 || current - _createTime <= row.CheckTime;
}

bool DataChallenge::IsPeriod() const { return _master->End >= 1 || _master->CheckTime > 0; }

DateTime DataChallenge::GetEndTime() const {
  // The player's own span takes precedence over End, as in IsActive, so the result may lie after
  // it.
  if (_master->CheckTime >= 1) return TimeUtility::FromUnixTime(_createTime + _master->CheckTime);
  return TimeUtility::FromUnixTime(_master->End >= 1 ? _master->End : App::Ntp()->UnixTime());
}
