#include "ui/reward/RewardTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/reward/GachaMoreButton.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/RewardListView.h"
#include "ui/reward/RewardPanel.h"

void RegisterRewardTypes() {
  TypeRegistry::Shared().Add<RewardIconView, RewardListView, RewardPanel, GachaMoreButton>();
}
