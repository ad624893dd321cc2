/*
 * Decides from the time of the last stamp whether something is due again, and how long it still
 * takes. The rule for a key is looked up once, when the model is made. Daily rules count periods
 * from midnight of the stamped day, while others wait a number of seconds after the stamp. Both
 * compare with the server's clock in UTC. `Stamp` changes this model only, and `ToEntity` gives
 * the record to be stored.
 */
#include "domain/userdata/stamp/UserTimeStampModel.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/timer/DataTimeStamp.h"
#include "domain/userdata/stamp/UserTimeStampEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/text/Localize.h"

namespace {
// A remote entry for the key takes precedence over the master table, which serves while the remote
// settings aren't ready or don't name the key.
Ref<DataTimeStamp> RuleOf(const std::string& key) {
  if (auto& remote = App::Firebase()->Remote(); remote->IsReady()) {
    auto entry = remote->TimeStamp()->List.Find([&](auto& entry) { return entry && entry->StampType == key; });
    if (entry) return New<DataTimeStamp>(entry);
  }
  return New<DataTimeStamp>(TimeStampMaster::Get(key));
}

/// Hours between two resets on this day; the league's opponents change more often at weekends.
int32_t PeriodOf(const DataTimeStamp& rule, DateTime day) {
  bool isWeekend = day.DayOfWeek() == DayOfWeek::Saturday || day.DayOfWeek() == DayOfWeek::Sunday;
  if (rule.type != E_TIMESTAMP::PVP_REFRESH || !isWeekend) return rule.RequireTime;
  int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::LEAGUE_WEEKEND_COUNT);
  // Rounded to whole hours: a period of 24 with a count of 5 gives 4.8 and so 5.
  return RoundEven(float(rule.RequireTime) / float(count));
}
}  // namespace

UserTimeStampModel::UserTimeStampModel(const Ref<UserTimeStampEntity>& entity)
    : _key(entity->Key),
      _data(RuleOf(_key)),
      _stampTime(DateTime::FromTicks(entity->Tick, DateKind::Utc)),
      _world(entity->World),
      _stage(entity->Stage) {}

bool UserTimeStampModel::IsValid() const { return _data->IsValid; }

// Moves only the time. World and stage stay those of the last `StampAt`.
void UserTimeStampModel::Stamp() { _stampTime = App::Ntp()->UtcNow(); }

void UserTimeStampModel::StampAt(int32_t world, int32_t stage) {
  Stamp();
  _world = world;
  _stage = stage;
}

bool UserTimeStampModel::IsTimeAvailable(float timeRate) const {
  if (!IsValid()) return false;
  if (_data->time_logic == E_TIME_LOGIC::Daily) return IsTimeCompleteByDaily();
  // `RequireTime` is in seconds here but in hours for daily rules, which also ignore `timeRate`.
  // With 600 and a rate of 0.5 it is due after 300 seconds.
  return GetElapsedTimeBySec() >= float(_data->RequireTime) * timeRate;
}

bool UserTimeStampModel::IsTimeCompleteByDaily() const {
  // Without a cached server time nothing daily is due.
  return App::Ntp()->IsCached() && GetNextTimeByDaily() <= App::Ntp()->UtcNow();
}

DateTime UserTimeStampModel::GetNextTimeByDaily() const {
  DateTime now = App::Ntp()->UtcNow(), day = _stampTime.Date();
  // Once the day has changed, the stamp's own time is returned; as it is past, the reset counts as
  // due. Where the day of the month happens to be the same a month later, the calculation below
  // gives a past moment too.
  if (_stampTime.Day() != now.Day() && now > _stampTime) return _stampTime;

  // A stamp made at the very moment of a reset belongs to the period that begins there, or it would be due at once.
  int32_t hours = std::max(1, PeriodOf(*_data, day));
  // With periods of 6 hours a stamp at 13:20 gives 13 / 6 + 1 = 3 periods, so 18:00, and one at
  // exactly 18:00 gives midnight. The lower bound of 1 hour keeps the division from meeting a
  // zero.
  return day.AddHours(double(_stampTime.Hour() / hours + 1) * hours);
}

TimeSpan UserTimeStampModel::GetElapsedTime() const { return App::Ntp()->UtcNow() - _stampTime; }

TimeSpan UserTimeStampModel::GetRemainTimeTimespan() const {
  // Negative once the time is over. It reads `RequireTime` as seconds, so it doesn't suit daily
  // rules, for which `GetRemainTime` uses the next reset.
  return _stampTime.AddSeconds(_data->RequireTime) - App::Ntp()->UtcNow();
}

std::string UserTimeStampModel::GetRemainTime() const {
  if (_data->time_logic != E_TIME_LOGIC::Daily) return ProjectUtil::GetRemainTimeSimple(GetRemainTimeTimespan());
  DateTime next = GetNextTimeByDaily(), now = App::Ntp()->UtcNow();
  return now > next ? Localize::Get(E_Localize::TIME_COMPLETE) : ProjectUtil::GetRemainTimeSimple(next, now);
}

Ref<UserTimeStampEntity> UserTimeStampModel::ToEntity() const {
  auto entity = New<UserTimeStampEntity>();
  entity->Key = _key;
  entity->Tick = Ticks();
  entity->World = _world;
  entity->Stage = _stage;
  return entity;
}
