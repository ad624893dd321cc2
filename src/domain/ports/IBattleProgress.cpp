#include "domain/ports/IBattleProgress.h"

@App PlaySession SceneParam UserDataUseCase UserCharacterUseCase IRepository RepositoryStoreLocal

Task<bool> IBattleProgress::SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) {
  if (auto& session = App::Session()) {
    New<UserDataUseCase>(App::Repository()->User())->Update(session->SceneParam()->UserModel);
    New<UserCharacterUseCase>(App::Repository())->Update(session->SceneParam()->CharacterModel);
  }
  New<RepositoryStoreLocal>()->UpdateWithSave();
  co_return true;
}
