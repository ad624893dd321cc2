/*
 * Registers shows of plain popups, system text, the tutorial box, the fader and the connecting
 * view. Most are started with Forget, so the step ends while they still show.
 */
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/TutorialBox.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/fader/ScreenFader.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PopupExtension.h"
#include "master/text/Localize.h"
#include "tools/gallery/Gallery.h"

void AddDialogShows(Gallery& gallery) {
  gallery.Add("PopupPlain-Ok",
              [](Driver&) { PopupExtension::ShowOk(App::Popup(), "SYSTEM_ERROR_FILE_DOWNLOAD").Forget(); });
  gallery.Add("PopupPlain-YesNo", [](Driver&) { PopupExtension::ShowYesNo(App::Popup(), "AskDataReset").Forget(); });
  gallery.Add("PopupPlain-Error", [](Driver&) {
    PopupExtension::ShowErrorAsync(App::Popup(), "SYSTEM_ERROR_NETWORK_COMMON", 503).Forget();
  });

  gallery.Add("SystemTextCanvas",
              [](Driver&) { App::SystemTextCanvas()->Show(Localize::Get("SYSTEM_ERROR_NOT_ENOUGH_GEM")).Forget(); });
  gallery.Add("TutorialBox", [](Driver&) {
    // The button goes below a canvas of its own in the active scene, and the box is then looked up
    // below the button, so the copies must be made in this order.
    auto canvas = Prefab::Load("Prefab/SystemTextCanvas")->CopyTo(Scenes::Active()->Top());
    auto button = Prefab::Load("Prefab/Gallery/TutorialButton")->CopyTo(*canvas);
    button->GetBelow<TutorialBox>(true)->Play(60).Forget();
  });
  gallery.Add("ScreenFader", [](Driver& game) {
    game.Wait(5);  // no tip comes sooner
    App::ScreenFader()->SetTip("First");
    // The tip is set before the fade, and the fade is awaited so that the step ends with the
    // screen covered.
    game.Await(App::ScreenFader()->FadeIn());
  });
  gallery.Add("ConnectingView", [](Driver&) {
    Prefab::Load("Prefab/Connecting")->CopyTo(Scenes::Active()->Top());
    // Nothing in this step ends the connection again, so the count stays raised while the show is
    // looked at.
    ConnectingCounter::Connect();
  });
}
