#pragma once
#include <string>

#include "engine/core/Ref.h"

class PushMessages;
struct PushMessage;

/// Keeps the address under which push messages reach this device. They are logged and change nothing.
class SDKFirebaseMessage : public Object {
public:
  /// Only the first call counts.
  void Initailze(PushMessages& push);

  /// Empty until there is one.
  const std::string& Token() const { return _token; }
  void SetToken(std::string token) { _token = std::move(token); }

private:
  void OnTokenReceived(std::string token);
  void OnMessageReceived(const PushMessage& message);

  bool _isInitialized = false;
  std::string _token;
};

/// Receives the links that lead into the game, none of which has a meaning.
class SDKFirebaseDynamicLink : public Object {
public:
  /// Only the first call counts.
  void Initailze(PushMessages& push);

private:
  void OnDynamicLink(const std::string& link) {}

  bool _isInitialized = false;
};
