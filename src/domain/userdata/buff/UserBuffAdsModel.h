#pragma once
#include "engine/core/Subject.h"

class DataBuffAds;
struct UserBuffAdsEntity;

/// An advert buff of the player. The setting `BuffTimeCheckSystem` tells whether it runs out by the server's clock (0)
/// or by seconds of battle (1); both ends are always kept. Times are Unix seconds.
class UserBuffAdsModel : public Object {
public:
  explicit UserBuffAdsModel(const Ref<UserBuffAdsEntity>& entity);

  int32_t Key() const;
  int32_t Exp() const;
  int32_t Level() const;
  const Ref<DataBuffAds>& Data() const { return _data; }
  bool CanLevelUp() const;
  bool IsMaxLevel() const;
  Observable<>& OnUpdate() { return _subjectUpdate; }

  bool IsActive(int64_t unixTime) const;
  /// As of the last tick or start.
  bool IsActive() const { return _isActive; }
  int64_t GetRemainTime(int64_t unixTime) const;

  /// Starts the whole duration anew; what was left is not added.
  void Activate(int64_t unixTime);
  /// One second of battle.
  void AddSec();
  void AddExp(int32_t exp);
  /// One level; spare experience stays.
  bool LevelUp();
  Ref<UserBuffAdsEntity> ToEntity() const;

private:
  Ref<UserBuffAdsEntity> _saved;
  Ref<DataBuffAds> _data;
  bool _isActive;
  Subject<> _subjectUpdate;
};
