#pragma once
#include "engine/core/Object.h"
#include "engine/data/JsonValue.h"

/// Secrets of this device, under names: tokens and passwords that nobody should find by opening a file. They stand
/// enciphered in a folder that only the player's own user may enter. Damaged or foreign ones read as missing.
class Keychain : public Object {
public:
  explicit Keychain(std::string folder);

  /// Null where there is none.
  const JsonValue& Get(std::string_view name) const { return _secrets[name]; }
  /// On the device when the call returns, or as soon as it has room; null deletes.
  void Set(std::string_view name, JsonValue value);

private:
  void Keep();

  std::string _folder, _key;
  JsonValue _secrets;
  bool _isKeyKept = false, _isWaiting = false;
};
