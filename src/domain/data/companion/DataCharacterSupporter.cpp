/*
 * Derives a supporter's battle numbers from its level and its owner. ApplyLevel and SetMaster both
 * end in InitStatus, which rebuilds the cached attack, hit points and recovery that the getters
 * return. A new level keeps the link, so the owner's last known numbers are applied to the new
 * stats.
 */
#include "domain/data/companion/DataCharacterSupporter.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"

DataCharacterSupporter::DataCharacterSupporter(const Ref<SupporterMaster>& master, int32_t level)
    : DataCompanion(master) {
  ApplyLevel(level);
}

std::string DataCharacterSupporter::Name() const {
  return Localize::Get("Supporter_" + std::to_string(Id()), "Unknown");
}

std::string DataCharacterSupporter::Desc() const {
  return Localize::Get("SupporterDesc_" + std::to_string(Id()), "Unknown");
}

bool DataCharacterSupporter::IsMaxLevel() const {
  return Level() >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxSupporterLevel);
}

void DataCharacterSupporter::ApplyLevel(int32_t level) {
  // This is the level where the stat line reaches its maximum, a setting apart from the cap that
  // IsMaxLevel tests.
  int32_t levelmax = GlobalConfigMaster::GetInt(E_GlobalConfig::SupporterMaxForLevelDesign);
  ApplySharedLevel(level, levelmax);
  _hp = GetLevelDesign(1, level, levelmax, _master->HpMin, _master->HpMax, 1, 1);
  _recoveryHp = GetLevelDesign(1, level, levelmax, _master->RecoveryHpMin, _master->RecoveryHpMax, 1, 1);
  InitStatus();
}

void DataCharacterSupporter::SetMaster(int64_t ownerAtk, int64_t ownerHp) {
  _masterAtk = ownerAtk;
  _masterHp = ownerHp;
  _isMasterLinked = true;
  InitStatus();
}

void DataCharacterSupporter::InitStatus() {
  _cacheAtkSpeed = _atkSpeed;
  if (!_isMasterLinked) {
    _cacheAtk = _atk;
    _cacheHp = _hp;
    _cacheHpRecovery = _recoveryHp;
    return;
  }
  // An own attack of 500, a factor of 1.2 and an owner's attack of 1000 give 600.
  _cacheAtk = RoundEven64(DataCharacterExtension::ConvertIntToRate(_atk) * _attackFactor * float(_masterAtk));
  _cacheHp = PerMille(_hp, _masterHp);
  int32_t recoveryRate = GlobalConfigMaster::GetInt(E_GlobalConfig::RecoveryHpRateSupporter);
  // Has to come after the cached hit points, since a share of them is added to the flat recovery:
  // 10 with a rate of 20 and 5000 hit points gives 110.
  _cacheHpRecovery = _recoveryHp + PerMille(recoveryRate, _cacheHp);
}
