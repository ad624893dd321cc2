/*
 * Turns a timer rule from a table row or a remote setting into one common form, through SetRule.
 */
#include "domain/data/timer/DataTimeStamp.h"

#include "domain/cloud/remote/DataRemoteRoot.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_TIMESTAMP.h"

DataTimeStamp::DataTimeStamp(const Ref<TimeStampMaster>& master) {
  // A null source leaves IsValid false and RequireTime at its maximum, which marks the timer as
  // having no rule.
  if (master) SetRule(master->StampType, master->Time, master->LogicType);
}

DataTimeStamp::DataTimeStamp(const Ref<DataRemoteTimeStamp>& remote) {
  if (remote) SetRule(remote->StampType, remote->Time, remote->LogicType);
}

void DataTimeStamp::SetRule(const std::string& stampType, int32_t time, const std::string& logicType) {
  type = ParseEnum<E_TIMESTAMP>(stampType);
  time_logic = ParseEnum<E_TIME_LOGIC>(logicType);
  RequireTime = time;
  IsValid = true;
}
