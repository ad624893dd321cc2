#include "domain/userdata/recovery/UserRecoveryUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/PopupExtension.h"
#include "master/shop/RecoveryMaster.h"

namespace {
/// In a battle there is one energy: storing another copy would bring back what was spent since that was made.
Ref<UserRecoveryModel> LiveCounter(Ref<UserRecoveryModel> model) {
  return model->RecoveryType() == E_RecoveryType::Energy && App::Session() ? App::Session()->Energy() : model;
}
}  // namespace

UserRecoveryUseCase::UserRecoveryUseCase() : _repository(App::Repository()->Recovery()) {}

Ref<UserRecoveryModel> UserRecoveryUseCase::GetModel(E_RecoveryType type, int32_t addMax) const {
  auto entity = _repository->Get(type);
  if (!entity) {
    entity = New<UserRecoveryEntity>();
    entity->RecoveryType = int32_t(type);
    entity->CurrentPoint = RecoveryMaster::Get(ToText(type))->MaxPoint;
    _repository->Set(entity);
  }
  return New<UserRecoveryModel>(entity, addMax);
}

void UserRecoveryUseCase::Update(const Ref<UserRecoveryModel>& model) const { _repository->Set(model->ToEntity()); }

void UserRecoveryUseCase::ResetCountWithoutEnergy() const {
  for (auto& entity : _repository->GetAll()) {
    if (entity->RecoveryTypeEnum() == E_RecoveryType::Energy) continue;
    entity->UseCountGem = entity->UseCountAds = entity->UseCountItem = 0;
    _repository->Set(entity);
  }
}

Task<bool> UserRecoveryUseCase::UseAsync(Ref<UserRecoveryModel> model, int32_t point) {
  model = LiveCounter(model);
  if (model->GetPointByTimeElapsed() < point) co_return false;
  if (!App::Ntp()->IsCached()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();
    co_return false;
  }
  if (!model->UsePoint(point)) co_return false;
  Update(model);
  if (App::Session()) App::Session()->AddLog("Recovery " + model->Master()->Key);
  IBattleProgress::Current().SaveInPassing().Forget();
  co_return true;
}

Task<bool> UserRecoveryUseCase::RecoveryProcessAsync(Ref<UserRecoveryModel> model) {
  model = LiveCounter(model);
  auto master = model->Master();
  if (master->IconItemId > 0) co_return co_await IRuleWindows::Current().ShowRecoverySelectPopup(model);

  if (!co_await IRuleWindows::Current().ShowBuyConfirmPopup(model->RecoveryType(), master->RecoveryGem,
                                                            master->RecoveryGemLimit, model->UseCountGem())) {
    co_return false;
  }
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
  int32_t before = model->GetPointByTimeElapsed();
  model->Recovery(master->RecoveryGemPoint, E_PayType::Gem);
  Update(model);
  New<RepositoryStoreLocal>()->UpdateWithSave();
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRecoveryEnergy, E_ItemType::Gem, master->RecoveryGem, user->Gem(),
                                 {model->UseCountGem(), 0, before, model->GetPointByTimeElapsed()});
  co_return true;
}

Task<bool> UserRecoveryUseCase::ChargeAsync(Ref<SceneHeaderViewModel>, E_RecoveryType, E_RecoveryBuyType) {
  co_return false;
}
