#include "services/data/DatabaseHost.h"

#include <set>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
constexpr auto MostDelay = std::chrono::seconds(10);
constexpr std::string_view KeyDigits = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";

/// What a write makes of a plain value or a list above it depends on the writes before, which the file doesn't keep. So
/// that one is kept as a whole.
DataPath PlaceToKeep(const DataNode& root, const DataPath& written) {
  DataPath place;
  const DataNode* node = &root;
  for (auto& key : written.Keys()) {
    if (node->IsEmpty()) break;
    if (!node->IsObject()) return place;
    node = &(*node)[key];
    place = place / key;
  }
  return written;
}

bool Stays(const DataPath& path) { return path[0].starts_with('.') || path.StartsWith(DatabaseHost::SettingsPlace); }

/// In pieces that any database takes: each holds whole records, such as "1/userinfo/PLAYER", up to about a megabyte.
void CopyTo(HostedDatabase& hosted, const DataNode& root) {
  JsonValue::Members piece;
  size_t size = 0;
  std::function<void(const DataPath&, const DataNode&)> add = [&](const DataPath& path, const DataNode& node) {
    if (Stays(path) || node.IsEmpty()) return;
    if (path.Size() < 3 && node.IsObject()) {
      for (auto& [key, child] : node.Children()) add(path / key, child);
      return;
    }
    std::string json = node.ToJson();
    size += piece.emplace_back(path.ToText(), JsonValue::Read(json)).first.size() + json.size();
    if (size < (1 << 20)) return;
    hosted.UpdateNow(JsonValue(std::exchange(piece, {})).Write());
    size = 0;
  };
  add({}, root);
  hosted.UpdateNow(JsonValue(std::move(piece)).Write());  // also an empty one, which shows that the secret is right
}
}  // namespace

DatabaseHost::DatabaseHost(const std::string& file, Post post) : _store(file) {
  _store.Read(
      [this](std::string_view path, std::string_view json) { _root.Set(path, DataNode::OfJson(std::string(json))); });
  _store.Start([post = std::move(post), self = std::weak_ptr(_self)](uint64_t number) {
    post([self, number] {
      if (auto database = self.lock()) (*database)->Committed(number);
    });
  });
}

const DataNode& DatabaseHost::operator[](const DataPath& path) const {
  static const DataNode none;
  auto* node = Find(path);
  return node ? *node : none;
}

void DatabaseHost::Set(const DataPath& path, DataNode node, Done done) {
  std::vector<DataChange> changes;
  changes.push_back({{}, std::move(node)});
  Update(path, std::move(changes), std::move(done));
}

void DatabaseHost::Update(const DataPath& base, std::vector<DataChange> changes, Done done) {
  if (!_hosted) return Keep(base, changes, std::move(done));
  JsonValue::Members shared;
  for (auto& [path, node] : changes) {
    if (!Stays(base / path)) shared.emplace_back((base / path).ToText(), JsonValue::Read(node.ToJson()));
  }
  if (shared.empty()) return Keep(base, changes, std::move(done));
  if (!done) done = [](bool) {};
  Keep(base, changes, [this, json = JsonValue(std::move(shared)).Write(), done = std::move(done)](bool isSafe) {
    isSafe ? _hosted->Update(json, done) : done(false);
  });
}

void DatabaseHost::MoveTo(std::unique_ptr<HostedDatabase> hosted) {
  std::string before = _root[".hosted"].ToText();
  if (!hosted && !before.empty())
    throw DataError("The data has moved to " + before + ", which the settings must name.");
  if (hosted && before.empty()) CopyTo(*hosted, _root);
  if (hosted) Set(".hosted", JsonValue(hosted->Address()));
  _hosted = std::move(hosted);
}

void DatabaseHost::Fetch(std::vector<DataPath> places, Done done) {
  if (!_hosted) return done(true);
  _hosted->Read(std::move(places), [this, done = std::move(done)](std::optional<std::vector<DataChange>> found) {
    if (found) std::erase_if(*found, [&](auto& now) { return now.Node.ToJson() == (*this)[now.Path].ToJson(); });
    if (found && !found->empty()) Keep({}, *found, {});
    done(found.has_value());
  });
}

void DatabaseHost::Keep(const DataPath& base, const std::vector<DataChange>& changes, Done done) {
  std::vector<DataStore::Write> writes;
  std::set<std::string> wholes;
  for (auto& [path, node] : changes) {
    auto place = base / path;
    auto kept = PlaceToKeep(_root, place);
    std::string json = node.ToJson();
    _root.Set(place, DataNode::OfJson(json));
    if (kept == place) {
      writes.emplace_back(place.ToText(), std::move(json));
    } else {
      wholes.insert(kept.ToText());
    }
  }
  for (auto& place : wholes) writes.emplace_back(place, (*this)[place].ToJson());
  _pending.push_back({_store.Add(std::move(writes)), std::chrono::steady_clock::now(), std::move(done)});
  _watches.Changed(base, changes);
}

void DatabaseHost::WhenSafe(Done done) {
  if (_pending.empty()) return done(true);
  _pending.push_back({_pending.back().number, std::chrono::steady_clock::now(), std::move(done)});
}

void DatabaseHost::Committed(uint64_t number) {
  while (!_pending.empty() && _pending.front().number <= number) {
    auto done = std::move(_pending.front().done);
    _pending.pop_front();
    if (done) done(true);
  }
}

void DatabaseHost::ExpireWrites() {
  auto now = std::chrono::steady_clock::now();
  for (auto& pending : _pending) {
    if (now - pending.since < MostDelay) return;
    if (auto done = std::exchange(pending.done, nullptr)) done(false);
  }
}

/// Eight digits of time in milliseconds and twelve by chance; within one millisecond the latter are counted up. Keys
/// keep their order over a clock that goes back by seconds, but don't follow one into the future that was far ahead.
std::string DatabaseHost::NewKey() {
  constexpr int64_t smallStep = 10'000;
  thread_local int64_t last = 0;
  thread_local std::string chance;

  int64_t now = Calendar::UnixMs();
  if (last - now < smallStep) now = std::max(last, now);
  if (now != last) {
    chance = Entropy::Bytes(12);
    for (char& c : chance) c &= 63;
  } else {
    for (size_t i = chance.size(); i-- > 0;) {
      chance[i] = char((chance[i] + 1) & 63);
      if (chance[i] != 0) break;
    }
  }
  last = now;

  std::string key = KeyBegin(now);
  for (char c : chance) key += KeyDigits[size_t(c)];
  return key;
}

std::string DatabaseHost::KeyBegin(int64_t unixMs) {
  std::string key(8, '-');
  for (size_t i = 8; i-- > 0; unixMs /= 64) key[i] = KeyDigits[size_t(unixMs % 64)];
  return key;
}
