#pragma once
#include <filesystem>

#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "tools/driver/Driver.h"

/// All that the device holds now, for another one.
inline void CopyDevice(const std::string& name) {
  const std::string home = Files::HomeFolder(), copy = home + "/" + name;
  std::filesystem::create_directory(copy);
  for (const char* part : {"/keys.json", "/preferences", "/preferences-wal", "/platform"})
    std::filesystem::copy(home + part, copy + part, std::filesystem::copy_options::recursive);
}

/// Keeps what the device holds right before the first whole save at which the condition is true. `Come` is a kill at
/// that moment.
class KillBeforeSave {
public:
  explicit KillBeforeSave(std::function<bool()> isTime) {
    _saving = RepositoryStoreLocal::OnSaving().Subscribe([this, isTime = std::move(isTime)] {
      if (HasCome() || !isTime()) return;
      CopyDevice("killed");
      _hasCome = true;
    });
  }
  bool HasCome() const { return _hasCome; }
  void Come(Driver& game, Driver::Step start = nullptr) const {
    game.WaitUntil([this] { return HasCome(); }, 10, "the save");
    game.TakeDevice("killed");
    game.Restart({}, std::move(start));
  }

private:
  bool _hasCome = false;
  Subscription _saving;
};
