/*
 * Hands out one shared counter for each kind of recovery points, spends from it and refills it for
 * gems. `GetModel` builds a counter from its stored entity at the first request and keeps it in
 * the play state. The other methods change that model and then call `Update`, which puts its
 * entity back into the store. Storing isn't yet saving: `Take` leaves the save to its caller,
 * `UseAsync` asks for one without waiting, and a bought refill makes its own.
 */
#include "domain/userdata/recovery/UserRecoveryUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/RecoveryMaster.h"

namespace {
/// By how much the passes that have run since then raise the cap of energy.
int32_t AddMaxSince(DateTime time) {
  // A manager of its own is filled with the skills of the passes alone, so that its energy is
  // their share of the cap and not the player's whole bonus.
  auto passes = New<AccountSkillManager>();
  passes->Initialize(New<UserMonthlyFeeUseCase>()->GetAccountSkillsSince(time));
  return passes->Energy();
}
}  // namespace

UserRecoveryUseCase::UserRecoveryUseCase() : _stores(App::Repository()) {}

Ref<UserRecoveryModel> UserRecoveryUseCase::GetModel(E_RecoveryType type) const {
  // This refers into the map, where a missing kind gets a null entry, so that the assignments to
  // `counter` below keep the model for the next call. Other insertions leave the reference valid,
  // clearing the map doesn't.
  auto& counter = _stores->InPlay().Counters[type];
  if (counter) return counter;
  auto entity = _stores->Recovery()->Get(type);
  if (!entity) {
    entity = New<UserRecoveryEntity>();
    entity->RecoveryType = int32_t(type);
    entity->CurrentPoint = RecoveryMaster::Get(ToText(type))->MaxPoint;
    _stores->Recovery()->Set(entity);
  }
  if (type != E_RecoveryType::Energy) return counter = New<UserRecoveryModel>(entity, 0);
  // What has come under the cap of a pass stays, also where that has ended while the game was closed.
  counter = New<UserRecoveryModel>(entity, AddMaxSince(DateTime::FromUnixSeconds(entity->StampTime)));
  // The order matters: with a pass worth 20 that ended after the stamp, the model is built with 20
  // and only then set to 0.
  counter->SetAddMax(AddMaxSince(App::Ntp()->UtcNow()));
  return counter;
}

void UserRecoveryUseCase::Update(const Ref<UserRecoveryModel>& model) const {
  // A model held since before another save was loaded is a different object, and storing it would
  // put the old state over the new one.
  if (model != GetModel(model->RecoveryType())) throw std::logic_error("this isn't the counter in play");
  _stores->Recovery()->Set(model->ToEntity());
}

void UserRecoveryUseCase::ResetCountWithoutEnergy() const {
  for (auto& member : MembersOf(E_RecoveryType()).All()) {
    auto type = E_RecoveryType(member.Value);
    // Asking the store first keeps `GetModel` from making an entity for a kind that was never
    // used.
    if (type == E_RecoveryType::Energy || !_stores->Recovery()->Get(type)) continue;
    GetModel(type)->ResetUseCount();
    Update(GetModel(type));
  }
}

bool UserRecoveryUseCase::Take(const Ref<UserRecoveryModel>& model, int32_t point) const {
  // Too few points fail silently; only an unknown time is told to the player.
  if (model->GetPointByTimeElapsed() < point) return false;
  if (!App::Ntp()->IsCached()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();
    return false;
  }
  // A refusal leaves before `Update`, and so the store keeps its state.
  if (!model->UsePoint(point)) return false;
  Update(model);
  PlaySession::NoteAction("Recovery " + model->Master()->Key);
  return true;
}

Task<bool> UserRecoveryUseCase::UseAsync(Ref<UserRecoveryModel> model, int32_t point) {
  if (!Take(model, point)) co_return false;
  // Not awaited: true tells that the points were taken, not that the save has finished.
  IBattleProgress::Current().SaveInPassing().Forget();
  co_return true;
}

Task<bool> UserRecoveryUseCase::RecoveryProcessAsync(Ref<UserRecoveryModel> model) {
  if (!model->HasRoom()) co_return false;
  auto master = model->Master();
  if (master->IconItemId > 0) co_return co_await IRuleWindows::Current().ShowRecoverySelectPopup(model);

  if (!co_await IRuleWindows::Current().ShowBuyConfirmPopup(model->RecoveryType(), master->RecoveryGem,
                                                            master->RecoveryGemLimit, model->UseCountGem()) ||
      !model->HasRoom()) {  // it may have filled up meanwhile
    co_return false;
  }
  // A limit of 0 means none. With a limit of 3, a count of 2 goes on to the payment and a count of
  // 3 is turned down.
  if (master->RecoveryGemLimit > 0 && model->UseCountGem() >= master->RecoveryGemLimit) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::RecoveryErrorLimitOver).Forget();
    co_return false;
  }
  co_return co_await BuyRefillAsync(model);
}

/// Always at the base price, which is what the question has named.
Task<bool> UserRecoveryUseCase::BuyRefillAsync(Ref<UserRecoveryModel> model) {
  auto master = model->Master();
  auto user = PlaySession::CurrentUser();
  if (!co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, master->RecoveryGem)) {
    co_return false;
  }
  // Read after the payment, so that points which time has brought during the wait don't look like
  // refilled ones in the log.
  int32_t before = model->GetPointByTimeElapsed();
  model->Recovery(master->RecoveryGemPoint, E_PayType::Gem);
  // The store has to hold the refill before the save that follows.
  Update(model);
  New<RepositoryStoreLocal>()->UpdateWithSave();
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRecoveryEnergy, E_ItemType::Gem, master->RecoveryGem, user->Gem(),
                                 {model->UseCountGem(), 0, before, model->GetPointByTimeElapsed()});
  co_return true;
}

Task<bool> UserRecoveryUseCase::ChargeAsync(Ref<SceneHeaderViewModel>, E_RecoveryType, E_RecoveryBuyType) {
  co_return false;
}
