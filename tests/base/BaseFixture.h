/*
 * Gives each test a fresh home folder, a headless engine with a fixed seed and the built tables,
 * and fails it if an error was logged. Tests that need more services add them to App::Services
 * themselves.
 */
#pragma once
#include <gmock/gmock.h>

#include "BuiltTables.h"
#include "app/GameTypes.h"
#include "base/App.h"
#include "base/BaseServices.h"
#include "engine/core/Log.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/config/Config.h"
#include "framework/save/SaveDataManager.h"
#include "framework/save/TemporaryHome.h"
#include "master/define/E_Language.h"
#include "master/text/Localize.h"

/// An engine without a screen, the built tables and an empty home; no service but the loader. Keeps the errors.
struct BaseTest : testing::Test {
  TemporaryHome home;
  std::vector<std::string> errors;
  // Stands after the list that it fills and before the engine, so it already listens while that
  // starts.
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  }};
  Engine engine{Options{.Headless = true, .Seed = 1, .Size = {1080, 2340}}};

  BaseTest() {
    UseBuiltTables();
    RegisterGameTypes();
    SaveDataManager::SetCrypto(Config::Instance()->SaveDataCryptoKeyLive, Config::Instance()->DefaultCryptoOption);
    Localize::SetLanguage(E_Language::Eng);
    App::Services().Loader = New<ResourcesAssetLoader>();
  }
  ~BaseTest() override {
    EXPECT_THAT(errors, testing::IsEmpty());
    // The language outlives the fixture, and a test may have changed it.
    Localize::SetLanguage(E_Language::Eng);
    App::Close();
  }
};
