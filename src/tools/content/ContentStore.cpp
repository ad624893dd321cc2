/*
 * Keeps a folder of files and the list of their sizes, digests and versions in step. `Put` is
 * called for each file, then `Finish` once: it deletes files that are in the old list but weren't
 * put, and writes the new one.
 */
#include "tools/content/ContentStore.h"

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"

ContentStore::ContentStore(std::string folder) : _folder(std::move(folder)) {
  if (!Files::Exists(ListPath())) return;
  try {
    if (auto list = Files::Read(ListPath())) _old = MessagePack::Read<Entries>(*list);
  } catch (const DataError&) {
    _old = {};  // players notice by the digests what changed
  }
}

void ContentStore::Put(const std::string& name, const std::string& content) {
  auto entry = New<MasterListEntry>();
  entry->Size = int32_t(content.size());
  entry->Md5 = Ciphers::ToHex(Ciphers::Md5(content));
  _new.Set(name, entry);

  auto old = _old.Get(name, nullptr);
  std::string path = _folder + "/" + name;
  bool isSame = old && old->Md5 == entry->Md5;
  // Version 3 stays 3 for the same digest and becomes 4 for another; a new name starts at 1.
  entry->Version = old ? old->Version + !isSame : 1;
  if (isSame && Files::Exists(path)) return;
  ++_changed;
  _complete &= Files::Write(path, content);
}

bool ContentStore::Finish() {
  for (auto& [name, _] : _old) {
    if (name == MasterListEntry::FileName || _new.Get(name, nullptr)) continue;
    ++_changed;
    _complete &= Files::Delete(_folder + "/" + name);
  }
  if (_changed == 0 && Files::Exists(ListPath())) return _complete;

  auto own = _old.Get(MasterListEntry::FileName, nullptr);
  auto entry = New<MasterListEntry>();
  entry->Version = own ? own->Version + 1 : 1;
  _new.Set(MasterListEntry::FileName, entry);
  // The list goes last and only if all else succeeded, so it never announces a file that couldn't
  // be written.
  return _complete && Files::Write(ListPath(), MessagePack::Write(_new));
}
