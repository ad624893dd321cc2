#pragma once
#include "base/App.h"
#include "engine/core/List.h"

namespace App {

/// Sets up the saves and fills the slots of content, clock, sound, player and cloud, none of them started yet. The
/// stores stay empty until a login. The app adds what shows on the screen.
void CreateDomain(std::shared_ptr<::Platform> platform);
/// Empties all slots and brings back the plain answers of the ports. Call it after the engine has gone.
void CloseDomain();

/// Forgets what is known of downloaded bundles and tables; `Loader()` stays the same object and finds the new ones.
void ClearCache();
/// Reads what this device keeps for the chosen server: the marks of what is new, and the players who are blocked there.
void ReadDeviceNotes();
/// The channels among which the chat switches, in this order.
void InitChatSelector(List<Ref<ChatManager>> chats);

}  // namespace App
