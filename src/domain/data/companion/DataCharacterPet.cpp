/*
 * Derives a pet's battle numbers from its level and, once linked, from its owner. ApplyLevel fills
 * the pet's own stats and SetMaster stores the owner's; both end in InitAtk, which rebuilds the
 * cached attack and attack speed, so level and link may change in either order.
 */
#include "domain/data/companion/DataCharacterPet.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"

DataCharacterPet::DataCharacterPet(const Ref<PetMaster>& master, int32_t level) : DataCompanion(master) {
  ApplyLevel(level);
}

std::string DataCharacterPet::Name() const { return Localize::Get("Pet_" + std::to_string(Id()), "Unknown"); }
std::string DataCharacterPet::Desc() const { return Localize::Get("PetDesc_" + std::to_string(Id()), "Unknown"); }

bool DataCharacterPet::IsMaxLevel() const { return Level() >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxPetLevel); }

void DataCharacterPet::ApplyLevel(int32_t level) {
  _hp = 100;
  ApplySharedLevel(level, GlobalConfigMaster::GetInt(E_GlobalConfig::PetMaxForLevelDesign));
  InitAtk();
}

void DataCharacterPet::SetMaster(int64_t ownerAtk, int32_t ownerAtkSpeed) {
  _masterAtk = ownerAtk;
  _masterAtkSpeed = ownerAtkSpeed;
  _isMasterLinked = true;
  InitAtk();
}

void DataCharacterPet::InitAtk() {
  // With an own attack of 500 and an owner's of 2000 a linked pet gets 1000; unlinked it has 500.
  _cacheAtk = _isMasterLinked ? PerMille(_atk, _masterAtk) : _atk;
  _cacheAtkSpeed = _isMasterLinked ? PerMille(_atkSpeed, _masterAtkSpeed) : _atkSpeed;
}
