/*
 * Turns two places of the database, one for the user and one for all, into events for messages and
 * links. Each change of user sets up the listening anew. The last key of each place is kept in a
 * file, so that a restart doesn't bring a message again.
 */
#include "platform/PushMessages.h"

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"

namespace {
constexpr int32_t mostAtOnce = 20;
}

PushMessages::PushMessages(Ref<Database> database, Ref<Account> account, std::string file)
    : _database(std::move(database)), _account(std::move(account)), _file(std::move(file)) {
  try {
    _last = JsonValue::Read(Files::Read(_file).value_or("{}"));
  } catch (const DataError&) {  // as if nothing had come
  }
  _account->OnUserChange().Subscribe(this, [this] { Listen(); });
  Listen();
}

Task<std::string> PushMessages::GetTokenAsync() {
  auto user = _account->CurrentUser();
  co_return user ? user->Id : "";
}

void PushMessages::Listen() {
  _own = _common = nullptr;
  auto user = _account->CurrentUser();
  if (!user) return;
  auto listen = [this](const std::string& place) {
    return _database->Root()
        .Child(place)
        .LimitToLast(mostAtOnce)
        .OnValue([this, place](const DatabaseSnapshot& messages) { Receive(place, messages); });
  };
  _own = listen("push/" + user->Id);
  _common = listen("push_all");
  _subjectToken.Send(user->Id);
}

void PushMessages::Receive(const std::string& place, const DatabaseSnapshot& messages) {
  // A place without a saved key only gets its mark, and nothing is sent. If it is empty, the mark
  // is an empty text, so the next message counts as new.
  bool isFirst = _last[place].IsNull();
  std::string last = _last[place].ToString();
  std::vector<DatabaseSnapshot> coming;
  for (auto& message : messages.Children()) {
    // Compared as texts: this relies on children coming in ascending order of their keys.
    if (message.Key() <= last) continue;
    last = message.Key();
    if (!isFirst) coming.push_back(message);
  }
  if (!isFirst && coming.empty()) return;
  _last.Ensure(place) = last;
  if (!Files::Write(_file, _last.Write())) LogWarning("messages will come again: " + _file);

  for (auto& message : coming) {
    _subjectMessage.Send({message.Child("From").Value().ToString(), message.Key()});
    if (auto link = message.Child("Link").Value().ToString(); !link.empty()) _subjectLink.Send(link);
  }
}
