#pragma once
#include "platform/database/DatabaseQuery.h"

/// How a write ended. It is cancelled where its transaction changed its mind, or where the app ends before the answer.
enum class WriteResult { Done, Failed, Cancelled };

/// One place in the database, whether anything is there or not:
///
///   auto room = database->Root().Child("Raid/" + id);
///   if (co_await room.Child("Public").SetAsync(1) == WriteResult::Failed) …
///
/// Writes take their data at the call and arrive in the order of the calls. Each ends by itself within seconds.
class DatabaseReference : public DatabaseQuery {
public:
  DatabaseReference(Ref<Database> database, std::string path) : DatabaseQuery(std::move(database), std::move(path)) {}

  /// Empty at the root.
  std::string Key() const;
  DatabaseReference Child(std::string_view path) const;
  /// The root is its own parent.
  DatabaseReference Parent() const;
  /// A child with a new key, which sorts behind all earlier ones. Nothing is written yet.
  DatabaseReference Push() const;

  /// Replaces all that is there.
  Task<WriteResult> SetAsync(JsonValue value) const;
  Task<WriteResult> SetJsonAsync(std::string json) const;
  /// Replaces each of the named children ("Item", "/Item", "room/5/Public") and leaves the others, all at one stroke.
  Task<WriteResult> UpdateAsync(JsonValue::Members children) const;
  Task<WriteResult> RemoveAsync() const;

  /// Changes a value that others may change at the same time. The function gets the server's value, alters it and
  /// answers whether to keep that. It runs again where somebody else was faster; its last run counts.
  Task<WriteResult> TransactAsync(std::function<bool(JsonValue& value)> change) const;
};
