#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <variant>

/// Small and large values under text keys that outlive the app: options, marks, whole saves. Reading and setting work
/// in memory; `Flush` puts the changed keys on the device, all or none of them, and leaves the others untouched. After
/// it even a kill loses nothing; without it each key has its old or its new value at the next start. An orderly end
/// flushes.
///
/// A damaged file is set aside beside the new one (".damaged"), what was readable of it is kept, and the log tells.
class Preferences {
public:
  /// Throws where a file is there and can't be read at all: whoever began with nothing would write over the player's
  /// state. Where none can be made, everything works but `Flush`.
  explicit Preferences(std::string path);
  ~Preferences();
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  bool Has(const std::string& key) const { return _values.contains(key); }

  /// `absent` where the key is missing or holds a value of another kind.
  std::string GetText(const std::string& key, std::string_view absent = {}) const;
  int32_t GetInt(const std::string& key, int32_t absent = 0) const;
  float GetFloat(const std::string& key, float absent = 0) const;

  void SetText(const std::string& key, std::string value) { Set(key, std::move(value)); }
  void SetInt(const std::string& key, int32_t value) { Set(key, value); }
  void SetFloat(const std::string& key, float value) { Set(key, value); }

  void Delete(const std::string& key);
  void DeleteAll();
  void DeleteWhere(const std::function<bool(const std::string& key)>& fits);

  /// False where the device takes nothing, a full disk for one. The file then holds what the last good flush left, and
  /// the next one tries again.
  [[nodiscard]] bool Flush();

private:
  using Value = std::variant<std::string, int32_t, float>;
  class Database;

  void Set(const std::string& key, Value value);
  bool Write();
  bool Renew();

  std::string _path;
  std::unique_ptr<Database> _database;
  std::unordered_map<std::string, Value> _values;
  std::unordered_set<std::string> _changed;
};
