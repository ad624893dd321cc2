#include "domain/data/raid/DataRaidUser.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

void DataRaidUser::DTO::VisitFields(FieldVisitor& visitor){EACH(FIELDS_ONE, nick, uid, reward, server, heroId,
                                                                Characters, AscendUpgrades, AscendStatus,
                                                                VarkelUpgrades, VarkelAbilities, HaveSkills, BuffAds)}

DataRaidUser::DataRaidUser(const Ref<DTO>& dto)
    : _uid(dto->uid), _nick(dto->nick), _heroId(dto->heroId), _rewardTs(dto->reward), _server(dto->server) {
  for (auto& upgrade : dto->AscendUpgrades) {
    _ascendUpgrades.Add(New<DataAscendUpgrade>(AscendUpgradeMaster::Get(upgrade->Id), upgrade->Level));
  }
  for (auto& upgrade : dto->VarkelUpgrades) {
    _varkelUpgrades.Add(New<DataVarkelUpgrade>(VarkelUpgradeMaster::Get(upgrade->Id), upgrade->Level, 0));
  }
  for (auto& status : dto->AscendStatus) {
    _ascendStatus.Add(New<DataAscendStatus>(AscendStatusMaster::Get(status->Id), status->Level, 0));
  }
  for (auto& buff : dto->BuffAds) _buffAds.Add(New<DataBuffAds>(buff->Key, buff->Level));
  for (auto& entity : dto->HaveSkills) {
    auto skill = New<DataMainSkill>(entity->Id, entity->Level, entity->ALevel);
    if (skill->Master()) _haveSkills.Add(skill);
  }
  for (auto& hero : dto->Characters) {
    auto model = UserAscendCharacterUseCase::GetModel(hero, _ascendUpgrades, _ascendStatus, _varkelUpgrades,
                                                      dto->VarkelAbilities, _buffAds, _haveSkills);
    _characters.Add(model->Data());
  }
}

void DataRaidUser::Rewarded() { _rewardTs = App::Ntp()->UnixTimeMs(); }
