#pragma once
#include "engine/core/Task.h"

/// Settings that steer all games at run time. What was fetched holds only once it is activated, so that a game never
/// sees half of an old and half of a new set.
class CloudSettings : public Object {
public:
  /// The address of the settings themselves.
  explicit CloudSettings(std::string address) : _address(std::move(address)) {}

  /// Always asks the service. Throws a `PlatformError` where it doesn't answer within a minute.
  Task<> FetchAsync();
  void Activate() { _text = _fetched; }

  /// As JSON; empty until some were activated.
  const std::string& Text() const { return _text; }

private:
  std::string _address, _fetched, _text;
};
