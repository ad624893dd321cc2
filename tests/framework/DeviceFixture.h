/*
 * Gives a test its own home folder and fresh static state for config and saves, and puts the old
 * home back afterwards. The order matters: the store is closed and the config dropped before the
 * folder changes, and the save key is taken from the config made in the new one.
 */
#pragma once
#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/config/Config.h"
#include "framework/save/SaveDataManager.h"
#include "framework/serializer/JsonUtilitySerializer.h"

/// A device with an empty home folder and the app's own settings; keeps the errors that are reported.
struct DeviceTest : testing::Test {
  std::string oldHome = Files::HomeFolder();
  Folder temporary;
  std::string home = temporary / "home";
  std::vector<std::string> errors;
  // Declared after errors, so it goes first and cannot write into a destroyed list.
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  }};

  DeviceTest() {
    SaveDataManager::CloseStore();
    Config::Reload();
    Files::SetHomeFolder(home);
    auto config = Config::Instance();
    SaveDataManager::SetCrypto(config->SaveDataCryptoKeyLive, config->DefaultCryptoOption);
    SaveDataManager::SetSerializer(New<JsonUtilitySerializer>());
    SaveDataManager::SetSaveKeyPrefix("LIVE");
  }
  ~DeviceTest() override {
    SaveDataManager::CloseStore();
    Config::Reload();
    Files::SetHomeFolder(oldHome);
  }
};
