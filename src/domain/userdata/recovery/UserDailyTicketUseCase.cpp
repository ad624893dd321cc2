/*
 * Gives out models of the daily tickets and brings their stored limit up to the configured one. A
 * model works apart from the store, so its uses are kept only once it is passed to `Update`.
 */
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"

#include "base/App.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

UserDailyTicketUseCase::UserDailyTicketUseCase() : _repository(App::Repository()->DailyTicket()) {}

List<Ref<UserDailyTicketEntity>> UserDailyTicketUseCase::GetAll() const { return _repository->GetAll(); }

Ref<UserDailyTicketModel> UserDailyTicketUseCase::GetModel(int32_t ticketId) const {
  int32_t maxCount = GlobalConfigMaster::GetInt(E_GlobalConfig::AdsBuffMaxCount);
  auto entity = _repository->Get(ticketId);
  if (!entity) {
    entity = New<UserDailyTicketEntity>();
    entity->TicketId = ticketId;
    entity->MaxCount = entity->Current = maxCount;
    // A new ticket is stored at once, whereas a raised limit below changes only the copy at hand
    // until the model is stored.
    Set(entity);
  }
  // On the day on which the limit is raised, the new uses are all that is left.
  if (entity->MaxCount < maxCount) {
    // If the limit goes from 3 to 5, 2 uses are left today, whatever was left before. Where the
    // stamp is of an earlier day, the model refills to 5 as it is built.
    entity->Current = maxCount - entity->MaxCount;
    entity->MaxCount = maxCount;
  }
  return New<UserDailyTicketModel>(entity);
}

void UserDailyTicketUseCase::Set(const Ref<UserDailyTicketEntity>& entity) const { _repository->Set(entity); }

void UserDailyTicketUseCase::Update(const Ref<UserDailyTicketModel>& model) const { Set(model->ToEntity()); }
