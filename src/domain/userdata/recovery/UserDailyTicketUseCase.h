#pragma once
#include "engine/core/List.h"

class UserDailyTicketModel;
class UserDailyTicketRepository;
struct UserDailyTicketEntity;

/// Reads and stores the daily uses of the advert boosts. An advert buff's ticket has the buff's key.
class UserDailyTicketUseCase : public Object {
public:
  UserDailyTicketUseCase();

  List<Ref<UserDailyTicketEntity>> GetAll() const;
  /// A ticket that was never used starts full.
  Ref<UserDailyTicketModel> GetModel(int32_t ticketId) const;
  void Set(const Ref<UserDailyTicketEntity>& entity) const;
  void Update(const Ref<UserDailyTicketModel>& model) const;

private:
  Ref<UserDailyTicketRepository> _repository;
};
