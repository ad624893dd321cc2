/*
 * Adds the result panels and popups, with one reward item view, to the shared `TypeRegistry`.
 */
#include "ui/reward/result/ResultTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/reward/result/BattleContinuePopup.h"
#include "ui/reward/result/BattleResultView.h"
#include "ui/reward/result/CharacterLevelUpAnimationPanel.h"
#include "ui/reward/result/DontGiveUpPopup.h"
#include "ui/reward/result/GameResultPanel.h"
#include "ui/reward/result/ModeResultPanels.h"
#include "ui/reward/result/UserLevelUpPanel.h"

// Has to run before the registry is asked for one of these types; a new panel needs its own entry
// here.
void RegisterResultTypes() {
  TypeRegistry::Shared()
      .Add<GameClearPanel, GameOverPanel, BossRushOverPanel, UserLevelUpPanel, CharacterLevelUpAnimationPanel,
           BattleContinuePopup, DontGiveUpPopup, DefenceResultPanel, NoDieBossResultPanel, BattleResultView,
           BattleResultViewRewardItem>();
}
