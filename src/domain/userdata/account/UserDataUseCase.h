#pragma once
#include "engine/core/Ref.h"

class UserDataModel;
class UserDataRepository;
struct UserDataEntity;

/// Hands out working copies of the account and stores them back.
///
/// The copy that is stored last wins whole. So whoever changes the account takes `PlaySession::CurrentUser()`, and
/// outside a battle stores it before the next wait.
class UserDataUseCase : public Object {
public:
  UserDataUseCase();

  /// A new copy of what is stored; null before the login.
  Ref<UserDataModel> GetModel() const;
  static Ref<UserDataModel> GetModel(const Ref<UserDataEntity>& entity);

  void Update(const Ref<UserDataModel>& model);

private:
  Ref<UserDataRepository> _repository;
};
