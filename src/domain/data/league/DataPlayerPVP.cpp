#include "domain/data/league/DataPlayerPVP.h"

#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

namespace {
/// What `make` gives for each record, where it gives anything. The records come from another player's game, which may
/// have other tables, and their list may be missing or have holes.
template <class Entity, class Make>
auto RebuildAll(const List<Ref<Entity>>& records, Make make) {
  List<std::invoke_result_t<Make, const Ref<Entity>&>> built;
  if (!records) return built;
  for (auto& record : records) {
    if (!record) continue;
    if (auto one = make(record)) built.Add(one);
  }
  return built;
}

template <class Data>
Ref<Data> IfInTables(Ref<Data> data) {
  return data->Master() ? data : nullptr;
}
}  // namespace

DataPlayerPVP::DataPlayerPVP(const Ref<DTO>& dto) { Initialize(dto); }

void DataPlayerPVP::Initialize(const Ref<DTO>& dto) {
  nick = dto->nick;
  uid = dto->uid;
  win = dto->win;
  lose = dto->lose;
  battle_rate = dto->battle_rate;
  play_time = dto->pt;

  AscendUpgrades = RebuildAll(dto->AscendUpgrades, [](auto& upgrade) {
    auto row = AscendUpgradeMaster::Get(upgrade->Id);
    return row ? New<DataAscendUpgrade>(row, upgrade->Level) : nullptr;
  });
  AscendStatus = RebuildAll(dto->AscendStatus, [](auto& status) {
    auto row = AscendStatusMaster::Get(status->Id);
    return row ? New<DataAscendStatus>(row, status->Level, 0) : nullptr;
  });
  VarkelUpgrades = RebuildAll(dto->VarkelUpgrades, [](auto& upgrade) {
    auto row = VarkelUpgradeMaster::Get(upgrade->Id);
    return row ? New<DataVarkelUpgrade>(row, upgrade->Level, 0) : nullptr;
  });
  VarkelAbilities = RebuildAll(dto->VarkelAbilities, [](auto& ability) { return ability; });
  BuffAds = RebuildAll(dto->BuffAds, [](auto& buff) { return IfInTables(New<DataBuffAds>(buff->Key, buff->Level)); });
  HaveSkills = RebuildAll(dto->HaveSkills, [](auto& skill) {
    return IfInTables(New<DataMainSkill>(skill->Id, skill->Level, skill->ALevel));
  });
  Characters = RebuildAll(dto->Characters, [this](auto& snapshot) {
    auto hero = UserAscendCharacterUseCase::GetModel(snapshot, AscendUpgrades, AscendStatus, VarkelUpgrades,
                                                     VarkelAbilities, BuffAds, HaveSkills);
    return hero ? hero->Data() : nullptr;
  });
}

Ref<DataCharacterHero> DataPlayerPVP::GetCharacterMain() const {
  return Characters.empty() ? nullptr : Characters.First();
}

Ref<DataCharacterHero> DataPlayerPVP::GetCharacterShadow() const {
  return Characters.size() < 2 ? nullptr : Characters.Last();
}
