#include "battle/rules/BattleSaver.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/runtime/Engine.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"

namespace {
/// On a dead line each takes its whole patience, while new ones fall due.
bool isSending = false;
}  // namespace

Task<bool> BattleSaver::SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) {
  // Nobody would answer a message or start again from the title. The device has it all, and the next save tries again.
  if (showConnect && App::Watcher()->IsLeftAlone()) co_return co_await SaveRepository(false, forceServer, false);
  if (!IsWanted()) co_return true;
  if (!co_await CheckServerAsync(_battle->SceneParam()->UserModel)) co_return false;
  WriteBack();
  auto save = WriteAsync(showConnect, forceServer, fakeConnect);
  if (showConnect || forceServer || save.IsDone()) co_return co_await save;
  save.Forget();  // the device has it, and a slow line would hold up whoever saves in passing
  co_return true;
}

Task<bool> BattleSaver::WriteAsync(bool showConnect, bool forceServer, bool fakeConnect) {
  // Without a network a message would hold the player until it is back. Only what must be in the cloud is worth that.
  const bool canReachCloud = (showConnect && forceServer) || ProjectUtil::IsNetworkable();
  if (canReachCloud && (forceServer || IsCloudDue())) {
    if (forceServer && fakeConnect) co_return co_await SaveToCloud(showConnect, true);  // the player has asked for it
    co_return co_await NetworkErrorHandler::AwaitSave(
        [&](bool isShown) { return SaveToCloud(showConnect && isShown, forceServer); });
  }

  const bool isSaved = New<RepositoryStoreLocal>()->UpdateWithSave() && !forceServer;
  co_await New<DB_LogUseCase>()->SaveAsync(showConnect, false);
  if (fakeConnect) {
    Connecting sign;
    co_await DelayMs(GlobalConfigMaster::GetInt(E_GlobalConfig::FakeConnectTime), Clock::Real);
  }
  co_return isSaved;
}

void BattleSaver::WriteBack() {
  New<UserDataUseCase>()->Update(_battle->SceneParam()->UserModel);
  New<UserCharacterUseCase>()->Update(_battle->SceneParam()->CharacterModel);
  _battle->_subjectSaving.Send();
  if (auto& buffs = _battle->BuffManager()) buffs->UpdateRepository();
}

Task<bool> BattleSaver::CheckServerAsync(Ref<UserDataModel> user) {
  const int32_t own = user->Server();
  if (!App::Firebase()->Remote()->IsCheckServerIndex() || own == 0 || own == App::Firebase()->Database()->Server())
    co_return true;
  if (auto& battle = BattleManager::Instance()) battle->SetDisableSave();
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidServer);
  Engine::Quit();
  co_return false;
}

bool BattleSaver::IsCloudDue() const {
  if (App::Firebase()->Remote()->IsTutorialSaveLock() && !_battle->Contents()->IsUnlock(E_Contents::Shop)) return false;
  float rate = App::Watcher()->IsRestMode() ? GlobalConfigMaster::GetFloat(E_GlobalConfig::SaveTimeRateForRestMode) : 1;
  auto stamp = New<UserTimeStampUseCase>()->GetModel(E_TIMESTAMP::DATA_SAVE);
  return !isSending && stamp->IsTimeAvailable(std::max(rate, 1.0f));
}

Task<bool> BattleSaver::SaveToCloud(bool showConnect, bool forceServer) {
  const FlagScope sending(isSending);
  if (!co_await New<DB_UserDataUseCase>()->SaveAsync(showConnect)) co_return false;
  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::DATA_SAVE);
  co_await New<DB_LogUseCase>()->SaveAsync(showConnect, forceServer);
  co_return true;
}

/// What a battle still has to do that was left for the title may end after the next login.
bool BattleSaver::IsWanted() const {
  return !_battle->IsDisableSave() && _battle->SceneParam()->UserModel == App::Repository()->InPlay().Account;
}

void BattleSaver::SaveRepositoryWithoutServer() {
  if (!IsWanted()) return;
  // Who leaves the idle stage or a rush will be gone when they arrive. Other fights count them at their end.
  const bool goesOn = _battle->DataWorld()->IsParkingStage() || _battle->IsBossRushMode();
  if (auto& drops = _battle->FieldDrop(); drops && goesOn) {
    drops->PickUpCoins();
    drops->PickUpTreasures();
  }
  WriteBack();
  New<RepositoryStoreLocal>()->UpdateWithSave();
  New<UserLogUseCase>()->Save(true, true);
}
