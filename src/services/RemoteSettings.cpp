/*
 * Brings a settings file that people edit into the database, and answers questions about it from
 * there. The constructor settles which text the file holds, then calls Refresh; later calls of
 * Refresh read the file again once its time or size has changed. What passes ClientJson::Tidy goes
 * to the node at Place, and ShareRoots follows it. The questions read that node and not the file,
 * so a text that can't be used leaves the last good settings in force.
 */
#include "services/RemoteSettings.h"

#include <sys/stat.h>

#include <algorithm>
#include <charconv>

#include "engine/core/Calendar.h"
#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "services/data/ClientJson.h"

namespace {
constexpr const char* CopiedPlace = ".settings";  // the original of which the file is a copy

/// "1.2.3" as games count it: 102003.
int64_t NumberOfVersion(std::string_view version) {
  // Each weight takes one part, up to the next dot: "1.2.3" gives 1 * 100000 + 2 * 1000 + 3. A
  // part that is absent or no number counts as 0, so "1.2" gives 102000.
  int64_t number = 0;
  for (int64_t weight : {100'000, 1000, 1}) {
    int64_t part = 0;
    std::from_chars(version.data(), version.data() + version.size(), part);
    number += part * weight;
    // Without a further dot find() gives npos, and the smaller size then removes all that is left.
    version.remove_prefix(std::min(version.size(), version.find('.')));
    if (!version.empty()) version.remove_prefix(1);
  }
  return number;
}

/// The places that only the original has, each with a blank before it.
std::string Missing(const DataNode& original, const DataNode& own, const DataPath& place) {
  std::string missing;
  for (auto& [key, node] : original.Children()) {
    const DataPath path = place / DataPath(key);
    // An absent branch is told once, by its top place; only branches that both have are searched
    // deeper.
    if (own[key].IsEmpty()) {
      missing += " " + path.ToText();
    } else if (node.HasChildren()) {
      missing += Missing(node, own[key], path);
    }
  }
  return missing;
}
}  // namespace

RemoteSettings::RemoteSettings(DatabaseHost& database, std::string file, const std::string& original)
    : _database(database), _file(std::move(file)) {
  const std::string shipped = Files::Read(original).value_or(""), own = Files::Read(_file).value_or("");
  const std::string copied = _database[CopiedPlace].ToText();
  // The file is edited if it differs both from the copy noted last time and from today's original.
  // An absent or empty file counts as not edited and is filled again.
  const bool isEdited = !own.empty() && own != copied && own != shipped;
  if (!isEdited && !shipped.empty()) {
    const bool isNewest = own == shipped || Files::Write(_file, shipped);  // as a whole: no kill leaves half of it
    // Noted after the file is written: a kill in between leaves a file equal to the original,
    // which the next start takes as not edited and notes then.
    if (isNewest && copied != shipped) _database.Set(CopiedPlace, JsonValue(shipped));
  }
  if (!Files::Exists(_file)) throw DataError("no settings: " + original);
  // Has to come before the comparison below, which reads the settings from the database.
  Refresh();
  if (!isEdited || shipped.empty()) return;
  const std::string missing = Missing(JsonValue::Read(shipped), _database[Place], {});
  if (!missing.empty()) LogWarning(_file + " lacks what new servers have:" + missing);
}

void RemoteSettings::Refresh() {
  struct stat state{};
  if (stat(_file.c_str(), &state) != 0) return;
  std::pair<int64_t, int64_t> now{state.st_mtim.tv_sec * 1'000'000'000 + state.st_mtim.tv_nsec, state.st_size};
  if (now == _state) return;
  // Kept before the text is read and judged, so that a file with a mistake is reported once and
  // not at each call, until somebody saves it again.
  _state = now;
  auto text = Files::Read(_file);
  if (!text) return;
  try {
    auto json = ClientJson::Tidy(*text, 2);
    if (!json) throw DataError("a key is not allowed");
    DataNode node = DataNode::OfJson(std::move(*json));
    // Both sides are in the tidy form, so a change of blanks or of the order of members causes no
    // write.
    if (node.ToJson() == _database[Place].ToJson()) return;
    _database.Set(Place, std::move(node));
    ShareRoots();
  } catch (const DataError& error) {
    LogError(_file + " can't be used, the old settings stay: " + error.what());
  }
}

void RemoteSettings::ShareRoots() {
  JsonValue::Members roots;
  for (auto& [index, server] : _database[DataPath(Place) / "ServerLive/Servers"].Children()) {
    // True marks a game server's own number, false a place named by "RaidPath".
    roots.emplace_back(std::to_string(server["ServerIndex"].ToInteger()), true);
    if (const std::string shared = server["RaidPath"].ToText(); !shared.empty() && shared != "union")
      roots.emplace_back(shared, false);
  }
  if (_database.Hosted()) _database.Set(".roots", JsonValue(std::move(roots)));
}

HttpAnswer RemoteSettings::Answer(const HttpCall& call) const {
  constexpr std::string_view mark = "{base}";
  std::string text = _database[Place].ToJson(), origin = call.Origin();
  // Goes on behind the address just put in, so what was inserted isn't searched again.
  for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += origin.size())
    text.replace(at, mark.size(), origin);
  return {.Body = std::move(text)};
}

std::vector<int64_t> RemoteSettings::Servers() const {
  std::vector<int64_t> numbers;
  for (auto& [index, server] : _database[DataPath(Place) / "ServerLive/Servers"].Children()) {
    numbers.push_back(server["ServerIndex"].ToInteger());
  }
  return numbers;
}

const DataNode* RemoteSettings::FindServer(int64_t number) const {
  for (auto& [index, server] : _database[DataPath(Place) / "ServerLive/Servers"].Children()) {
    if (server["ServerIndex"].ToInteger() == number) return &server;
  }
  return nullptr;
}

int64_t RemoteSettings::SeasonOf(int64_t server) const {
  auto* found = FindServer(server);
  return found ? (*found)["Season"].ToInteger() : 0;
}

bool RemoteSettings::IsClosed(const std::string& server, const std::string& uid, std::string_view appVersion) const {
  constexpr int64_t maintenance = 2;
  auto& all = _database[DataPath(Place) / "ServerLive"];
  auto* own = FindServer(std::atoll(server.c_str()));
  // A number that the list doesn't hold is not closed; a text that is no number is looked up as 0.
  if (!own) return false;
  // Times for all replace those of each.
  const bool isForAll = !all["MaintenanceStartTime"].IsEmpty() && !all["MaintenanceEndTime"].IsEmpty();
  const DataNode& times = isForAll ? all : *own;
  const int64_t now = Calendar::UnixMs(), end = times["MaintenanceEndTime"].ToInteger();
  // Status 2 closes whatever the times say. Otherwise both ends are exclusive, and without an end
  // the times close nothing; without a start it counts as begun.
  const bool isClosed = (*own)["Status"].ToInteger() == maintenance ||
                        (end > 0 && times["MaintenanceStartTime"].ToInteger() < now && now < end);
  if (!isClosed) return false;
  // Compared as a number: 102003 lets in the players whose version is "1.2.3", and 0 lets in no
  // version.
  const int64_t underReview = (*own)["ReviewGoogle"].ToInteger();
  return (underReview == 0 || underReview != NumberOfVersion(appVersion)) &&
         std::ranges::none_of(_database[DataPath(Place) / "super_user/Users"].Children(),
                              [&](auto& user) { return user.second.ToText() == uid; });
}

bool RemoteSettings::IsBadNick(std::string_view nick) const {
  std::string words = _database[DataPath(Place) / "single/bad_nick"].ToText();
  for (std::string_view rest = words; !rest.empty();) {
    auto word = rest.substr(0, rest.find(','));
    // An empty word, as between the commas of "a,,b", has to be skipped, as every nickname
    // contains the empty text.
    if (!word.empty() && nick.contains(word)) return true;
    // Takes the word and its comma: "ab,c" loses three characters. The last word has no comma,
    // hence the limit.
    rest.remove_prefix(std::min(word.size() + 1, rest.size()));
  }
  return false;
}
