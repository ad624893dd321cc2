#include "domain/userdata/buff/UserMonthlyFeeRepository.h"

namespace {
/// The first of them where several were bought at the same moment.
Ref<UserMonthlyFeeEntity> LatestPass(const List<Ref<UserMonthlyFeeEntity>>& passes) {
  if (passes.empty()) return nullptr;
  return std::ranges::max(passes.Items(), {}, [](auto& pass) { return pass->CreateTimeStamp; });
}
}  // namespace

Ref<UserMonthlyFeeEntity> UserMonthlyFeeRepository::GetById(int32_t id) const {
  return LatestPass(GetAll().Where([id](auto& pass) { return pass->Id == id; }));
}

Ref<UserMonthlyFeeEntity> UserMonthlyFeeRepository::Get(uint32_t uid) const {
  return LatestPass(GetAll().Where([uid](auto& pass) { return pass->Uid == uid; }));
}

void UserMonthlyFeeRepository::Set(const Ref<UserMonthlyFeeEntity>& entity) {
  _entities.Set(entity);
  MarkChanged();
}

/// At the end of the numbers, the smallest free one serves.
uint32_t UserMonthlyFeeRepository::Add(const Ref<UserMonthlyFeeEntity>& entity) {
  entity->Uid = _entities.FreeKey();
  _entities.Append(entity);
  MarkChanged();
  return entity->Uid;
}

bool UserMonthlyFeeRepository::Remove(const Ref<UserMonthlyFeeEntity>& entity) {
  if (_entities.Remove(entity->Uid) == 0) return false;
  MarkChanged();
  return true;
}
