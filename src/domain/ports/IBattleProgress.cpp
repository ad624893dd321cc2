/*
 * Saves on the device where no running battle overrides it, after handing the session's user and
 * hero models to their use cases.
 */
#include "domain/ports/IBattleProgress.h"

#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"

Task<bool> IBattleProgress::SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) {
  // Without a session only the local store is saved. The three flags have no effect here.
  if (auto& session = App::Session()) {
    New<UserDataUseCase>()->Update(session->SceneParam()->UserModel);
    New<UserCharacterUseCase>()->Update(session->SceneParam()->CharacterModel);
  }
  co_return New<RepositoryStoreLocal>()->UpdateWithSave();
}
