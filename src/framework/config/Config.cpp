/*
 * Reads the delivered settings at the first request and fills their empty keys from the device's
 * key file, making and storing those that are missing there too. Only a complete object becomes
 * the shared instance. The path methods then join a base folder, the bundle directory and the
 * system's name.
 */
#include "framework/config/Config.h"

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace {
// `Reload` only drops this reference: whoever still holds the old object keeps the old settings.
Ref<Config> instance;

/// The secrets of this device.
struct Keys : Record {
  std::string SaveDataCryptoKey, SaveDataCryptoKeyLive, CryptoKey, AssetCryptoKey;
  FIELDS(SaveDataCryptoKey, SaveDataCryptoKeyLive, CryptoKey, AssetCryptoKey)
};

void FillKeys(Config& config) {
  std::string path = Files::HomeFolder() + "/keys.json";
  auto keys = New<Keys>();
  // Checks and reads in one: the text that passes leaves its content in `keys`, which is used
  // below.
  auto isWhole = [&](const std::string& text) {
    try {
      keys = Json::Read<Ref<Keys>>(text);
      return bool(keys);
    } catch (const DataError&) {
      return false;
    }
  };
  // New keys would make everything unreadable that the old ones have enciphered.
  if (!Files::ReadTwin(path, isWhole) && Files::Exists(path))
    throw std::runtime_error("the keys of this device can't be read: " + path);
  bool isNew = false;
  for (auto [setting, key] : {std::pair{&config.SaveDataCryptoKey, &keys->SaveDataCryptoKey},
                              {&config.SaveDataCryptoKeyLive, &keys->SaveDataCryptoKeyLive},
                              {&config.Network->CryptoKey, &keys->CryptoKey},
                              {&config.AssetCryptoKey, &keys->AssetCryptoKey}}) {
    // A key set in the delivered settings wins; the device's own is then neither read nor made.
    if (!setting->empty()) continue;
    // Decided for each key alone, so a file that lacks one gets just that one and keeps the
    // others.
    if (key->empty()) {
      *key = Ciphers::ToBase64(Ciphers::RandomBytes(16));
      isNew = true;
    }
    *setting = *key;
  }
  // Keys that aren't stored would be gone at the next start, and with them all they had
  // enciphered. Failing now comes before any such data exists.
  if (isNew && !Files::WriteTwin(path, Json::Write(*keys))) {
    throw std::runtime_error("the keys of this device can't be kept: " + path);
  }
}

// With the default directory this gives the base and "/Assets/AssetBundles/Android"; callers add
// the last slash where they need it.
std::string Folder(const std::string& base, const std::string& directory) {
  return base + "/" + directory + "/" + Config::OS;
}
}  // namespace

std::string ContentBundlePathExtension::ToPath(ContentBundlePath place) {
  return place == ContentBundlePath::PackageData ? Files::PackageFolder() : Files::DataFolder();
}

Ref<Config> Config::Instance() {
  if (instance) return instance;
  auto text = Files::Read(Files::PackageFolder() + "/ConfigData.json");
  if (!text) return nullptr;
  auto config = Json::Read<Ref<Config>>(*text);
  // Comes before the assignment: if it throws, `instance` stays null and the next call tries anew.
  FillKeys(*config);
  return instance = config;
}

void Config::Reload() { instance = nullptr; }

std::string Config::ContentBundlesFullPath() const {
  return Folder(ContentBundlePathExtension::ToPath(ContentBundlesPathType), ContentBundlesDirectory) + "/";
}
std::string Config::ContentBundlesLocalStorePath() const {
  return Folder(Files::DataFolder(), ContentBundlesDirectory) + "/";
}
std::string Config::ContentBundlesPackageDataPath() const {
  return Folder(Files::PackageFolder(), ContentBundlesDirectory);
}
std::string Config::ContentBundlesPackageDataPathForUrl() const { return ContentBundlesPackageDataPath() + "/"; }
