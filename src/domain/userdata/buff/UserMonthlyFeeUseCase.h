#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/List.h"

class DataAccountSkill;
class UserMonthlyFeeModel;
class UserMonthlyFeeRepository;
struct UserMonthlyFeeEntity;

/// Reads and stores the player's monthly passes. One that the tables no longer have stays saved, but has no model.
class UserMonthlyFeeUseCase : public Object {
public:
  UserMonthlyFeeUseCase();

  /// Those that run now; of each pass the latest purchase.
  List<Ref<UserMonthlyFeeModel>> GetAll() const;
  /// The bonuses of all these together.
  List<Ref<DataAccountSkill>> GetAccountSkills() const;
  /// The same with the passes that have ended since then.
  List<Ref<DataAccountSkill>> GetAccountSkillsSince(DateTime time) const;
  /// The pass that runs, or else the latest one of its kind; null where there was none.
  Ref<UserMonthlyFeeModel> GetModel(int32_t id) const;
  Ref<UserMonthlyFeeModel> GetModel(const Ref<UserMonthlyFeeEntity>& entity) const;
  /// When the last one of those that run or wait is over; now where there is none.
  DateTime GetEnd(int32_t id) const;

  /// Gives the uid of its record. It starts now, or, as a gift to somebody who has bought one, when that is over.
  uint32_t Add(int32_t id) const;
  void Set(const Ref<UserMonthlyFeeEntity>& entity) const;
  void Update(const Ref<UserMonthlyFeeModel>& model) const;
  bool Remove(const Ref<UserMonthlyFeeModel>& model) const;

private:
  List<Ref<UserMonthlyFeeModel>> GetAllSince(DateTime time) const;
  /// Also those that wait for their turn, which is their order.
  List<Ref<UserMonthlyFeeModel>> GetRunning(int32_t id) const;

  Ref<UserMonthlyFeeRepository> _repository;
};
