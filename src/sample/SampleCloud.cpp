#include "sample/SampleCloud.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/config/Config.h"
#include "framework/network/Request.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "sample/saves/Belongings.h"
#include "services/Services.h"

SampleCloud::SampleCloud(std::string address) : _address(std::move(address)) {
  if (_address.empty()) {
    _services = std::make_unique<Services>(Services::Options{.DataFolder = Files::HomeFolder() + "/server"});
    _address = _services->Address();
  }
  _platform =
      std::make_unique<Platform>(Platform::Options{.Address = _address, .Folder = Files::HomeFolder() + "/platform"});
  Config::Instance()->Network->BaseURL = _address + "/game/";
  Request::SetSessionGiver([account = _platform->Account] { return account->TokenAsync(); });
}

SampleCloud::~SampleCloud() { Request::SetSessionGiver(nullptr); }

Task<> SampleCloud::EnterAsync() {
  try {
    if (!_platform->Account->CurrentUser()) co_await _platform->Account->SignInGuestAsync();
  } catch (const PlatformError& error) {
    LogWarning("The cloud can't be entered: " + std::string(error.what()));
    co_return;
  }
  Belongings::Current().OnSave().Subscribe(this, [this](std::string json) { return CopyAsync(std::move(json)); });
}

Task<> SampleCloud::CopyAsync(std::string json) {
  auto place = _platform->Database->Root().Child("1/userinfo").Child(_platform->Account->CurrentUser()->Id);
  if (co_await place.SetJsonAsync(json) == WriteResult::Failed) LogWarning("The cloud doesn't take the save.");
}
