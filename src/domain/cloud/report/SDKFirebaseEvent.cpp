/*
 * Turns what happens in the game into named analytics events with a few parameters. The public
 * methods pick the name and the values, those for shops and battles through a shared helper, and
 * everything ends in `Send`, which does nothing while no analytics object is set.
 */
#include "domain/cloud/report/SDKFirebaseEvent.h"

#include "base/App.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/score/Formula.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "master/define/E_Language.h"
#include "master/define/E_Mission.h"
#include "master/define/EquipEnums.h"
#include "master/define/GrowthEnums.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/mode/PvpDifficultyMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "platform/reports/Analytics.h"

namespace {
// Integer division cuts the remainder: stage 57 gives 5, then 50; stages 1 to 9 give 0.
std::string StageStep(int32_t stage) { return std::to_string(stage / 10 * 10); }

std::string PowerStep(const Ref<DataCharacterHero>& hero) {
  // A power of 123,456 is told as 120000, one below zero as 0.
  return std::to_string(std::max<int64_t>(0, App::Formula()->GetBattleRate(hero) / 10000 * 10000));
}
}  // namespace

void SDKFirebaseEvent::Send(std::string_view event, Parameters parameters) {
  if (_analytics) _analytics->Send(event, parameters);
}

void SDKFirebaseEvent::PurchaseError(const std::string& user, const std::string& action) {
  Send("PurchaseError", {{"User", user}, {"PurchaseError", action}});
}

void SDKFirebaseEvent::SendShop(const char* event, const Ref<DataShop>& shop) {
  // The master row's name is preferred; a shop entry without a row gives its own.
  Send(event, {{"ItemName", shop->Master() ? shop->Master()->Name : shop->Name()}, {"ItemId", shop->ShopId()}});
}

void SDKFirebaseEvent::ShowAds(const std::string& type) { Send("ShowAds", {{"AdsType", type}}); }

void SDKFirebaseEvent::DataReset() {
  auto user = App::Repository()->User()->Get();
  // Where there is no user record, world 1 is told.
  Send("DataReset", {{"BestWorld", std::to_string(user ? user->BestRecordWorld : 1)}});
}

void SDKFirebaseEvent::ChangeLanguage(E_Language language, E_Language from) {
  Send("ChangeLanguage", {{"Language", ToText(language)}, {"FromLanguage", ToText(from)}});
}

void SDKFirebaseEvent::ChangeCharacter(int32_t heroId) {
  auto hero = HeroMaster::Get(heroId);
  // An unknown id is logged and sends no event.
  if (!hero) return LogError("not found hero : " + std::to_string(heroId));
  Send("ChangeCharacter", {{"Character", hero->Name}});
}

void SDKFirebaseEvent::SendStage(const char* prefix, const Ref<DataWorld>& world, const Ref<DataCharacterHero>& hero) {
  // The world type becomes part of the event's name, so each type has events of its own.
  std::string event = prefix + ToText(world->WorldType());
  if (world->WorldType() == E_WorldType::Normal) {
    Send(event, {{"Stage", StageStep(world->CurrentStage())}, {"BattlePower", PowerStep(hero)}});
  } else if (world->WorldType() == E_WorldType::League) {
    // A league battle tells no stage, only the power.
    Send(event, {{"BattlePower", PowerStep(hero)}});
  } else if (auto stage = As<DataStageRoomBattle>(world->DataStage())) {
    // Other worlds name the exact stage by world and index, without steps. Where the current stage
    // is no `DataStageRoomBattle`, nothing is sent.
    auto& row = *stage->Master();
    Send(event, {{"World", std::to_string(row.World)}, {"Index", row.Index}, {"BattlePower", PowerStep(hero)}});
  }
}

void SDKFirebaseEvent::UpdateBestStage(int32_t stage) { Send("BestStage", {{"Stage", StageStep(stage)}}); }

void SDKFirebaseEvent::SelectLeague(const Ref<PvpDifficultyMaster>& difficulty) {
  // Null is passed over: no difficulty, no event.
  if (difficulty) Send("LeagueBattleStart", {{"Difficulty", difficulty->Difficulty}});
}

void SDKFirebaseEvent::SelectRandomAbility(const Ref<DataCharacterAbility>& ability) {
  Send("SelectRandomAbility", {{"Ability", ability->SkillId()}});
}

void SDKFirebaseEvent::Ascend(int32_t stage, const Ref<DataCharacterHero>& hero, int32_t count) {
  // The count goes out as a number, the stage and the power as text.
  Send("Ascend", {{"Stage", StageStep(stage)}, {"BattlePower", PowerStep(hero)}, {"AscendCount", count}});
}

void SDKFirebaseEvent::AscendUpgrade(const Ref<DataAscendUpgrade>& upgrade) {
  Send("AscendUpgrade",
       {{"AscendUpgradeType", ToText(upgrade->Type())}, {"AscendUpgradeLevel", std::to_string(upgrade->Level())}});
}

void SDKFirebaseEvent::EquipUpgrade(const Ref<DataEquip>& equip) {
  // Only the kind of equipment is told, not which piece.
  Send("EquipUpgrade", {{"EquipType", ToText(equip->EquipType())}});
}

void SDKFirebaseEvent::FusionEquip(int32_t grade, bool isMulti) {
  Send(isMulti ? "FusionEquip" : "FusionEquip10x", {{"Grade", grade}});  // this way round, as reports know them
}

void SDKFirebaseEvent::OfflineReward(float minutes, bool isDoubled) {
  // Minutes become whole hours: 125 / 60 is about 2.08 and is told as 2.
  Send(isDoubled ? "OfflineReward2x" : "OfflineReward", {{"Time", std::to_string(RoundEven(minutes / 60))}});
}

void SDKFirebaseEvent::MissionClear(const Ref<DataMission>& mission) {
  Send("MissionClear", {{"MissionCategory", ToText(mission->Category())},
                        {"MissionType", ToText(mission->Mission())},
                        {"MissionId", mission->MissionId()}});
}
