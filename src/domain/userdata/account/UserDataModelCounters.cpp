/*
 * Keeps the account's one-time stamps and its quest and patrol counters, and works out how long
 * the two advert buffs still run. State lives in _saved, and a subject is sent only after the
 * write, so listeners read the new value. StartDay zeroes the patrol and advert counts before it
 * announces the new day. A buff is saved as its start in Unix seconds; its end is worked out from
 * the configured length at each reading, so a changed setting also moves buffs already running.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// List is a shared handle, so Add changes the saved list even through a const reference. False
// means the id was there already; the list is then left as it was.
template <class T>
bool StampOnce(const List<T>& stamps, const T& id) {
  if (stamps.Contains(id)) return false;
  stamps.Add(id);
  return true;
}

// A stamp of 0 or less gives a default DateTime, which is no real start, so the callers below test
// the stamp as well.
DateTime BuffStart(int64_t stamp) { return stamp > 0 ? DateTime::FromUnixSeconds(stamp) : DateTime(); }

DateTime BuffEnd(DateTime start) { return start.AddSeconds(GlobalConfigMaster::GetInt(E_GlobalConfig::AdsBuffTime)); }
}  // namespace

void UserDataModel::UpdateRewardGacha(int32_t level) {
  _saved->RewardGachaLevel = level;
  _subjectGachaEquipReward.Send(level);
}

void UserDataModel::UpdateQuestLastIndex(int32_t index) {
  _saved->LastQuestIndex = std::max(_saved->LastQuestIndex, index);
}

bool UserDataModel::AddDailyLoginStamp(int32_t id) { return StampOnce(_saved->DailyLoginStamp, id); }
bool UserDataModel::AddWeekLoginStamp(int32_t id) { return StampOnce(_saved->WeekLoginStamp, id); }
bool UserDataModel::AddMissionPeriodId(int32_t id) { return StampOnce(_saved->MissionPeriodIds, id); }
bool UserDataModel::AddStoryStamp(int32_t id) { return StampOnce(_saved->StoryStamp, id); }
bool UserDataModel::AddRankReward(int32_t id) { return StampOnce(_saved->RankRewardLogs, id); }
bool UserDataModel::GiftOpen(const std::string& id) { return StampOnce(_saved->Gifts, id); }
void UserDataModel::AddDoctorStamp(const std::string& id) { StampOnce(_saved->DoctorStamp, id); }

void UserDataModel::PatrolRewardStamp(int64_t time) {
  _saved->PatrolTs = time;
  _subjectPatrolStamp.Send();
}

void UserDataModel::PatrolFastCountAdd() {
  ++_saved->PatrolFastCount;
  _subjectPatrolFast.Send();
}

// Shares its subject with the fast count, so a listener must read both counts to see which one
// moved.
void UserDataModel::PatrolAdCountAdd() {
  ++_saved->PatrolAdCount;
  _subjectPatrolFast.Send();
}

void UserDataModel::StartDay() {
  ResetPatrolCount();
  ResetAdCount();
  _subjectNewDay.Send();
}

Ref<UserAdCount> UserDataModel::_GetAdCount(int32_t id) { return EnsureRecord(_saved->AdCount, id); }

void UserDataModel::ResetAdCount() {
  for (auto& record : _saved->AdCount) record->Count = 0;
}

DateTime UserDataModel::AdsBuffCoinTime() const { return BuffStart(BuffCoinStamp()); }
DateTime UserDataModel::AdsBuffExpTime() const { return BuffStart(BuffExpStamp()); }

bool UserDataModel::IsAdsBuffTime(int64_t stamp, DateTime stampTime) {
  return stamp != 0 && BuffEnd(stampTime) >= App::Ntp()->UtcNow();
}

// Goes negative once the buff is over: with a length of 600, a stamp 700 seconds old gives -100.
int64_t UserDataModel::GetAdsRemainBuffTimeSec(DateTime now, int64_t stamp, DateTime stampTime) {
  return stamp == 0 ? 0 : (BuffEnd(stampTime) - now).Ticks / TimeSpan::Second;
}

int64_t UserDataModel::GetAdsBuffCoinRemainTimeSec(DateTime now) const {
  return GetAdsRemainBuffTimeSec(now, BuffCoinStamp(), AdsBuffCoinTime());
}

int64_t UserDataModel::GetAdsBuffExpRemainTimeSec(DateTime now) const {
  return GetAdsRemainBuffTimeSec(now, BuffExpStamp(), AdsBuffExpTime());
}

float UserDataModel::GetAdsBuffCoin() const {
  return IsAdsBuffCoin() ? GlobalConfigMaster::GetFloat(E_GlobalConfig::AdsBuffCoinRate) : 0;
}

float UserDataModel::GetAdsBuffExp() const {
  return IsAdsBuffExp() ? GlobalConfigMaster::GetFloat(E_GlobalConfig::AdsBuffExpRate) : 0;
}
