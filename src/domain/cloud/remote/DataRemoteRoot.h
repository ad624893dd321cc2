#pragma once
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/DataRemoteSwitches.h"

// The sections of the remote settings. App versions are numbers as `ProjectUtil::GetVersionToInt` makes them.

struct DataRemoteUserList : Object {
  struct DTO : Record {
    List<std::string> Users;
    FIELDS(Users)
  };

  explicit DataRemoteUserList(const Ref<DTO>& dto) : Users(dto->Users.Copy()) {}
  /// Whether the player is on it.
  bool IsUser() const;

  List<std::string> Users;
};

/// Where some versions of the app find their server and their content.
struct VersionEntity : Record {
  int32_t AppVersion_IOS = 0, AppVersion_AND = 0, AppVersionStart_IOS = 0, AppVersionStart_AND = 0;
  std::string Api, AssetUrl_IOS, AssetUrl_AND, MasterUrl_IOS, MasterUrl_AND;
  int32_t AssetVersion = 0, MasterVersion = 0;
  FIELDS(AppVersion_IOS, AppVersion_AND, AppVersionStart_IOS, AppVersionStart_AND, Api, AssetUrl_IOS, AssetUrl_AND,
         MasterUrl_IOS, MasterUrl_AND, AssetVersion, MasterVersion)

  /// The last version of the range, and the oldest that the title lets in.
  int32_t AppVersion() const { return AppVersion_AND; }
  int32_t AppVersionStart() const { return AppVersionStart_AND; }
  const std::string& GetAsset() const { return AssetUrl_AND; }
  const std::string& GetMaster() const { return MasterUrl_AND; }
  bool IsVersionRange(int32_t version) const { return AppVersionStart() <= version && version <= AppVersion(); }
};

struct DataRemoteVersion : Object {
  struct DTO : Record {
    Ref<VersionEntity> Default = New<VersionEntity>();
    List<Ref<VersionEntity>> Versions;
    FIELDS(Default, Versions)
  };

  explicit DataRemoteVersion(const Ref<DTO>& dto);
  /// The entry for this app.
  Ref<VersionEntity> GetVersion() const;

  List<Ref<VersionEntity>> Versions;
  Ref<VersionEntity> DefaultVersoin;
};

struct DataRemoteTermOfService : Record {
  std::string ServiceUrl, PrivacyUrl, ServiceUrlKr, PrivacyUrlKr;
  FIELDS(ServiceUrl, PrivacyUrl, ServiceUrlKr, PrivacyUrlKr)

  // In the player's language.
  const std::string& Service() const;
  const std::string& Privacy() const;
};

/// Stands in for the `TimeStampMaster` row of its type.
struct DataRemoteTimeStamp : Record {
  std::string StampType;  ///< `E_TIMESTAMP`.
  int32_t Time = 0, DevTime = 0;
  std::string LogicType;  ///< `E_TIME_LOGIC`.
  FIELDS(StampType, Time, DevTime, LogicType)
};

struct DataRemoteTimeStampList : Record {
  ::List<Ref<DataRemoteTimeStamp>> List;
  FIELDS(List)
};

struct DataRemoteStringList : Record {
  ::List<std::string> List;
  FIELDS(List)
};

/// What the title tells at the start.
struct DataRemoteNoticeEntity : Record {
  int32_t Id = 0;
  int32_t Version = 0;  ///< The first app version for which it is meant.
  std::string Kr, En, Jp, Cn, Es, Ru;
  std::string EndDate;  ///< "yyyy/MM/dd HH:mm:ss" in UTC; without one it stays.
  int32_t FontSize = 0;
  FIELDS(Id, Version, Kr, En, Jp, Cn, Es, Ru, EndDate, FontSize)

  bool IsShow() const;
  /// In the player's language.
  const std::string& Desc() const;
};

struct DataRemoteNotice : Record {
  ::List<Ref<DataRemoteNoticeEntity>> List;
  FIELDS(List)

  /// That of the newest version up to this one; null where there is none.
  Ref<DataRemoteNoticeEntity> GetNotice(int32_t version) const;
};

struct DataRemoteRoot : Record {
  Ref<DataRemoteServer::DTO> ServerDev = New<DataRemoteServer::DTO>();
  Ref<DataRemoteServer::DTO> ServerLive = New<DataRemoteServer::DTO>();
  Ref<DataRemoteVersion::DTO> Version = New<DataRemoteVersion::DTO>();
  Ref<DataRemoteUserList::DTO> super_user = New<DataRemoteUserList::DTO>();
  Ref<DataRemoteTermOfService> term_of_service = New<DataRemoteTermOfService>();
  Ref<DataRemoteTimeStampList> timestamp = New<DataRemoteTimeStampList>();
  Ref<DataRemoteNotice> notice = New<DataRemoteNotice>();
  Ref<DataRemoteGlobalPropertyInt> global_int = New<DataRemoteGlobalPropertyInt>();
  Ref<DataRemoteGlobalPropertyInt> global_int_dev = New<DataRemoteGlobalPropertyInt>();
  Ref<DataRemoteSingleValues> single = New<DataRemoteSingleValues>();
  Ref<DataRemoteStringList> check_log = New<DataRemoteStringList>();
  int32_t Active = 0;  ///< 0: games ignore the record.
  FIELDS(ServerDev, ServerLive, Version, super_user, term_of_service, timestamp, notice, global_int, global_int_dev,
         single, check_log, Active)
};
