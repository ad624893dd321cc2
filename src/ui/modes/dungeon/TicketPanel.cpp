/*
 * Connects the entry buttons with the derived panel's EnterAsync and with the advert, and tells
 * the player in a popup when tickets are lacking.
 */
#include "ui/modes/dungeon/TicketPanel.h"

#include "base/App.h"
#include "master/PopupExtension.h"

void TicketPanel::Awake() {
  LadderPanel::Awake();
  OnPress(_entry->EnterButton(), [this] { return EnterAsync(); });
  OnPress(_entry->AdvertButton(), [this] { return WatchAdvertAsync(); });
}

bool TicketPanel::CheckTickets(E_Localize lack) const {
  if (_tickets.HasEnough()) return true;
  PopupExtension::ShowOk(App::Popup(), lack).Forget();
  return false;
}

Task<> TicketPanel::WatchAdvertAsync() {
  co_await _tickets.WatchAdvertAsync();
  // Shows the new count at once instead of at the next second's tick.
  UpdateButtons();
}
