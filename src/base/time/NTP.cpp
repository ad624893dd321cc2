/*
 * Asks a server for the time and counts on from its answer with a steady clock that runs through
 * sleep. Before the first answer it goes by `UnixTime`. When `GetTimestamp` fails later, the last
 * answer still serves `UtcNow`, but `IsValid` is false.
 */
#include "base/time/NTP.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "engine/core/Utf16.h"
#include "engine/net/HttpRequest.h"
#include "framework/time/UnixTime.h"
#include "master/config/GlobalConfigMaster.h"
#include "platform/Platform.h"

void NTP::Start() {
  // The flag is set before the call, since `GetTimestamp` asks no server without it.
  if (!std::exchange(_isStarted, true)) GetTimestamp();
}

void NTP::GetTimestamp(std::function<void(bool, std::optional<DateTime>)> callback) {
  _isCached = false;
  Run([self = Ref(this), callback = std::move(callback)]() -> Task<> {
    Answer answer;
    if (self->_isStarted) answer = co_await self->GetTimeAsync();
    if (callback) callback(answer.first, answer.second);
  }).Forget();
}

Task<NTP::Answer> NTP::GetTimeAsync() {
  if (!ProjectUtil::IsNetworkable()) co_return Answer();

  constexpr float longestAnswer = 10;  // players wait for it, and a later one would set the clock back
  HttpRequest request{.Url = GlobalConfigMaster::GetString("UrlTimeServer", App::Platform().TimeAddress),
                      .Timeout = longestAnswer};
  auto response = co_await request.SendAsync();
  auto time = response->IsConnectionError() ? std::nullopt : DateTime::Parse(Utf16::Trim(response->Body));
  if (!time) co_return Answer();

  // Read before the new answer is stored, because `UtcNow` counts from the stored one. If it said
  // 12:00:05 and the server says 12:00:03, the set-back is announced.
  const DateTime told = UtcNow();
  _serverTime = time->ToUtc();
  _answeredAt = Calendar::SteadyThroughSleep();
  _isCached = true;
  ::UnixTime::SetNow(_serverTime->UnixSeconds());
  if (*_serverTime < told) _subjectSetBack.Send();
  co_return Answer(true, _serverTime);
}

Task<bool> NTP::CheckInternetAsync() { co_return (co_await GetTimeAsync()).first; }

bool NTP::IsValid() const { return _isCached && ProjectUtil::IsNetworkable(); }

DateTime NTP::UtcNow() const {
  if (!_serverTime) return DateTime::FromUnixSeconds(::UnixTime::Now());
  // Counted in ticks of 100 nanoseconds: one second is 10,000,000.
  return *_serverTime + TimeSpan{(Calendar::SteadyThroughSleep() - _answeredAt) / std::chrono::nanoseconds(100)};
}
