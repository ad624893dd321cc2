#pragma once
#include "engine/core/Task.h"
#include "platform/account/CloudUser.h"
#include "platform/account/Credential.h"

enum class E_Auth : int32_t;

/// Turns the player's account with the platform into a sign-in to the cloud. This device has Google accounts only: the
/// ways over Apple and Game Center lead to no user.
class AccountLink : public Object {
public:
  void Initialize() {}

  /// Signs in to the platform. Without force, a sign-in that the device has kept is good enough.
  Task<bool> CommonPlatformLoginAsync(E_Auth authType, bool forceLogin);

  // Null where the player declines or it fails.
  Task<Ref<CloudUser>> GooglePlayLoginAsync();
  Task<Ref<CloudUser>> GameCenterLoginAsync();
  Task<Ref<CloudUser>> AppleLoginAsync() { co_return nullptr; }

  /// The service lets only a fresh sign-in change or remove an account. One that the device has made up for the player
  /// signs in anew by itself; any other is left alone. Throws where the service doesn't answer.
  Task<> RenewMadeUpAsync();

  // These throw where the platform has nobody signed in.
  Task<Credential> GetGoogleCredential();
  Task<Credential> GetGameCenterCredential();
  /// Nothing for other kinds than Google.
  Task<std::optional<Credential>> GetAuthCredential(E_Auth auth);
  /// For the kind of link that the present user has.
  Task<std::optional<Credential>> GetAuthCredential();
};
