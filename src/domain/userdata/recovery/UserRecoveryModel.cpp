/*
 * Works out a counter's points from a saved pair, the points and the moment at which they were
 * right. Plain readings leave the pair alone, while spending and refilling first book the time
 * that has passed through `TimeToPointProcess` and then change the points. Points and stamp belong
 * together: changing one without the other would give time twice or lose it. Changes are sent to
 * listeners, but storing them is left to the caller.
 */
#include "domain/userdata/recovery/UserRecoveryModel.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/reward/DataItem.h"
#include "framework/time/UnixTime.h"
#include "master/define/Const.h"
#include "master/define/ShopEnums.h"
#include "master/shop/RecoveryMaster.h"

// The type needs a row in the table. `_maxPoint` reads `_master`, so the members must stay
// declared in this order.
UserRecoveryModel::UserRecoveryModel(const Ref<UserRecoveryEntity>& entity, int32_t addMax)
    : _recoveryType(entity->RecoveryTypeEnum()),
      _master(RecoveryMaster::Get(ToText(_recoveryType))),
      _maxPoint(addMax + _master->MaxPoint),
      _currentPoint(entity->CurrentPoint),
      _useCountGem(entity->UseCountGem),
      _useCountAds(entity->UseCountAds),
      _useCountItem(entity->UseCountItem),
      _stampUnixTime(entity->StampTime) {}

// With a base of 50 and 25 more for each gem refill, the price after two refills is 100.
int32_t UserRecoveryModel::GemPrice() const { return _master->RecoveryGem + _master->AddGemByCount * _useCountGem; }

int32_t UserRecoveryModel::GetRecoveryTargetTime() const { return _master->Time; }

Ref<DataItem> UserRecoveryModel::GetDataItemForIcon() const {
  return _recoveryType == E_RecoveryType::Energy ? New<DataItem>(Const::ITEM_ID_ENERGY, 0) : nullptr;
}

int32_t UserRecoveryModel::GetPointByTimeElapsed() const {
  return CalcCurrentPoint(_currentPoint, _maxPoint, _stampUnixTime);
}

bool UserRecoveryModel::HasRoom() const { return _master->CanOver != 0 || GetPointByTimeElapsed() < _maxPoint; }

int32_t UserRecoveryModel::CalcCurrentPoint(int32_t currentPoint, int32_t maxPoint, int64_t stampTime) const {
  // A count above the cap is kept as it is, and time adds nothing to it.
  if (currentPoint >= maxPoint) return currentPoint;
  // A clock that was ahead at the stamp takes nothing away.
  const int64_t gained = std::max<int64_t>(UnixTime::Now() - stampTime, 0) / _master->Time;
  // With 300 seconds a point, 2 points and a cap of 5, 700 seconds bring 2 more and give 4; 2000
  // seconds would bring 6, which the cap cuts to 5.
  return int32_t(std::clamp<int64_t>(currentPoint + gained, 0, maxPoint));
}

// The wait until the counter is full, not until the next point: from 2 to 5 points at 300 seconds
// each takes 900, so 200 are left after 700.
int32_t UserRecoveryModel::CalcSecondsUntilFillPoint(int32_t currentPoint, int32_t maxPoint, int64_t stampTime) const {
  if (currentPoint >= maxPoint) return 0;
  int64_t needed = int64_t(_master->Time) * (maxPoint - currentPoint);
  return int32_t(std::max<int64_t>(needed - (UnixTime::Now() - stampTime), 0));
}

int32_t UserRecoveryModel::TimeToPointProcess() {
  // The points must be worked out before the stamp moves, as they are counted from the old one.
  _currentPoint = GetPointByTimeElapsed();
  const int64_t elapsed = UnixTime::Now() - _stampUnixTime;
  if (_currentPoint >= _maxPoint || elapsed < 0) {
    _stampUnixTime = UnixTime::Now();  // a full counter gathers no time; a later moment is that of a clock ahead
  } else if (elapsed >= _master->Time) {
    // After 700 seconds at 300 a point, two points are booked and the stamp is set 100 seconds
    // back, so the next one is due in 200.
    _stampUnixTime = UnixTime::Now() - elapsed % _master->Time;
  }
  return _currentPoint;
}

bool UserRecoveryModel::UsePoint(int32_t point) {
  // Booking also sets a full counter's stamp to now, so the first interval starts with the
  // spending. A refusal keeps what was booked but sends nothing.
  if (TimeToPointProcess() < point) return false;
  _currentPoint -= point;
  _recoveryUpdateSubject.Send(Ref(this));
  return true;
}

void UserRecoveryModel::Recovery(int32_t count, E_PayType payType) {
  int64_t limit = _master->CanOver != 0 ? INT32_MAX : _maxPoint;
  // The sum is made in 64 bits so that it can't overflow before it is limited. With 4 points, a
  // cap of 5 and 3 to add, the result is 5, or 7 where the row has `CanOver`.
  _currentPoint = int32_t(std::min(int64_t(TimeToPointProcess()) + count, limit));
  if (payType == E_PayType::Gem) ++_useCountGem;
  if (payType == E_PayType::Ads) ++_useCountAds;
  if (payType == E_PayType::Item) ++_useCountItem;
  _recoveryUpdateSubject.Send(Ref(this));
}

// No limit applies: 2 points given back to a counter at 5 of 5 make 7, which stay until they are
// spent.
void UserRecoveryModel::GiveBack(int32_t point) {
  _currentPoint = TimeToPointProcess() + point;
  _recoveryUpdateSubject.Send(Ref(this));
}

void UserRecoveryModel::ResetUseCount() {
  _useCountGem = _useCountAds = _useCountItem = 0;
  _recoveryUpdateSubject.Send(Ref(this));
}

void UserRecoveryModel::ForgetFuture() {
  // While the stamp lies ahead, no time counts as passed and no points come until the clock has
  // caught up.
  if (_stampUnixTime <= UnixTime::Now()) return;
  _stampUnixTime = UnixTime::Now();
  _recoveryUpdateSubject.Send(Ref(this));
}

void UserRecoveryModel::SetAddMax(int32_t addMax) {
  const int32_t max = addMax + _master->MaxPoint;
  if (max == _maxPoint) return;
  // With 4 points booked, 3 more gained and a cap going from 8 to 5, this keeps 7. Unbooked, the
  // next reading would cut them to 5.
  if (max < _maxPoint) TimeToPointProcess();  // what has come under the old cap stays
  _maxPoint = max;
  _recoveryUpdateSubject.Send(Ref(this));
}

// The refill counts stay those of the model. A raised cap has to be set again with `SetAddMax`.
void UserRecoveryModel::UpdateRecoveryPoint(const Ref<UserRecoveryEntity>& entity) {
  _currentPoint = entity->CurrentPoint;
  _stampUnixTime = entity->StampTime;
  _maxPoint = _master->MaxPoint;
  _recoveryUpdateSubject.Send(Ref(this));
}

// Writes the pair as it was last booked. Time since then isn't lost, because the stamp goes with
// the points.
Ref<UserRecoveryEntity> UserRecoveryModel::ToEntity() const {
  auto entity = New<UserRecoveryEntity>();
  entity->RecoveryType = int32_t(_recoveryType);
  entity->CurrentPoint = _currentPoint;
  entity->UseCountGem = _useCountGem;
  entity->UseCountAds = _useCountAds;
  entity->UseCountItem = _useCountItem;
  entity->StampTime = _stampUnixTime;
  return entity;
}
