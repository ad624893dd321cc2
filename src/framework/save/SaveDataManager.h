#pragma once
#include <string>
#include <string_view>

#include "engine/core/Subject.h"
#include "engine/data/Preferences.h"
#include "framework/crypto/CryptoManager.h"
#include "framework/serializer/ISerializer.h"

/// What all save records share: where they are stored, how they are written and enciphered, and the prefix of their
/// keys. The app sets all of it at its start; the title changes the prefix to the number of the chosen server.
class SaveDataManager {
public:
  static void SetCrypto(std::string_view base64Key, Ref<CryptoOption> option);
  static void SetSerializer(Ref<ISerializer> serializer);  ///< JSON where nobody sets another.
  static void SetSaveKeyPrefix(std::string prefix);
  static Ref<CryptoManager> Crypto();
  static Ref<ISerializer> Serializer();
  static const std::string& SaveKeyPrefix();

  /// The device's preferences, opened at first use in the app's home folder.
  static Preferences& Store();
  /// Closes them; the next use opens those of the home folder of that time.
  static void CloseStore();
  /// Empties the whole store: flags of any kind too.
  static void DeleteAll();
  /// Deletes the records under the present prefix. The device hears of it with the next save.
  static void DeletePrefixed();
  /// The device has refused a save; a full disk does, for one. What the player should be told.
  static Observable<>& OnRefused();

  /// Account and options are the same whatever server is played on.
  static bool IsForAllServers(std::string_view typeName);
  static std::string KeyOf(std::string_view typeName);

  /// False where there is no such record or it can't be read; what was filled until then is of no use.
  [[nodiscard]] static bool Load(const std::string& key, Object& record);
  static void Note(const std::string& key, Object& record);
  static bool Save(const std::string& key, Object& record);
  static void Delete(const std::string& key);
};
