/*
 * Builds complete saves by playing a scripted career on top of the starting save. `Make` first
 * replaces the repository, then runs the script for the chosen player, and writes the result to
 * the device last. The order within a script counts: gear is collected before it is worn, and
 * stages are cleared before an ascension.
 */
#include "tools/players/SamplePlayers.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/stage/WorldMaster.h"
#include "tools/players/Career.h"

namespace {

void BeginAsNewPlayer() {
  auto save = Json::Read<Ref<RepositoryStoreLocal>>(Content::Read("Service/StartingSave.json").value());
  save->UserData->OpenId = "SAMPLE01";
  save->UserData->Nickname = "Wren";
  save->UserData->Server = 1;
  // The clock gives seconds and the save wants milliseconds.
  save->UserData->CreateTs = App::Ntp()->UnixTime() * 1000;
  App::Repository()->Set(save);
}

int32_t LastNormalWorld() {
  // Stays at 1 if the table has no normal world.
  int32_t last = 1;
  for (auto& row : WorldMaster::By<&WorldMaster::WorldType>(ToText(E_WorldType::Normal))) {
    last = std::max(last, row->World);
  }
  return last;
}

void PlayFirstWorld() {
  Career career;
  career.ClearStagesThrough(1);
  career.CollectEquipment(40, 2);
  career.WearBestEquipment(18);
  career.CollectSkills(2, 10, 5);
  career.Research(2);
  career.GrantEveryItem(5);
  career.Grant(E_ItemType::Coin, 0, 20'000);
  career.Grant(E_ItemType::Gem, 0, 1'500);
  career.Grant(E_ItemType::Ruby, 0, 100);
  career.Fight(10, 0);
  career.Settle();
}

void PlayForMonths() {
  Career career;
  career.CollectEquipment(100, 4);
  career.CollectHeroes(30);
  career.CollectSkills(4, 500, 30);
  for (int32_t run = 0; run < SamplePlayers::LateAscensions; ++run) {
    career.ClearStagesThrough(LastNormalWorld());
    // The gear goes from level 20 in the first run to 65 in the tenth, and the hero from 20 to 29.
    career.WearBestEquipment(20 + 5 * run);
    career.Fight(20 + run, 10);
    career.Ascend();
  }
  // The last run ended in an ascension, so the worlds are cleared once more and the player stands
  // at their end.
  career.ClearStagesThrough(LastNormalWorld());

  career.BuyUpgrades(900);
  career.RollHeroAbilities();
  career.Research(10);
  // Fills up from what is still held to the full number. The best pieces are then chosen again,
  // and only those are refined.
  career.CollectEquipment(SamplePlayers::LatePieces, 4);
  career.WearBestEquipment(225);
  career.RefineWornEquipment(5);
  career.CollectRunes();
  career.CollectPets();
  career.GrantEveryItem(500);
  career.Grant(E_ItemType::UserExp, 0, 100'000);
  career.Grant(E_ItemType::Coin, 0, 48'000'000);
  career.Grant(E_ItemType::Gem, 0, 25'000);
  career.Grant(E_ItemType::Ruby, 0, 12'000);
  career.Grant(E_ItemType::MonthlyFee, MonthlyFeeMaster::GetList().First()->Key, 1);
  career.PlayADay();
  career.Fight(100, 24);
  career.Settle();
}

}  // namespace

void SamplePlayers::Make(E_SamplePlayer player) {
  BeginAsNewPlayer();
  // `New` matches neither line and stays the bare starting save.
  if (player == E_SamplePlayer::FirstWorld) PlayFirstWorld();
  if (player == E_SamplePlayer::Late) PlayForMonths();
  New<RepositoryStoreLocal>()->UpdateWithSave();
}
