/*
 * Connects the sample world to a server, given by address or started in this process. The
 * constructor sets up the platform, the base address for requests and the source of their session
 * tokens. EnterAsync then signs in and subscribes to the saves, and CopyAsync sends each one to
 * the user's place in the database.
 */
#include "sample/SampleCloud.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/net/HttpRequest.h"
#include "framework/config/Config.h"
#include "framework/network/Request.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "sample/saves/Belongings.h"
#include "services/Services.h"

SampleCloud::SampleCloud(std::string address) : _address(std::move(address)) {
  while (_address.ends_with('/')) _address.pop_back();
  // Each server has accounts of its own. One that doesn't know a guest's token would make the game forget it for good.
  std::string folder = Files::HomeFolder() + "/platform" + (_address.empty() ? "" : "/" + UrlEscape(_address));
  // The folder is settled before this: the address of the server in this process never becomes
  // part of it, so the guest is found again even if that address changes.
  if (_address.empty()) {
    _services = std::make_unique<Services>(Services::Options{.DataFolder = Files::HomeFolder() + "/server"});
    _address = _services->Address();
  }
  _platform = std::make_unique<Platform>(Platform::Options{.Address = _address, .Folder = folder});
  Config::Instance()->Network->BaseURL = _address + "/game/";
  Request::SetSessionGiver([account = _platform->Account] { return account->TokenAsync(); });
}

// The giver is shared by all requests and would otherwise keep the account after this object is
// gone.
SampleCloud::~SampleCloud() { Request::SetSessionGiver(nullptr); }

Task<> SampleCloud::EnterAsync() {
  try {
    if (!_platform->Account->CurrentUser()) co_await _platform->Account->SignInGuestAsync();
  } catch (const PlatformError& error) {
    LogWarning("The cloud can't be entered: " + std::string(error.what()));
    // Leaves before the subscription, so in this run no save is copied.
    co_return;
  }
  Belongings::Current().OnSave().Subscribe(this, [this](std::string json) { return CopyAsync(std::move(json)); });
}

Task<> SampleCloud::CopyAsync(std::string json) {
  // Asked anew for each save, because the user can be lost after the sign-in.
  auto user = _platform->Account->CurrentUser();
  if (!user) co_return;  // the server has lost the account; the next start makes another
  auto place = _platform->Database->Root().Child("1/userinfo").Child(user->Id);
  if (co_await place.SetJsonAsync(json) == WriteResult::Failed) LogWarning("The cloud doesn't take the save.");
}
