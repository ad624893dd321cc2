/*
 * Registers the ascension popups. Most are reached from AscendPopup by a list of taps, after the
 * user has been given points and a last ascend stage of 0; the shop opens directly.
 */
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/ascension/AscendPopup.h"
#include "ui/ascension/AscendPopupShopView.h"

namespace {

void AddInAscension(Gallery& gallery, std::string name, std::vector<std::string> taps) {
  // The step runs after this function has returned, so it keeps its own copy of the taps. They are
  // done in order, each on what the one before has opened; an empty list leaves the first popup.
  gallery.Add(std::move(name), [taps](Driver& game) {
    auto user = PlaySession::CurrentUser();
    user->UpdateLastAscendStage(0);
    user->AddAscendPoint(1200);
    game.Open<AscendPopup>(1, 7);
    for (auto& name : taps) game.Tap(name);
    game.Wait(0.5);
  });
}

}  // namespace

void AddAscensionShows(Gallery& gallery) {
  AddInAscension(gallery, "AscendPopup", {});
  AddInAscension(gallery, "AscendConfirmPopup", {"ascend"});
  AddInAscension(gallery, "AscendUpgradeInfoPopup", {"summary"});
  AddInAscension(gallery, "AscendStatusUpPopup", {"stats"});
  AddInAscension(gallery, "AscendExchangePopup", {"stats", "trade", "blocks"});
  gallery.Add("AscendShopPopup", [](Driver& game) { game.Open<AscendShopPopup>(); });
}
