/*
 * Registers the gallery entries for the title, download and loading scenes and for the account,
 * server and ranking windows. Each entry is a function that gets the driver, brings the game into
 * some state and then opens what is to be seen. The functions above `AddTitleShows` build the
 * made-up data for the larger entries. What an entry writes into shared objects, such as the
 * current user or the terms, has to be there before its window opens.
 */
#include "app/scene/ScLoadingPresenter.h"
#include "app/title/LoginUseCase.h"
#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteRoot.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/social/DataRank.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"
#include "framework/fader/ScreenFader.h"
#include "framework/scene/SceneManager.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/account/CloudUser.h"
#include "platform/account/DeviceAccount.h"
#include "platform/account/Keychain.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Starts.h"
#include "tools/gallery/Gallery.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/kit/dialogs/TextInputPopup.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/TermOfServicePopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

namespace {
Ref<ServerEntity> ServerWithEvents(int32_t number, int32_t status) {
  auto server = New<ServerEntity>();
  server->ServerIndex = number;
  server->Status = status;
  // The number decides what a server shows: 3 is marked as new, 2 has bonuses of 0, and the others
  // have 500 for both.
  server->IsNew = number == 3;
  server->EventBonusCoin = server->EventBonusAscend = number == 2 ? 0 : 500;
  // The end lies 50,000 seconds, nearly 14 hours, ahead of the game's clock, and the start is long
  // past, so both events are running whenever the entry is shown.
  server->EventCoinEnd = server->EventAscendEnd = App::Ntp()->UnixTimeMs() + 50'000'000;
  server->EventCoinStart = server->EventAscendStart = 1;
  return server;
}

void ShowServers(Driver& game) {
  auto servers = New<DataRemoteServer::DTO>();
  // One server for each status from 0 to 2, while the list of accounts has a single entry.
  servers->Servers = {ServerWithEvents(1, 1), ServerWithEvents(2, 2), ServerWithEvents(3, 0)};
  game.Open<ServerSelectPopup>(List<ServerAccount>{{1, "Rowena"}}, New<DataRemoteServer>(servers));
}

void ShowTerms(Driver& game) {
  auto& terms = *App::Firebase()->Remote()->TermOfService();
  // Written through a reference into the remote settings, and before the popup opens, so that it
  // finds all four addresses filled.
  terms.ServiceUrl = terms.ServiceUrlKr = terms.PrivacyUrl = terms.PrivacyUrlKr = "https://example.org";
  game.Open<TermOfServicePopup>(true, true);
  game.Tap("service/check");
}

void ShowTopRankers(Driver& game) {
  List<Ref<DataRank>> rankers;
  // Latin, Korean and Japanese names, so the list needs the glyphs of three scripts.
  for (const char* nick : {"Rowena", "별빛기사", "さくら"}) {
    auto row = New<DataRank::DTO>();
    row->Nick = nick;
    // The row joins the list only at the end of the loop, so the count is still 0, 1 and 2 here.
    // That gives ranks 1 to 3 and the first three heroes of the table, which must have that many.
    row->Rank = rankers.Count() + 1;
    row->HeroId = HeroMaster::GetList()[rankers.size()]->id;
    rankers.Add(New<DataRank>(nick, row));
  }
  App::ScreenFader()->SetTip("Common");
  // The ranking view sits below the fader's own node, so the fader is brought in fully before the
  // view is filled.
  game.Await(App::ScreenFader()->FadeIn());
  game.Await(App::ScreenFader()->GetNode().Find("rankers")->Get<TopRankerView>()->InitializeAsync(rankers, true));
}

void AskWhichSave(Driver&) {
  // Loaded twice to get two saves that start out equal and can then be changed apart from each
  // other.
  const auto here = RepositoryStoreLocal::Load(), there = RepositoryStoreLocal::Load();
  // Taken before either play time is raised: it is the point up to which both saves share their
  // past.
  const int32_t parting = here->UserData->PlayTime;
  // 50 hours come to 180,000,000 milliseconds, against 300,000, or five minutes, for the other
  // save. So this one is older but has been played further, by 36,000 against 600, and neither is
  // plainly ahead.
  here->SaveTs -= TimeSpan::FromHours(50).Ticks / TimeSpan::Millisecond;
  here->UserData->PlayTime += 36'000;
  there->SaveTs -= 300'000;
  there->UserData->PlayTime += 600;
  there->UserData->LastDifficulty = 1;
  // A purchase that the save of this device lacks, so that the choice also concerns something paid
  // for.
  there->UserData->IAP.Add(New<PurchaseLog>());
  there->UserData->IAP.Last()->Tid = "only there";
  LoginUseCase::AskForSaveOfThisDeviceAsync(here, there, parting).Forget();
}
}  // namespace

void AddTitleShows(Gallery& gallery) {
  gallery.Add("PopupPlain-Save", AskWhichSave);
  gallery.Add("ScTitle", [](Driver& game) { game.Wait(2); }, Starts::Title);
  gallery.Add(
      "ScDownload",
      [](Driver& game) {
        Network::SetSignal(Network::Signal::Slow);  // over a good line it is gone before the picture
        Starts::SignUp(game, "Rowena");
        // A short wait, so that the download is still under way when the entry ends.
        game.Wait(0.3);
      },
      Starts::Title);
  gallery.Add("ScLoading", [](Driver& game) {
    SceneManager::LoadSceneAsync<ScLoadingPresenter>().Forget();
    game.Wait(0.2);
  });
  gallery.Add("TopRankerView", ShowTopRankers);
  gallery.Add("UserNameChangePopup", [](Driver& game) { game.Open<UserNameChangePopup>("Rowena", false); });
  gallery.Add("UserNameChangePopup-NewAccount", [](Driver& game) {
    const auto user = App::Firebase()->Auth()->CurrentUser();
    // The account now comes from a keychain in a folder of its own and from asking the player.
    // This is set before the popup opens.
    App::Platform().DeviceAccount =
        New<DeviceAccount>(New<Keychain>(Files::HomeFolder() + "/typed"), DeviceAccount::AskPlayerAsync);
    // Changes the current user itself, not a copy of it.
    user->IsNew = true;
    user->Email = "rowena.of.the.green.hollow@example.org";
    game.Open<UserNameChangePopup>("", true);
  });
  gallery.Add("TermOfServicePopup", ShowTerms);
  gallery.Add("ServerSelectPopup", ShowServers);
  gallery.Add("ServerEventInfoPopup", [](Driver& game) { game.Open<ServerEventInfoPopup>(ServerWithEvents(1, 0)); });
  gallery.Add("InputNumberSimplePopup", [](Driver& game) {
    game.Open<InputNumberSimplePopup>(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT));
  });
  gallery.Add("DescPopup", [](Driver& game) {
    game.Open<DescPopup>(Localize::Get(E_Localize::LeagueInfoTitle), Localize::Get(E_Localize::LeagueDesc), 900);
  });
}
