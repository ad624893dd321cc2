#pragma once
#include <filesystem>

#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "tools/driver/Driver.h"

/// Keeps what the device holds right before the first whole save at which the condition is true. `Come` is a kill at
/// that moment.
class KillBeforeSave {
public:
  explicit KillBeforeSave(std::function<bool()> isTime) {
    _saving = RepositoryStoreLocal::OnSaving().Subscribe([this, isTime = std::move(isTime)] {
      const std::string home = Files::HomeFolder();
      if (HasCome() || !isTime()) return;
      _folder = home + "/killed";
      std::filesystem::create_directory(_folder);
      for (const char* part : {"/keys.json", "/preferences", "/preferences-wal", "/platform"})
        std::filesystem::copy(home + part, _folder + part, std::filesystem::copy_options::recursive);
    });
  }
  bool HasCome() const { return !_folder.empty(); }
  void Come(Driver& game, Driver::Step start = nullptr) const {
    game.WaitUntil([this] { return HasCome(); }, 10, "the save");
    game.TakeDevice("killed");
    game.Restart({}, std::move(start));
  }

private:
  std::string _folder;
  Subscription _saving;
};
