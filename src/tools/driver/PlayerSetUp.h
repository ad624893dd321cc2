#pragma once
#include "engine/core/Task.h"

class PlaySession;
struct RepositoryStoreLocal;

/// The short way to a player who has logged in, past title and download: for the driver's starts and the tests of the
/// rules. `App::CloseDomain` undoes it.
namespace PlayerSetUp {
/// Every service of `App::CreateDomain`, windows and notices, and the server's time. The stores stay empty.
Task<> OpenDomainAsync(std::string serverAddress);
/// That of a new account on server 1, made just now.
Ref<RepositoryStoreLocal> StartingSave();
/// Connects the cloud and signs in as the guest of this device.
Task<> GoOnlineAsync();
/// As in a battle on the player's present stage, from what is stored.
Task<Ref<PlaySession>> OpenSessionAsync();
}  // namespace PlayerSetUp
