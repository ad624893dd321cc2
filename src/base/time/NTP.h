#pragma once
#include "engine/core/Calendar.h"
#include "engine/core/Subject.h"
#include "engine/core/Task.h"

/// The game's clock: the time server's last answer, and what has passed since on a clock that the player can't set.
/// While a refresh runs, or after one has failed, it goes on from the answer before. Until there is any, it tells the
/// time of the game server's last answer, and the device's only where that is silent, too.
class NTP : public Object {
public:
  /// Whether the server answered, and its time in UTC.
  using Answer = std::pair<bool, std::optional<DateTime>>;

  /// Sends the first request. Later calls do nothing.
  void Start();
  /// Asks the server; the clock isn't valid until it has answered.
  void GetTimestamp(std::function<void(bool success, std::optional<DateTime> time)> callback = {});
  /// Asks the server; a failure leaves the clock as it is.
  Task<Answer> GetTimeAsync();
  Task<bool> CheckInternetAsync();

  /// The latest refresh has been answered.
  bool IsCached() const { return _isCached; }
  /// Rewards may rest on the time.
  bool IsValid() const;
  DateTime UtcNow() const;
  /// The server tells an earlier time than before: what was noted since may lie in the future.
  Observable<>& OnSetBack() { return _subjectSetBack; }
  int64_t UnixTime() const { return UtcNow().UnixSeconds(); }
  int64_t UnixTimeMs() const { return UtcNow().UnixMs(); }

private:
  bool _isStarted = false, _isCached = false;
  std::optional<DateTime> _serverTime;
  Calendar::Moment _answeredAt;
  Subject<> _subjectSetBack;
};
