#include "services/RemoteSettings.h"

#include <sys/stat.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"

namespace {
constexpr const char* CopiedPlace = ".settings";  // the original of which the file is a copy

/// The places that only the original has, each with a blank before it.
std::string Missing(const DataNode& original, const DataNode& own, const DataPath& place) {
  std::string missing;
  for (auto& [key, node] : original.Children()) {
    const DataPath path = place / DataPath(key);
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
  const bool isEdited = !own.empty() && own != copied && own != shipped;
  if (!isEdited && !shipped.empty()) {
    const bool isNewest = own == shipped || Files::Write(_file, shipped);  // as a whole: no kill leaves half of it
    if (isNewest && copied != shipped) _database.Set(CopiedPlace, JsonValue(shipped));
  }
  if (!Files::Exists(_file)) throw DataError("no settings: " + original);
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
  _state = now;
  auto text = Files::Read(_file);
  if (!text) return;
  try {
    auto json = JsonValue::Read(*text);
    if (!DataNode::Accepts(json, 2)) throw DataError("a key is not allowed");
    DataNode node(json);
    if (node.ToJson() != _database[Place].ToJson()) _database.Set(Place, std::move(node));
  } catch (const DataError& error) {
    LogError(_file + " can't be used, the old settings stay: " + error.what());
  }
}

HttpAnswer RemoteSettings::Answer(const HttpCall& call) const {
  constexpr std::string_view mark = "{base}";
  std::string text = _database[Place].ToJson(), origin = call.Origin();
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

bool RemoteSettings::IsBadNick(std::string_view nick) const {
  std::string words = _database[DataPath(Place) / "single/bad_nick"].ToText();
  for (std::string_view rest = words; !rest.empty();) {
    auto word = rest.substr(0, rest.find(','));
    if (!word.empty() && nick.contains(word)) return true;
    rest.remove_prefix(std::min(word.size() + 1, rest.size()));
  }
  return false;
}
