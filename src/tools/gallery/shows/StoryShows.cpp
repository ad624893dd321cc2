/*
 * Registers two gallery entries that start the same story animation, let go of its task and wait;
 * the second also taps it and waits again.
 */
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/PanelManager.h"

void AddStoryShows(Gallery& gallery) {
  gallery.Add("CharacterTextAnimationPanel", [](Driver& game) {
    PanelManager::Instance()->ShowStoryAnimation("FirstStart", 0).Forget();
    game.Wait(1);
  });
  gallery.Add("CharacterTextAnimationPanel-Answer", [](Driver& game) {
    PanelManager::Instance()->ShowStoryAnimation("FirstStart", 0).Forget();
    game.Wait(1);
    game.Tap("story");
    game.Wait(1);
  });
}
