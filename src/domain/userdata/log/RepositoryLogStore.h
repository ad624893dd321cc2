#pragma once
#include "domain/userdata/log/UserLogRepository.h"
#include "framework/save/SaveData.h"

/// The user log as it is saved on the device and uploaded.
struct RepositoryLogStore : SaveData<RepositoryLogStore> {
  List<Ref<UserLogItemEntity>> Item;
  List<Ref<UserLogGachaEntity>> Gacha;
  List<Ref<UserLogFusionEntity>> Fusion;
  List<Ref<UserLogEntity>> Simple;
  int64_t ts = 0;  ///< When it was last filled or emptied, in Unix milliseconds.
  int32_t Server = 0, Platform = 0, Version = 0;
  std::string Key;                 ///< Of an upload: its place in the cloud, however often it is sent.
  Ref<RepositoryLogStore> Upload;  ///< On the device: the batch that may have arrived already.
  FIELDS(Item, Gacha, Fusion, Simple, ts, Server, Platform, Version, Key, Upload)
  TYPE(Brisolt.UserData.Log.RepositoryLogStore)

  std::string Device;  ///< The key under which an uploaded copy was found.

  /// Takes the repository's records and upload, and the app's version.
  void Set(const Ref<IUserLogRepository>& repository);
  /// The same with server and time.
  void Update(const Ref<IUserLogRepository>& repository);
  void UpdateWithSave(const Ref<IUserLogRepository>& repository);
  void ClearWithSave();
  void SetDevice(std::string device) { Device = std::move(device); }
  /// Items, draws, fusions, then the rest, without the upload; each learns the store's server, version and device.
  List<Ref<LogEntityBase>> GetAll() const;

private:
  void Stamp();
};
