#pragma once
#include "engine/core/List.h"

class UserBuffAdsModel;
class UserBuffAdsRepository;
struct UserBuffAdsEntity;

/// Reads and stores the advert buffs. A buff gets its record when it is first asked for.
class UserBuffAdsUseCase : public Object {
public:
  UserBuffAdsUseCase();

  /// Null where the table has no such buff.
  Ref<UserBuffAdsModel> GetModel(int32_t key) const;
  /// All that the table has, in its order.
  List<Ref<UserBuffAdsModel>> GetAll() const;
  void Set(const Ref<UserBuffAdsEntity>& entity) const;
  void Update(const Ref<UserBuffAdsModel>& model) const;

private:
  Ref<UserBuffAdsRepository> _repository;
};
