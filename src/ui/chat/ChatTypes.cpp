/*
 * Registers the chat components with the shared type registry; a new one has to be added here.
 */
#include "ui/chat/ChatTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/chat/ChatBlockPopup.h"
#include "ui/chat/ChatView.h"
#include "ui/chat/ChatViewList.h"

void RegisterChatTypes() {
  TypeRegistry::Shared()
      .Add<ChatView, ChatViewChannelButton, ChatViewList, ChatViewListItem, ChatWords, ChatBlockPopup,
           ChatBlockPopupItem>();
}
