#include "services/RemoteSettings.h"

#include <sys/stat.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"

RemoteSettings::RemoteSettings(DatabaseHost& database, std::string file, const std::string& original)
    : _database(database), _file(std::move(file)) {
  if (!Files::Exists(_file)) {  // written as a whole: after a kill there is no half of it
    auto text = Files::Read(original);
    if (!text || !Files::Write(_file, *text)) throw DataError("no settings: " + original);
  }
  Refresh();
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
