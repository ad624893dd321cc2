#pragma once
#include "domain/userdata/save/IRepository.h"

/// The player's stores. Made once at start-up, empty until the login gives it a save.
class RepositoryMain : public IRepository {
public:
  RepositoryMain();

  Task<> InitializeAsync() override;
  void Set(const Ref<RepositoryStoreLocal>& store) override;
  List<Ref<RepositoryNeedUpdateDB>> GetNeedUpdateDB() const override;

private:
  List<Ref<RepositoryNeedUpdateDB>> _updateDBs;
};
