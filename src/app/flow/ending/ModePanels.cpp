#include "app/flow/ending/ModePanels.h"

#include "base/App.h"
#include "engine/core/Format.h"
#include "master/PopupExtension.h"
#include "ui/main/PanelManager.h"

Task<> ModePanels::ShowResultAsync(LeagueOutcome outcome) {
  return PopupExtension::ShowOkText(
      App::Popup(), Format("{0} : {1}\n+{2:N0}", outcome.Kills, outcome.EnemyKills, outcome.Score.Total));
}

Task<> ModePanels::ShowResultAsync(DefenceOutcome outcome) {
  return PanelManager::Instance()->ShowRewardMulti(outcome.Rewards, Format("{0:N0}", outcome.Score), true);
}

Task<> ModePanels::ShowResultAsync(NoDieBossOutcome outcome) {
  return PanelManager::Instance()->ShowRewardMulti(outcome.Rewards, Format("{0:N0}", outcome.Score), true);
}
