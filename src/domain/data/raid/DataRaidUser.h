#pragma once
#include "engine/core/Fields.h"

class DataAscendStatus;
class DataAscendUpgrade;
class DataBuffAds;
class DataCharacterHero;
class DataMainSkill;
class DataVarkelUpgrade;
struct UserAscendCharacterEntity;
struct UserAscendStatusEntity;
struct UserAscendUpgradeEntity;
struct UserBuffAdsEntity;
struct UserEquipSkill;
struct UserMainSkillEntity;
struct UserVarkelUpgradeEntity;

/// A member of a raid, as strong as they were when they joined.
class DataRaidUser : public Object {
public:
  struct DTO : Record {
    std::string nick, uid;
    int64_t reward = 0;  ///< When the reward was taken, in Unix milliseconds; 0 before.
    int64_t server = 0;
    int32_t heroId = 0;
    List<Ref<UserAscendCharacterEntity>> Characters;
    List<Ref<UserAscendUpgradeEntity>> AscendUpgrades;
    List<Ref<UserAscendStatusEntity>> AscendStatus;
    List<Ref<UserVarkelUpgradeEntity>> VarkelUpgrades;
    List<Ref<UserEquipSkill>> VarkelAbilities;
    List<Ref<UserMainSkillEntity>> HaveSkills;
    List<Ref<UserBuffAdsEntity>> BuffAds;

    void VisitFields(FieldVisitor& visitor) override;
  };

  explicit DataRaidUser(const Ref<DTO>& dto);

  const std::string& Uid() const { return _uid; }
  const std::string& Nick() const { return _nick; }
  int32_t HeroId() const { return _heroId; }
  int64_t Server() const { return _server; }
  const List<Ref<DataCharacterHero>>& Characters() const { return _characters; }
  const List<Ref<DataAscendUpgrade>>& AscendUpgrades() const { return _ascendUpgrades; }
  const List<Ref<DataAscendStatus>>& AscendStatus() const { return _ascendStatus; }
  const List<Ref<DataVarkelUpgrade>>& VarkelUpgrades() const { return _varkelUpgrades; }
  const List<Ref<DataMainSkill>>& HaveSkills() const { return _haveSkills; }
  const List<Ref<DataBuffAds>>& BuffAds() const { return _buffAds; }

  int64_t RewardTs() const { return _rewardTs; }
  void Rewarded();

private:
  std::string _uid, _nick;
  int32_t _heroId;
  int64_t _rewardTs, _server;
  List<Ref<DataCharacterHero>> _characters;
  List<Ref<DataAscendUpgrade>> _ascendUpgrades;
  List<Ref<DataAscendStatus>> _ascendStatus;
  List<Ref<DataVarkelUpgrade>> _varkelUpgrades;
  List<Ref<DataMainSkill>> _haveSkills;
  List<Ref<DataBuffAds>> _buffAds;
};
