/*
 * Turns steps through the tree into new paths, and writes into requests to the database: PUT
 * replaces, PATCH merges, DELETE removes. Steps only work on the text of the path, whether or not
 * anything stands there.
 */
#include "platform/database/DatabaseReference.h"

#include "platform/database/Database.h"
#include "platform/database/DatabaseTree.h"

// Without a slash, rfind gives npos, and npos + 1 wraps around to 0: "Raid/5" gives "5", and
// "Raid" stays whole.
std::string DatabaseReference::Key() const { return _path.substr(_path.rfind('/') + 1); }

DatabaseReference DatabaseReference::Child(std::string_view path) const {
  return {_database, DatabaseTree::Join(_path, path)};
}

DatabaseReference DatabaseReference::Parent() const {
  size_t slash = _path.rfind('/');
  return {_database, slash == std::string::npos ? "" : _path.substr(0, slash)};
}

DatabaseReference DatabaseReference::Push() const { return Child(_database->NewKey()); }

Task<WriteResult> DatabaseReference::SetAsync(JsonValue value) const { return SetJsonAsync(value.Write()); }

Task<WriteResult> DatabaseReference::SetJsonAsync(std::string json) const {
  return _database->WriteAsync("PUT", _path, std::move(json));
}

Task<WriteResult> DatabaseReference::UpdateAsync(JsonValue::Members children) const {
  // The keys may be paths themselves; "/room//5" goes out as "room/5".
  for (auto& [path, value] : children) path = DatabaseTree::Join(path, "");
  return _database->WriteAsync("PATCH", _path, JsonValue(std::move(children)).Write());
}

Task<WriteResult> DatabaseReference::RemoveAsync() const { return _database->WriteAsync("DELETE", _path, ""); }

Task<WriteResult> DatabaseReference::TransactAsync(std::function<bool(JsonValue&)> change) const {
  return _database->TransactAsync(_path, std::move(change));
}
