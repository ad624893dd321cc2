#pragma once
#include "framework/crypto/CryptoOption.h"

/// The connection to the game server. `Timeout` and `BaseURL` change while the game runs; each request reads them anew.
struct NetworkConfig : Record {
  std::string HmacName = "Hmac";
  std::string HmacKey;    ///< Base64.
  std::string CryptoKey;  ///< Base64 of 16 bytes.
  int32_t Timeout = 30;   ///< In seconds.
  std::string BaseURL;
  FIELDS(HmacName, HmacKey, CryptoKey, Timeout, BaseURL)
};

/// Where content bundles are stored.
ENUM(ContentBundlePath, PersistentData, PackageData)

struct ContentBundlePathExtension {
  /// The base folder of that place, without "/" at the end.
  static std::string ToPath(ContentBundlePath place);
};

/// The settings that the app is delivered with, in "ConfigData.json" of the content folder.
///
/// Secret keys are no part of the delivery: those left empty there are made at random at the first start and kept in
/// the app's home folder, so that each device has its own.
struct Config : Record {
  std::string SaveName;
  Ref<CryptoOption> DefaultCryptoOption = New<CryptoOption>();
  std::string SaveDataCryptoKey;
  std::string SaveDataCryptoKeyLive;  ///< Enciphers the saves on this device. Base64 of 16 bytes.
  Ref<NetworkConfig> Network = New<NetworkConfig>();
  List<std::string> ToSceneNameRemoveWords{"Presenter"};  ///< Cut from a presenter's class name to get its scene's.
  ContentBundlePath ContentBundlesPathType = ContentBundlePath::PersistentData;
  std::string ContentBundlesDirectory = "Assets/AssetBundles";
  bool UsePackageData = false;
  std::string ContentBundleInfoFileName = "assetbundle_info.msgpack";
  std::string AssetCryptoKey;
  /// Key and start vector of the file names of master tables: 16 characters each, the same on every device.
  std::string CrossKey, CrossIV;
  FIELDS(SaveName, DefaultCryptoOption, SaveDataCryptoKey, SaveDataCryptoKeyLive, Network, ToSceneNameRemoveWords,
         ContentBundlesPathType, ContentBundlesDirectory, UsePackageData, ContentBundleInfoFileName, AssetCryptoKey,
         CrossKey, CrossIV)

  /// Read at the first call, then always the same object. Null while the file is missing.
  static Ref<Config> Instance();
  /// The next call of `Instance` reads anew.
  static void Reload();

  static constexpr const char* OS = "Android";

  // All end with "/" but `ContentBundlesPackageDataPath`.
  std::string ContentBundlesFullPath() const;
  std::string ContentBundlesLocalStorePath() const;
  std::string ContentBundlesPackageDataPath() const;
  std::string ContentBundlesPackageDataPathForUrl() const;
};
