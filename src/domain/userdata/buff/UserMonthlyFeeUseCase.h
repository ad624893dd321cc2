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
  /// The latest purchase of a pass, whether it runs or not; null where there was none.
  Ref<UserMonthlyFeeModel> GetModel(int32_t id) const;
  Ref<UserMonthlyFeeModel> GetModel(const Ref<UserMonthlyFeeEntity>& entity) const;

  /// Starts a pass now; gives the uid of its record.
  uint32_t Add(int32_t id) const;
  void Set(const Ref<UserMonthlyFeeEntity>& entity) const;
  void Update(const Ref<UserMonthlyFeeModel>& model) const;
  bool Remove(const Ref<UserMonthlyFeeModel>& model) const;

private:
  List<Ref<UserMonthlyFeeModel>> GetAllSince(DateTime time) const;

  Ref<UserMonthlyFeeRepository> _repository;
};
