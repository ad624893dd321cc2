#pragma once
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "engine/core/Subject.h"

enum class E_PayType : int32_t;
class DataItem;
struct RecoveryMaster;

/// One counter. No timer runs: it keeps the points of one moment, and each reading adds what the server's clock has
/// brought since.
class UserRecoveryModel : public Object {
public:
  /// `addMax` raises the cap above that of the table.
  UserRecoveryModel(const Ref<UserRecoveryEntity>& entity, int32_t addMax);

  E_RecoveryType RecoveryType() const { return _recoveryType; }
  const Ref<RecoveryMaster>& Master() const { return _master; }
  int32_t MaxPoint() const { return _maxPoint; }
  // Refills since the daily reset.
  int32_t UseCountGem() const { return _useCountGem; }
  int32_t UseCountAds() const { return _useCountAds; }
  int32_t UseCountItem() const { return _useCountItem; }
  int32_t GemPrice() const;
  /// Seconds for one point.
  int32_t GetRecoveryTargetTime() const;
  /// Null for all but energy.
  Ref<DataItem> GetDataItemForIcon() const;
  Observable<Ref<UserRecoveryModel>>& OnUpdateRecovery() { return _recoveryUpdateSubject; }

  /// The points now.
  int32_t GetPointByTimeElapsed() const;
  /// Whether a refill would add anything.
  bool HasRoom() const;
  int32_t CalcCurrentPoint(int32_t currentPoint, int32_t maxPoint, int64_t stampTime) const;
  int32_t CalcSecondsUntilFillPoint(int32_t currentPoint, int32_t maxPoint, int64_t stampTime) const;

  /// Books what time has brought and gives the points now; the part of an interval that has run stays.
  int32_t TimeToPointProcess();
  /// False where there are too few.
  bool UsePoint(int32_t point);
  /// Adds points; gems, adverts and items count as a refill of their kind.
  void Recovery(int32_t count, E_PayType payType);
  /// What was spent for nothing. It is no refill, and comes also where time has filled the counter since.
  void GiveBack(int32_t point);
  void ResetUseCount();
  /// Where the clock that has told the moment was ahead, it is now.
  void ForgetFuture();
  /// From now on this much above the table's cap.
  void SetAddMax(int32_t addMax);
  /// Takes points and stamp from a record, and drops the raise of the cap.
  void UpdateRecoveryPoint(const Ref<UserRecoveryEntity>& entity);

  Ref<UserRecoveryEntity> ToEntity() const;

private:
  E_RecoveryType _recoveryType;
  Ref<RecoveryMaster> _master;
  int32_t _maxPoint, _currentPoint, _useCountGem, _useCountAds, _useCountItem;
  int64_t _stampUnixTime;
  Subject<Ref<UserRecoveryModel>> _recoveryUpdateSubject;
};
