/*
 * Opens the result panel that fits the type of the outcome: the overload is chosen at compile
 * time, and the returned task is the panel's own, so a caller who waits for it waits for
 * InitializeAsync.
 */
#include "app/flow/ending/ModePanels.h"

#include "ui/main/PanelManager.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/reward/result/ModeResultPanels.h"

Task<> ModePanels::ShowResultAsync(Handle<PanelManager> panels, LeagueOutcome outcome) {
  return panels->MakeResult<LeagueResultPanel>()->InitializeAsync(outcome);
}

Task<> ModePanels::ShowResultAsync(Handle<PanelManager> panels, DefenceOutcome outcome) {
  const auto panel = panels->MakeResult<DefenceResultPanel>();
  // Handed over separately, as the call below doesn't pass the reason.
  panel->TellReason(outcome.Reason);
  return panel->InitializeAsync(outcome.Score, outcome.Rewards, outcome.OpensNextLevel);
}

Task<> ModePanels::ShowResultAsync(Handle<PanelManager> panels, NoDieBossOutcome outcome) {
  return panels->MakeResult<NoDieBossResultPanel>()->InitializeAsync(outcome.Score, outcome.Kills, outcome.ScoreFactor,
                                                                     outcome.Rewards, outcome.OpensNextLevel);
}
