/*
 * Copies a member's record into fields and rebuilds the team from it once, at construction.
 */
#include "domain/data/raid/DataRaidUser.h"

#include "base/App.h"
#include "base/time/NTP.h"

DataRaidUser::DataRaidUser(const Ref<DTO>& dto)
    : _uid(dto->uid), _nick(dto->nick), _heroId(dto->heroId), _rewardTs(dto->reward), _server(dto->server) {
  _team.Rebuild(*dto);
}

void DataRaidUser::Rewarded() { _rewardTs = App::Ntp()->UnixTimeMs(); }
