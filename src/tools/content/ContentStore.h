#pragma once
#include <ctime>
#include <string>

#include "engine/core/Map.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"

/// A folder of built files, as the file store serves it and players download it, with the list that tells their
/// versions. Only files whose content changed are written, and only their versions rise; the list has the version of
/// all together under its own name.
///
/// `Entry` is a record with `Version` and `Size`, and with `Md5` where players check that.
template <class Entry>
class ContentStore {
public:
  ContentStore(std::string folder, std::string listName)
      : _folder(std::move(folder) + "/"), _list(std::move(listName)) {
    if (!Files::Exists(_folder + _list)) return;
    try {
      if (auto list = Files::Read(_folder + _list)) _old = MessagePack::Read<Entries>(*list);
    } catch (const DataError&) {
      // Versions begin anew.
    }
  }

  void Put(const std::string& name, const std::string& content) {
    Ref<Entry> entry = Enter(name, Files::Exists(_folder + name) && Files::Read(_folder + name) == content);
    entry->Size = int32_t(content.size());
    if constexpr (requires { entry->Md5; }) entry->Md5 = Ciphers::ToHex(Ciphers::Md5(content));
    if (entry->Version != VersionBefore(name)) _isComplete &= Files::Write(_folder + name, content);
  }

  /// Deletes files that were not put this time, then writes the list where it changed. False where anything could not
  /// be written.
  [[nodiscard]] bool Finish() {
    for (auto& [name, _] : _old) {
      if (name == _list || _new.Contains(name)) continue;
      ++_changed;
      _isComplete &= Files::Delete(_folder + name);
    }
    Enter(_list, _changed == 0);
    if (_changed == 0 || !_isComplete) return _isComplete;
    return Files::Write(_folder + _list, MessagePack::Write(_new));
  }

  int ChangedCount() const { return _changed; }

private:
  using Entries = Map<std::string, Ref<Entry>>;

  int32_t VersionBefore(const std::string& name) const {
    auto entry = _old.Get(name);
    return entry ? entry->Version : 0;
  }

  Ref<Entry> Enter(const std::string& name, bool isSame) {
    auto entry = New<Entry>();
    int32_t before = VersionBefore(name);
    entry->Version = before == 0 ? _firstVersion : before + !isSame;
    if (name != _list) _changed += entry->Version != before;
    _new.Set(name, entry);
    return entry;
  }

  const std::string _folder, _list;
  /// Minutes since 1970: above all that a player may hold from before the folder was deleted.
  const int32_t _firstVersion = int32_t(std::time(nullptr) / 60);
  Entries _old, _new;
  int _changed = 0;
  bool _isComplete = true;
};
