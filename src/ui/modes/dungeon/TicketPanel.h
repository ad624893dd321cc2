#pragma once
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/LadderPanel.h"
#include "ui/modes/dungeon/ModeTickets.h"

enum class E_Localize : int32_t;

/// The base of the panels whose battles cost tickets.
class TicketPanel : public LadderPanel {
protected:
  void Awake() override;
  void UpdateButtons() override { _entry->UpdateView(_tickets); }
  /// Pays for the chosen level and begins its battle.
  virtual Task<> EnterAsync() = 0;
  /// Tells the player where they have too few.
  bool CheckTickets(E_Localize lack) const;

  ModeTickets _tickets;
  Handle<TicketButtons> _entry;
  FIELDS(_entry)

private:
  Task<> WatchAdvertAsync();
};
