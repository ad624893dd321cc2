/*
 * Adds the component classes of the reward screens and of their odds views to the shared type
 * registry; a new component of this folder has to join one of the lists for prefabs to know it.
 */
#include "ui/reward/RewardTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/reward/GachaMoreButton.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/RewardListView.h"
#include "ui/reward/RewardPanel.h"
#include "ui/reward/odds/ChestLevelView.h"
#include "ui/reward/odds/TreasureGroupProbPopup.h"
#include "ui/reward/odds/TreasureGroupProbView.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"

void RegisterRewardTypes() {
  TypeRegistry::Shared().Add<RewardIconView, RewardListView, RewardPanel, GachaMoreButton>();
  TypeRegistry::Shared()
      .Add<ChestLevelView, TreasureGroupProbView, TreasureGroupProbViewItem, TreasureGroupProbPopup,
           TreasureProbDetailPopup, ProbInfoPopupListView, ProbInfoPopupListViewItem>();
}
