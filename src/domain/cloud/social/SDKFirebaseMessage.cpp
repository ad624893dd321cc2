/*
 * Subscribes once to the events of `PushMessages`: a token is stored for later reading, a message
 * leaves its sender and id in the log, and a link goes to an empty handler.
 */
#include "domain/cloud/social/SDKFirebaseMessage.h"

#include "engine/core/Log.h"
#include "platform/PushMessages.h"

void SDKFirebaseMessage::Initailze(PushMessages& push) {
  // The flag is set in the same step as it is read, so a repeated call adds no second
  // subscription.
  if (std::exchange(_isInitialized, true)) return;
  push.OnToken().Subscribe(this, [this](std::string token) { OnTokenReceived(std::move(token)); });
  push.OnMessage().Subscribe(this, [this](const PushMessage& message) { OnMessageReceived(message); });
}

void SDKFirebaseMessage::OnTokenReceived(std::string token) {
  Log(LogLevel::Debug, "Received a registration token");
  SetToken(std::move(token));
}

void SDKFirebaseMessage::OnMessageReceived(const PushMessage& message) {
  LogInfo("From: " + message.Sender);
  LogInfo("Message ID: " + message.Id);
}

void SDKFirebaseDynamicLink::Initailze(PushMessages& push) {
  if (std::exchange(_isInitialized, true)) return;
  push.OnLink().Subscribe(this, [this](const std::string& link) { OnDynamicLink(link); });
}
