/*
 * Lists the stations of the tour in order, and prepares the game for those that need it. Where a
 * preparation changes settings or the player, it restarts the game, so that play goes on from the
 * changed state. ComeBackWith is the common frame for changes to the player and takes them as a
 * function. The list follows one player, so a station without a preparation goes on with what the
 * ones before it left.
 */
#include "tools/playtest/tour/Stations.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/scene/Scenes.h"
#include "framework/save/SaveDataManager.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/item/EquipMaster.h"
#include "tools/players/SampleGear.h"
#include "tools/players/SamplePlayers.h"
#include "tools/playtest/LeagueRivals.h"

namespace {
/// The operator's settings: a second server, and an event on the first.
void OpenASecondServer() {
  std::string settings = Content::Read("Service/Settings.json").value();
  const std::string first = R"({ "ServerIndex": 1,)";
  // The second server goes in front of the first, which gains its event by the same replacement.
  // The text in first must occur exactly so in the file; otherwise find gives npos and replace
  // throws.
  settings.replace(settings.find(first), first.size(),
                   R"({ "ServerIndex": 2, "IsNew": 1 }, )" + first + R"( "EventBonusCoin": 200,)");
  // Without a document, nobody is asked to agree.
  settings.insert(1, R"("term_of_service": { "ServiceUrlKr": "https://example.org" },)");
  (void)Files::Write(Files::HomeFolder() + "/server/settings.json", settings);
}

/// What the player has changes before the battle opens.
void ComeBackWith(Driver& game, const std::function<void()>& change) {
  // The order counts: change needs the new game to be there, and the repository has to be renewed
  // after it and before the battle opens.
  game.Restart(TimeSpan::FromHours(1), [=](Driver& driver) {
    Starts::NewGame(driver);
    change();
    App::Repository()->InPlay() = {};  // the records have changed below it
    New<RepositoryStoreLocal>()->UpdateWithSave();
    Starts::WaitForBattle(driver);
  });
}

/// Only there the terms are asked about.
void StartInKorea(Driver& game) {
  OpenASecondServer();
  SaveDataManager::Store().SetInt("TermOfService", 0);
  game.Restart();
}

void StandBeforeABoss(Driver& game, int32_t world, int32_t stage) {
  ComeBackWith(game, [=] {
    auto user = App::Repository()->User()->Get();
    user->TutorialStep = 20;
    user->LastStageKill = 10000;
    user->LastWorld = user->BestRecordWorld = world;
    user->LastStageIndex = user->BestRecordStageIndex = stage;
    // Adds experience point by point until the model reaches level 2; the line below then takes
    // one point back. A player already at level 2 skips the loop and just loses that point.
    for (UserDataModel model(user); model.Level() < 2; ++user->Exp) model.AddExp(1);
    --user->Exp;  // so that any victory raises the account's level
  });
}

void StandBeforeTheFirstBoss(Driver& game) {
  // Saved before the restart that follows, so that the game comes up in English.
  OptionSaveData::Instance()->LanguageIndex = int32_t(E_Language::Eng);
  OptionSaveData::Instance()->Save();
  StandBeforeABoss(game, 1, 1);
}

void StandBeforeAFarBoss(Driver& game) { StandBeforeABoss(game, 7, 10); }

void BecomeRich() {
  Starts::Become(E_SamplePlayer::Late);
  auto user = App::Repository()->User()->Get();
  user->LastQuestIndex =
      std::max(user->LastQuestIndex, GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex));
  user->AscendCount = 15;
  user->LastAscend = 0;
  for (auto& row : ContentsControlMaster::GetList()) {
    // Rows may share a stamp, and the check keeps it from being added twice.
    if (!user->StoryStamp.Contains(row->StoryStamp)) user->StoryStamp.Add(row->StoryStamp);
  }
  const int32_t mythic = 2;
  SampleGear::Wear(PlaySession::CurrentHero()->Equips()[1]->DataEquip()->Master()->id, mythic);
}

void PlayForMonths(Driver& game) { ComeBackWith(game, BecomeRich); }

/// Early on a run, but so that its rush gets past stage 30, which opens abilities.
void BeginARun(Driver& game) {
  ComeBackWith(game, [] {
    BecomeRich();
    auto user = App::Repository()->User()->Get();
    // Set after BecomeRich, so that these values stand over whatever the sample player brought.
    user->LastWorld = 4;
    user->LastStageIndex = 3;
  });
}

void SleepANight(Driver& game) {
  game.PutAway();
  game.Restart(TimeSpan::FromHours(8), Starts::NewBattle);
}

void GoToTheTitle(Driver& game) { game.Restart({}, Starts::Title); }
}  // namespace

// The order is part of the meaning: the ticket, the gift box and the gear use the player made rich
// before them, and auto battle follows the night. Explorer passes over a button whose path ends in
// "/autoBattle", so it is reached through its own station.
std::vector<Station> AllStations() {
  return {
      {"the first start", StartInKorea, {}},
      {"the first boss", StandBeforeTheFirstBoss, {"progress/boss"}},
      {"a boss too strong", StandBeforeAFarBoss, {"progress/boss"}},
      {"the main screen, months later", PlayForMonths, {}, true},
      {"a ticket for gear", nullptr, {"idle/more", "items/button", "bag/item[1]", "use"}},
      {"the gift box", nullptr, {"idle/more", "gifts/button"}},
      {"mythic gear", nullptr, {"heroTab", "picture/helmet", "works/legend", "abyss"}},
      {"the league", [](Driver&) { InviteLeagueRivals(); }, {"leagueTab"}},
      {"the ascension", BeginARun, {"ascend/button", "content/ascend", "yes"}},
      {"the morning after", SleepANight, {}},
      {"auto battle", nullptr, {"autoBattle"}},
      {"the title", GoToTheTitle, {}, true},
  };
}
