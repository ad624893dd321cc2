#pragma once
#include <limits>
#include <string>

#include "engine/core/Ref.h"

enum class E_TIMESTAMP : int32_t;
enum class E_TIME_LOGIC : int32_t;
struct DataRemoteTimeStamp;
struct TimeStampMaster;

/// How one timer is measured and how long it runs. One without a rule is never due.
struct DataTimeStamp : Object {
  explicit DataTimeStamp(const Ref<TimeStampMaster>& master);
  explicit DataTimeStamp(const Ref<DataRemoteTimeStamp>& remote);

  E_TIME_LOGIC time_logic{};
  E_TIMESTAMP type{};
  /// Seconds since the stamp; of a `Daily` one the hours between two resets.
  int32_t RequireTime = std::numeric_limits<int32_t>::max();
  bool IsValid = false;

private:
  void SetRule(const std::string& stampType, int32_t time, const std::string& logicType);
};
