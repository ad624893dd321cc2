#pragma once
#include <string>

#include "engine/core/Ref.h"

class UserStatisticsModel;
class UserStatisticsRepository;

/// Keeps the counting skills' counters from one battle to the next, until an ascension clears them.
class UserStatisticsUseCase : public Object {
public:
  UserStatisticsUseCase();

  /// Never null: a key that isn't stored counts from 0.
  Ref<UserStatisticsModel> Get(const std::string& key) const;
  void Update(const Ref<UserStatisticsModel>& model);
  void Remove(const std::string& key);
  void Clear();

private:
  Ref<UserStatisticsRepository> _repository;
};
