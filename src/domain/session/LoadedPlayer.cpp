/*
 * Mends a loaded player in place, so that hero, stage, difficulty and time stamps fit the present
 * tables and clock, and finishes claims that were left open. The steps don't call one another, and
 * each reads the current models itself.
 */
#include "domain/session/LoadedPlayer.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/rules/reward/BattleOutcome.h"
#include "domain/rules/reward/CouponUseCase.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampRepository.h"
#include "master/stage/WorldMaster.h"

namespace {
/// The nearest stage before it takes its place.
bool LeaveLostStage(UserDataModel& user) {
  // Stages count from 1, so 0 is as lost as one beyond the end of its world.
  const int32_t reached = user.LastWorld(), stage = user.LastStageIndex();
  if (stage >= 1 && stage <= DataWorld::GetStageCount(reached)) return false;
  int32_t world = 1;
  for (auto& row : WorldMaster::By<&WorldMaster::WorldType>("Normal")) {
    if (row->Difficulty == 0 && row->World <= reached) world = std::max(world, row->World);
  }
  const int32_t last = DataWorld::GetStageCount(world);
  // If world 12 was reached but the normal worlds now end at 10 with 20 stages, the player goes to
  // the last stage, 10-20. If world 12 is still there but has only 20 stages, stage 25 becomes 20
  // and stage 0 becomes 1.
  user.UpdateLastStage(world, world < reached ? last : std::clamp(stage, 1, last));
  return true;
}

bool LeaveLostDifficulty(UserDataModel& user) {
  const auto blocks = WorldMaster::By<&WorldMaster::World>(user.LastWorld());
  if (blocks.Find([&](auto& block) { return block->Difficulty == user.LastDifficulty(); })) return false;
  user.SetDifficulty(0);
  return true;
}
}  // namespace

void LoadedPlayer::FitToTables() {
  New<UserCharacterUseCase>()->ReplaceLostHero();
  auto users = New<UserDataUseCase>();
  auto user = users->GetModel();
  // The stage comes first, because the difficulty is checked against the world that this may just
  // have changed. Both calls stand outside the condition below, where `||` would skip the second.
  const bool hasLostStage = LeaveLostStage(*user), hasLostDifficulty = LeaveLostDifficulty(*user);
  if (hasLostStage || hasLostDifficulty) users->Update(user);
}

Task<> LoadedPlayer::FinishOpenClaimsAsync() {
  BattleOutcome::SettleOpen();
  BattleEntry::GiveBack();
  co_await New<CouponUseCase>()->FinishAsync();
  co_await New<NickChangeUseCase>()->FinishAsync();
}

void LoadedPlayer::ForgetFuture() {
  const PlayerInPlay& player = App::Repository()->InPlay();
  if (!player.Account) return;
  RepositoryStoreLocal save;
  // Points at the account's record in play rather than at a copy, so what is corrected through
  // `save` holds for the running game at once.
  save.UserData = Ref(&player.Account->Saved());
  save.TimeStamp = App::Repository()->TimeStamp()->GetAll();
  save.ForgetFuture(App::Ntp()->UtcNow());
  // The counters aren't part of `save` and have to be corrected one by one; an entry may be empty.
  for (auto& [type, counter] : player.Counters) {
    if (counter) counter->ForgetFuture();
  }
}
