/*
 * Moves the log records gathered on the device to the cloud, and reads or deletes them there.
 * `SaveAsync` first settles whether an upload is due, then sends batches below uid and device. The
 * local store is told of each one through `BeginUpload` before the write and `EndUpload` after it
 * succeeds.
 */
#include "domain/cloud/report/DB_LogUseCase.h"

#include <algorithm>

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/social/DataRank.h"
#include "domain/session/DoctorManager.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
bool IsLogWatched(const std::string& uid) {
  auto rank = App::Rank()->CurrentRankStage();
  // One reason is enough: the operators' list, the watch flag, or a stage rank whose number is no
  // greater than the configured one.
  return App::Firebase()->Remote()->CheckLog()->List.Contains(uid) || App::Doctor()->IsWatch() ||
         (rank && rank->Rank() <= GlobalConfigMaster::GetInt(E_GlobalConfig::RankerWatch));
}

/// Where it is, the next one is due a whole interval later, also if this one fails.
bool TakeUploadTurn(const std::string& uid, bool isForceSave) {
  auto settings = App::Firebase()->Remote()->GlobalInt();
  if (!isForceSave && settings->DisableSaveLogDB == 1) return false;

  auto stamps = New<UserTimeStampUseCase>();
  auto stamp = stamps->GetModel(IsLogWatched(uid) ? "LOGDB_SAVE_BLACK" : "LOGDB_SAVE");
  // Both must hold: with a minimum of 50, a store of 49 records waits even when the time has come.
  bool isDue = stamp->IsTimeAvailable() && App::LogRepository()->GetLogCount() >= settings->SaveLogCountMin;
  if (!isForceSave && !isDue) return false;
  stamp->Stamp();
  stamps->Update(stamp);
  return true;
}

/// Keys of the database hold no dots.
std::string DeviceKey() {
  std::string key = UserAccount::Instance()->Device;
  // So `a.b` becomes `a@b`.
  std::ranges::replace(key, '.', '@');
  return key.empty() ? "device_key_empty" : key;
}
}  // namespace

DB_LogUseCase::DB_LogUseCase() : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

Task<bool> DB_LogUseCase::SaveAsync(bool isShowConnect, bool isForceSave) {
  auto logs = App::LogRepository();
  std::string uid = UserAccount::Instance()->Uid;
  // The turn comes last because taking it stamps the time; a missing network or an empty store
  // mustn't use it up.
  if (!_db->Database() || !ProjectUtil::IsNetworkable() || !logs->Any() || !TakeUploadTurn(uid, isForceSave))
    co_return false;

  const auto place = _root.Child(uid).Child(DeviceKey());
  bool isOfBefore = false;
  // A batch left from an earlier call goes first, and another round then takes the newer records.
  // Without such a batch, one round is the end.
  do {
    isOfBefore = bool(logs->Upload());  // the records since then follow it
    // Whatever is still stacked must be in the log before the batch is formed.
    New<UserLogUseCase>()->StackUseItemFlush();
    auto batch = logs->BeginUpload(place.Push().Key());
    if (!co_await _db->SetDataAsync(place.Child(batch->Key), batch, isShowConnect)) {
      New<UserLogUseCase>()->Log(E_LogEvent::LogSaveFailRestore);
      co_return false;
    }
    if (!logs->EndUpload(batch)) break;
  } while (isOfBefore && logs->Any());
  co_return true;
}

Task<Map<std::string, Ref<RepositoryLogStore>>> DB_LogUseCase::GetAsync(std::string uid) {
  Map<std::string, Ref<RepositoryLogStore>> batches;
  for (auto& device : (co_await _db->ReadAsync(_root.Child(uid))).Children()) {
    for (auto& child : device.Children()) {
      auto batch = SDKFirebaseDatabase::Decode<RepositoryLogStore>(child);
      // An unreadable batch is left out; the others still come.
      if (!batch) continue;
      batch->SetDevice(device.Key());
      batches.Set(child.Key(), batch);
    }
  }
  co_return batches;
}

Task<> DB_LogUseCase::RemoveAsync(std::string uid) {
  {
    Connecting connecting;
    // Where the delete fails, no success message appears.
    if (co_await _root.Child(uid).RemoveAsync() != WriteResult::Done) co_return;
  }
  PopupExtension::ShowOkText(App::Popup(), "로그 데이터 삭제 완료").Forget();
}
