/*
 * Keeps the battle's advert buffs running and the hero's borrowed abilities in step with them.
 * Initialize loads the models and subscribes to enemy deaths and the battle's one-second tick, so
 * it has to come before the other calls. Kills feed experience to running buffs, and seconds wear
 * them down. Activation, a level-up of a running buff and expiry end in LendAbilities, which hands
 * over the complete list of active abilities.
 */
#include "battle/rules/BuffAdsManager.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"

void BuffAdsManager::Initialize(BattleManager& battle) {
  _battle = &battle;
  _models = New<UserBuffAdsUseCase>()->GetAll();
  battle.EnemyManager()->OnEnemyDieBefore().Subscribe(&*battle.Mono(), [this](auto) { CountKill(); });
  battle.OnUpdateSec().Subscribe(&*battle.Mono(), [this] { CountSecond(); });
  LendAbilities();  // the hero may still have one that has run out on the way here
}

Ref<UserBuffAdsModel> BuffAdsManager::GetModel(int32_t key) const {
  return _models.Find([&](auto& model) { return model->Key() == key; });
}

void BuffAdsManager::Activate(const Ref<UserBuffAdsModel>& model, const Ref<UserDailyTicketModel>& ticket) {
  ticket->Use();
  New<UserDailyTicketUseCase>()->Update(ticket);
  model->Activate(App::Ntp()->UnixTime());
  Update(model);
  LendAbilities();
}

void BuffAdsManager::LevelUp(const Ref<UserBuffAdsModel>& model) {
  if (!model->CanLevelUp()) return;
  model->LevelUp();
  Update(model);
  if (model->IsActive()) LendAbilities();
}

void BuffAdsManager::Update(const Ref<UserBuffAdsModel>& model) {
  New<UserBuffAdsUseCase>()->Update(model);
  _subjectUpdate.Send(model);
}

void BuffAdsManager::UpdateRepository() const {
  for (auto& model : _models) New<UserBuffAdsUseCase>()->Update(model);
}

void BuffAdsManager::CountKill() {
  for (auto& model : _models) {
    if (!model->IsActive()) continue;
    model->AddExp(1);
    // Sent again on every kill while the level-up stays unclaimed, so a listener must cope with
    // repeats.
    if (model->CanLevelUp()) _subjectCanLevelUp.Send(model);
  }
}

void BuffAdsManager::CountSecond() {
  for (auto& model : _models) {
    if (!model->IsActive()) continue;
    model->AddSec();
    // Passes just the buff that this second has used up; the check above skips it from then on, so
    // its end is announced once.
    if (model->IsActive()) continue;
    Update(model);
    LendAbilities();
    _subjectEnd.Send(model);
  }
}

// Builds the list afresh rather than adding or removing one ability; with no buff active the hero
// receives an empty list.
void BuffAdsManager::LendAbilities() const {
  auto active = _models.Where([](auto& model) { return model->IsActive(); });
  _battle->SceneParam()->CharacterModel->UpdateBuffAbility(
      active.Select([](auto& model) { return model->Data()->Ability(); }));
}
