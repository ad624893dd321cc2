#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Ref.h"

struct DataTimeStamp;
struct UserTimeStampEntity;

/// A stamp with the rule that tells when its action is due again: after some seconds, or at the next reset of the day.
/// The remote settings' rule goes before the table's; a key with neither is never due.
class UserTimeStampModel : public Object {
public:
  explicit UserTimeStampModel(const Ref<UserTimeStampEntity>& entity);

  const std::string& Key() const { return _key; }
  const Ref<DataTimeStamp>& Data() const { return _data; }
  DateTime StampTime() const { return _stampTime; }
  /// As it is stored.
  int64_t Ticks() const { return _stampTime.Ticks() / 1000 * 1000; }
  bool IsValid() const;

  /// Now. The store learns of it by `UserTimeStampUseCase::Update`.
  void Stamp();
  /// The same, with the player's stage.
  void StampAt(int32_t world, int32_t stage);
  /// 0 where the stamp has none.
  int32_t World() const { return _world; }
  int32_t Stage() const { return _stage; }

  /// The rate stretches an interval; daily rules don't heed it.
  bool IsTimeAvailable(float timeRate = 1) const;
  /// Never while the server's time is unknown.
  bool IsTimeCompleteByDaily() const;
  DateTime GetNextTimeByDaily() const;
  TimeSpan GetElapsedTime() const;
  double GetElapsedTimeBySec() const { return GetElapsedTime().TotalSeconds(); }
  /// Negative once the interval has passed.
  TimeSpan GetRemainTimeTimespan() const;
  std::string GetRemainTime() const;

  Ref<UserTimeStampEntity> ToEntity() const;

private:
  std::string _key;
  Ref<DataTimeStamp> _data;
  DateTime _stampTime;
  int32_t _world, _stage;
};
