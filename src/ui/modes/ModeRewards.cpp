#include "ui/modes/ModeRewards.h"

#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "master/define/ItemEnums.h"

ModeRewards::Rewards ModeRewards::OfTreasures(const List<Ref<UserTreasureEntity>>& treasures) {
  return treasures.Select([](const Ref<UserTreasureEntity>& treasure) {
    return New<DataRewardItem>(treasure, E_ItemType(treasure->ItemType) == E_ItemType::Equip);
  });
}

ModeRewards::Rewards ModeRewards::Roll(const Ref<DataDrop>& drop) {
  if (!drop) return {};
  auto [treasures, items] = drop->Drop();
  Rewards rewards = OfTreasures(treasures);
  rewards.AddRange(items);
  return rewards;
}

void ModeRewards::Grant(const Rewards& rewards) {
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
}
