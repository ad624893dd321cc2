/*
 * Holds a raid member's identity, reward stamp and team. The constructor takes them from a `DTO`,
 * whose `TeamRecord` base is what the team is rebuilt from, and the list getters pass on the
 * rebuilt lists by reference. They stay valid only as long as the member does.
 */
#pragma once
#include "domain/data/league/RebuiltTeam.h"

/// A member of a raid, as strong as they were when they joined.
class DataRaidUser : public Object {
public:
  struct DTO : TeamRecord {
    std::string nick, uid;
    int64_t reward = 0;  ///< When the reward was taken, in Unix milliseconds; 0 before.
    int64_t server = 0;
    int32_t heroId = 0;
    FIELDS(nick, uid, reward, server, heroId)
  };

  explicit DataRaidUser(const Ref<DTO>& dto);

  const std::string& Uid() const { return _uid; }
  const std::string& Nick() const { return _nick; }
  int32_t HeroId() const { return _heroId; }
  int64_t Server() const { return _server; }
  const List<Ref<DataCharacterHero>>& Characters() const { return _team.Characters; }
  const List<Ref<DataAscendUpgrade>>& AscendUpgrades() const { return _team.AscendUpgrades; }
  const List<Ref<DataAscendStatus>>& AscendStatus() const { return _team.AscendStatus; }
  const List<Ref<DataVarkelUpgrade>>& VarkelUpgrades() const { return _team.VarkelUpgrades; }
  const List<Ref<DataMainSkill>>& HaveSkills() const { return _team.HaveSkills; }
  const List<Ref<DataBuffAds>>& BuffAds() const { return _team.BuffAds; }

  int64_t RewardTs() const { return _rewardTs; }
  // Stamps this object with the time of `App::Ntp()` and writes no record; a second call moves the
  // stamp.
  void Rewarded();

private:
  std::string _uid, _nick;
  int32_t _heroId;
  int64_t _rewardTs, _server;
  RebuiltTeam _team;
};
