/*
 * Checks where the settings and their keys come from. A device makes its own keys and keeps them
 * in its home folder in two copies, while a package folder brings a ready file. The config is held
 * between calls, so the tests use Restart to have it read again.
 */
#include "framework/config/Config.h"

#include "engine/data/Ciphers.h"
#include "framework/DeviceFixture.h"

struct ConfigTest : DeviceTest {
  std::string oldPackage = Files::PackageFolder();
  // The package folder is shared by the whole process and would otherwise stay changed for later
  // tests.
  ~ConfigTest() override { Files::SetPackageFolder(oldPackage); }

  static Ref<Config> Restart() {
    Config::Reload();
    return Config::Instance();
  }
};

TEST_F(ConfigTest, EachDeviceMakesItsKeysOnceAndKeepsThem) {
  // This reference keeps the old config alive over the restarts, so its keys can be compared with
  // the new ones.
  const auto first = Config::Instance();
  EXPECT_EQ(Ciphers::FromBase64(first->SaveDataCryptoKeyLive).value().size(), 16u);
  EXPECT_NE(first->SaveDataCryptoKeyLive, first->Network->CryptoKey);

  Files::Delete(Files::DataFolder());  // as the player who clears the cache does
  EXPECT_EQ(Restart()->SaveDataCryptoKeyLive, first->SaveDataCryptoKeyLive);

  Files::SetHomeFolder(temporary / "another device");
  EXPECT_NE(Restart()->SaveDataCryptoKeyLive, first->SaveDataCryptoKeyLive);
  EXPECT_EQ(Config::Instance()->CrossKey, first->CrossKey) << "all find their tables under the same names";
}

TEST_F(ConfigTest, DamagedKeysAreNeverReplaced) {
  const std::string path = home + "/keys.json", whole = Files::Read(path).value(), cut = whole.substr(0, 90);
  ASSERT_TRUE(Files::Write(path, cut));
  Restart();
  // Only the main file was cut, so its twin still gives the whole text.
  EXPECT_EQ(Files::Read(path), whole) << "there is another copy";

  ASSERT_TRUE(Files::WriteTwin(path, cut));
  // With both copies cut the start fails and the files stay as they are. Fresh keys would leave
  // the records that were saved with the old ones unreadable.
  EXPECT_THROW(Restart(), std::runtime_error);
  EXPECT_EQ(Files::Read(path), cut);
}

TEST_F(ConfigTest, WhatTheDeliveryGivesHolds) {
  Files::SetPackageFolder(temporary / "package");
  // Without its file the package gives no config. That miss is not kept: Instance finds the file
  // below without another Reload.
  EXPECT_FALSE(Restart());

  ASSERT_TRUE(Files::Write(temporary / "package/ConfigData.json",
                           R"({"SaveDataCryptoKeyLive":"MDEyMzQ1Njc4OWFiY2RlZg==","ContentBundlesPathType":1})"));
  const auto config = Config::Instance();
  EXPECT_EQ(config->SaveDataCryptoKeyLive, "MDEyMzQ1Njc4OWFiY2RlZg==");
  // With path type 1 the bundles are read from the package, while their local store stays in the
  // data folder.
  EXPECT_EQ(config->ContentBundlesFullPath(), temporary / "package/Assets/AssetBundles/Android/");
  EXPECT_EQ(config->ContentBundlesLocalStorePath(), Files::DataFolder() + "/Assets/AssetBundles/Android/");
}
