#include "app/start/Game.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <filesystem>
#include <thread>

#include "app/GameTypes.h"
#include "app/start/AppStart.h"
#include "base/App.h"
#include "engine/data/Files.h"
#include "engine/net/HttpRequest.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "framework/config/Config.h"
#include "master/shop/ShopMaster.h"
#include "platform/Platform.h"
#include "services/Services.h"

namespace {
std::string WithoutEndSlash(std::string address) {
  while (address.ends_with('/')) address.pop_back();
  return address;
}

/// Players type a host's name as it comes, and would seem to have lost all where "nas" isn't "NAS".
std::string HomeOnServer(const std::string& address) {
  const std::filesystem::path homes = Files::HomeFolder() + "/servers";
  const std::string name = UrlEscape(WithoutEndSlash(address));
  std::error_code error;
  if (!std::filesystem::exists(homes / name, error)) {
    for (auto& home : std::filesystem::directory_iterator(homes, error)) {
      if (std::ranges::equal(home.path().filename().string(), name, {}, ::tolower, ::tolower)) return home.path();
    }
  }
  return homes / name;
}

/// The store that stands in for a real one asks the prices that the shop's rows name.
int64_t PriceOfProduct(const std::string& productId) {
  auto row = ShopMaster::GetList().Find([&](auto& shop) { return shop->GetPurchaseKey() == productId; });
  return row ? row->price_value : 0;
}

/// Whoever closes the game and opens it again at once doesn't see that the first one still sends its save.
bool LocksAfterFarewell(int file) {
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::duration<double>(Engine::FarewellSeconds * 2);
  while (flock(file, LOCK_EX | LOCK_NB) != 0) {
    if (Clock::now() >= end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return true;
}
}  // namespace

Game::Game(std::string serverAddress) {
  Config::Instance();  // with keys that can't be read it ends here, where the player is told
  const bool isForSeveral = !serverAddress.empty();
  if (!isForSeveral) {
    _ownServer =
        std::make_unique<Services>(Services::Options{.DataFolder = Files::HomeFolder() + "/server", .IsForOne = true});
    serverAddress = _ownServer->Address();
  }
  RegisterGameTypes();
  App::Services().Platform = std::make_shared<Platform>(
      Platform::Options{.Address = WithoutEndSlash(serverAddress),
                        .Folder = Files::HomeFolder() + "/platform",
                        .Price = PriceOfProduct,
                        .AskForAccount = isForSeveral ? DeviceAccount::AskPlayerAsync : DeviceAccount::Question()});
  Scenes::LoadAsync("ScEntry").Forget();
}

Game::~Game() { App::ShutDown(); }

void Game::KeepApart(const std::string& serverAddress) {
  if (!serverAddress.empty()) Files::SetHomeFolder(HomeOnServer(serverAddress));
  std::error_code error;
  std::filesystem::create_directories(Files::HomeFolder(), error);
  // It stays open, and locked, until the process ends.
  const int lock = open((Files::HomeFolder() + "/lock").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (lock >= 0 && !LocksAfterFarewell(lock)) throw std::runtime_error("it is running already");
}
