/*
 * Loads chest levels as models, merges changed models back into the store and carries out claims.
 * Several models of one chest may be alive at once, so both `Update` and `RewardAsync` compare
 * theirs with the stored record before they go on.
 */
#include "domain/userdata/treasure/UserChestLevelUseCase.h"

#include "base/App.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelRepository.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

UserChestLevelUseCase::UserChestLevelUseCase() : _repository(App::Repository()->ChestLevel()) {}

Ref<UserChestLevelModel> UserChestLevelUseCase::GetModel(int32_t key) const {
  auto entity = _repository->Get(key);
  if (!entity) {
    entity = New<UserChestLevelEntity>();
    entity->Key = key;
    entity->RewardLevel = 1;
    // Stored at once, so even this read can mark the save as changed and notify listeners.
    Set(entity);
  }
  return New<UserChestLevelModel>(entity);
}

void UserChestLevelUseCase::Set(const Ref<UserChestLevelEntity>& entity) const { _repository->Set(entity); }

/// Both numbers only grow. The shop's tab and its purchases hold models of their own, and neither may undo the other.
void UserChestLevelUseCase::Update(const Ref<UserChestLevelModel>& model) const {
  // A model with 100 experience and reward level 3, against a stored 150 and 2, leaves 150 and 3.
  auto entity = model->ToEntity();
  if (auto stored = _repository->Get(entity->Key)) {
    entity->Exp = std::max(entity->Exp, stored->Exp);
    entity->RewardLevel = std::max(entity->RewardLevel, stored->RewardLevel);
  }
  Set(entity);
}

Task<bool> UserChestLevelUseCase::RewardAsync(Ref<UserChestLevelModel> model) {
  auto stored = _repository->Get(model->Key());
  // A stored reward level ahead of the model's means that another model has claimed this one:
  // stored 3 against the model's 2 is refused.
  bool isClaimed = stored && stored->RewardLevel > model->RewardLevel();
  if (!model->CanReward() || isClaimed) co_return false;

  // Both are read before `Reward` moves the model on; afterwards they would name the next level's
  // reward.
  auto group = model->RewardGroup();
  const int32_t level = model->RewardLevel();
  model->Reward();
  // Stored before the first wait, so another model still at this level is refused while the save
  // or the window is pending.
  Update(model);
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->ApplyAndSave(group);
  New<UserLogUseCase>()->GetItem(E_LogEvent::ChestLevel, group->Rewards(), {level});
  co_await IBattleProgress::Current().SaveToCloud();
  co_await IRuleWindows::Current().ShowRewardMulti(group->Rewards(), Localize::Get(E_Localize::ChestLevelCompleteTitle),
                                                   true);
  co_return true;
}
