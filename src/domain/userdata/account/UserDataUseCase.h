#pragma once
#include "engine/core/Ref.h"

class IRepository;
class UserDataModel;
struct UserDataEntity;

/// Hands out the account and stores it.
class UserDataUseCase : public Object {
public:
  UserDataUseCase();

  /// The one account, which everybody reads and changes until another save is loaded; null before the login.
  Ref<UserDataModel> GetModel() const;
  /// A copy to look at: it can't be stored.
  static Ref<UserDataModel> GetModel(const Ref<UserDataEntity>& entity);

  /// Takes the account's present state into its store. Any other model is an error.
  void Update(const Ref<UserDataModel>& model);

private:
  Ref<IRepository> _stores;
};
