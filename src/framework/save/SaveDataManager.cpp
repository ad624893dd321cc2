/*
 * Keeps records in one Preferences store under keys made from a prefix and the type's name. Note
 * serializes, encrypts and encodes a record into the store, Save also flushes it, and Load takes
 * the same steps backwards. SetCrypto must come before the first Note and before a Load that finds
 * a value, since there is no default. The store opens at its first use and is also flushed when
 * the game pauses.
 */
#include "framework/save/SaveDataManager.h"

#include <memory>

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/scene/Scenes.h"
#include "framework/serializer/JsonUtilitySerializer.h"

namespace {
// Read anew for each key, so a change moves later loads and saves to other records.
std::string keyPrefix;
Ref<CryptoManager> crypto;
Ref<ISerializer> serializer = New<JsonUtilitySerializer>();
std::unique_ptr<Preferences> store;
Subscription flushOnPause;

Subject<> subjectRefused;

// Explicit saves, deletions and the pause all flush through here, so a refusal is announced
// whichever caused it.
bool FlushOrTell() {
  const bool isTaken = store->Flush();
  if (!isTaken) subjectRefused.Send();
  return isTaken;
}
}  // namespace

void SaveDataManager::SetCrypto(std::string_view base64Key, Ref<CryptoOption> option) {
  crypto = New<CryptoManager>(base64Key, std::move(option));
}

void SaveDataManager::SetSerializer(Ref<ISerializer> other) { serializer = std::move(other); }

void SaveDataManager::SetSaveKeyPrefix(std::string prefix) { keyPrefix = std::move(prefix); }

Ref<CryptoManager> SaveDataManager::Crypto() { return crypto; }
Ref<ISerializer> SaveDataManager::Serializer() { return serializer; }
const std::string& SaveDataManager::SaveKeyPrefix() { return keyPrefix; }

Preferences& SaveDataManager::Store() {
  if (!store) {
    store = std::make_unique<Preferences>(Files::HomeFolder() + "/preferences");
    flushOnPause = Scenes::OnPaused().Subscribe([] { FlushOrTell(); });
  }
  return *store;
}

void SaveDataManager::CloseStore() {
  // First, because the pause handler uses the store without checking it. A later Store() opens and
  // subscribes again.
  flushOnPause.Dispose();
  store = nullptr;
}

void SaveDataManager::DeleteAll() {
  Store().DeleteAll();
  FlushOrTell();
}

void SaveDataManager::DeletePrefixed() {
  Store().DeleteWhere([](auto& key) {
    // Keys are stored as Base64, so the prefix can be compared only after decoding; a key that
    // doesn't decode is kept.
    auto name = Ciphers::FromBase64(key);
    if (!name || !name->starts_with(keyPrefix)) return false;
    // With prefix "1", "1Brisolt" goes and "11Brisolt" stays. A name equal to the prefix yields
    // the closing zero and goes too.
    const char next = name->c_str()[keyPrefix.size()];
    return next < '0' || next > '9';  // "1" isn't the prefix of server 11
  });
}

Observable<>& SaveDataManager::OnRefused() { return subjectRefused; }

bool SaveDataManager::IsForAllServers(std::string_view typeName) {
  return typeName == "Brisolt.Core.UserAccount" || typeName == "Brisolt.UserData.Option.OptionSaveData";
}

std::string SaveDataManager::KeyOf(std::string_view typeName) {
  if (typeName.empty()) throw std::logic_error("a save record needs a TYPE: without a name all would share one key");
  // Records for all servers get no prefix, so they are found again after a change of server.
  return Ciphers::ToBase64((IsForAllServers(typeName) ? "" : keyPrefix) + std::string(typeName));
}

bool SaveDataManager::Load(const std::string& key, Object& record) {
  std::string value = Store().GetText(key);
  if (value.empty()) return false;
  try {
    auto bytes = Ciphers::FromBase64(value);
    if (!bytes) return false;
    // May throw with the record half filled; SaveData::Load therefore discards it and returns a
    // fresh one.
    serializer->Deserialize(record, crypto->Decrypt(*bytes));
    return true;
  } catch (const DataError&) {
    return false;  // the game goes on with a new record; the next save writes over the bad one
  }
}

void SaveDataManager::Note(const std::string& key, Object& record) {
  Store().SetText(key, Ciphers::ToBase64(crypto->Encrypt(serializer->Serialize(record))));
}

bool SaveDataManager::Save(const std::string& key, Object& record) {
  Note(key, record);
  // Flushes the whole store, so records noted earlier go along.
  return FlushOrTell();
}

void SaveDataManager::Delete(const std::string& key) {
  // Nothing to remove means no flush, and so no refusal to announce.
  if (!Store().Has(key)) return;
  Store().Delete(key);
  FlushOrTell();
}
