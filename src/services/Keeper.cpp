/*
 * Lets one of several servers work for all by a lease in the database: Do reads who holds it,
 * takes or renews it for TermMs, and works only once that write has succeeded.
 */
#include "services/Keeper.h"

#include "engine/core/Calendar.h"

namespace {
const DataPath Place = ".keeper", OwnName = ".name";
constexpr int64_t TermMs = 7 * 60'000;
}  // namespace

std::string Keeper::NameOfServer() {
  if (_database[OwnName].IsEmpty()) _database.Set(OwnName, JsonValue(DatabaseHost::NewKey()));
  return _database[OwnName].ToText();
}

void Keeper::Do(std::function<void()> work) {
  if (!_database.Hosted()) return work();
  _database.Fetch({Place}, [this, work = std::move(work)](bool isFetched) {
    const DataNode& keeper = _database[Place];
    const int64_t now = Calendar::UnixMs();
    const std::string name = NameOfServer();
    // Our own name passes before Until too, which renews the term.
    if (!isFetched || (keeper["Name"].ToText() != name && keeper["Until"].ToInteger() > now)) return;
    _database.Set(Place, JsonValue(JsonValue::Members{{"Name", name}, {"Until", now + TermMs}}), [work](bool isOurs) {
      if (isOurs) work();
    });
  });
}
