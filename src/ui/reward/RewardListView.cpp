/*
 * Shows one icon for each reward and finishes when all of them are initialized, so that a caller
 * can await the whole row.
 */
#include "ui/reward/RewardListView.h"

Task<> RewardListView::InitializeAsync(List<Ref<DataRewardItem>> rewards, bool closedChests) {
  std::vector<Task<>> faces;
  for (size_t i = 0; auto& cell : _cells.Resize(_template, rewards.size())) {
    faces.push_back(cell->InitializeAsync(rewards[i++], {.AsChest = closedChests, .TellsOdds = closedChests}));
  }
  return WhenAll(std::move(faces));
}
