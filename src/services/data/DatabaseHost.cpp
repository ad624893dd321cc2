#include "services/data/DatabaseHost.h"

#include <algorithm>
#include <optional>
#include <set>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
constexpr auto MostDelay = std::chrono::seconds(10);
constexpr auto MostPacking = std::chrono::milliseconds(5);  // at a time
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

/// Where players keep what is large: each record is written and read as a whole, mostly.
bool IsInSave(const DataPath& path) {
  constexpr std::string_view collections[] = {"userinfo", "userinfo_manual", "userinfo_backup",
                                              "log_db",   "battle_log",      "pvp_user"};
  return path.Size() >= 3 && std::ranges::count(collections, path[1]) > 0;
}

/// Where a place lies in a hosted database, whose names can't begin with a dot; nothing for what each server has for
/// itself.
std::optional<DataPath> HostedPlace(const DataPath& path) {
  constexpr std::string_view own[] = {".settings", ".hosted", ".tokens", ".name"};
  if (path.StartsWith(DatabaseHost::SettingsPlace) || std::ranges::count(own, path[0]) > 0) return {};
  return path[0].starts_with('.') ? DataPath("server") / path[0].substr(1) / path.After(1) : path;
}

/// The record to which a place belongs that only one server at a time may change, or two players would have one name,
/// and one of them a coupon twice.
std::optional<DataPath> ClaimOf(const DataPath& path) {
  for (auto& [collection, depth] :
       {std::pair{".players", 2}, {".emails", 2}, {".receipts", 2}, {".keeper", 1}, {".nicks", 3}}) {
    if (path[0] != collection) continue;
    DataPath record = path;
    while (record.Size() > size_t(depth)) record = record.Parent();
    return record;
  }
  return {};
}

/// Nothing where there was no answer, or somebody else has answered.
std::optional<DataNode> NodeOf(const HostedDatabase::Answer& answer) {
  if (!answer.Succeeded() && answer.Status != 412) return {};
  try {
    return DataNode(JsonValue::Read(answer.Body));
  } catch (const DataError&) {
    return {};
  }
}

/// Databases hand out maps with keys like "0", "1", "2" as lists.
bool IsSame(const DataNode& a, const DataNode& b) {
  return a.Plain() == b.Plain() && std::ranges::equal(a.Children(), b.Children(), [](auto& childA, auto& childB) {
           return childA.first == childB.first && IsSame(childA.second, childB.second);
         });
}

/// In pieces that any database takes: each holds whole records, such as "1/userinfo/PLAYER", up to about a megabyte.
void CopyTo(HostedDatabase& hosted, const DataNode& root, const std::function<bool(const std::string&)>& takes) {
  JsonValue::Members piece;
  size_t size = 0;
  auto send = [&] {
    if (!piece.empty()) hosted.AskNow({.Method = "PATCH", .Body = JsonValue(std::exchange(piece, {})).Write()});
    size = 0;
  };
  std::function<void(const DataPath&, const DataNode&)> add = [&](const DataPath& path, const DataNode& node) {
    if (node.IsEmpty()) return;
    if (path.Size() < 3 && node.IsObject()) {
      for (auto& [key, child] : node.Children()) add(path / key, child);
      return;
    }
    auto place = HostedPlace(path);
    if (!place) return;
    std::string json = node.ToJson();
    size += piece.emplace_back(place->ToText(), JsonValue::Read(json)).first.size() + json.size();
    if (size >= (1 << 20)) send();
  };
  for (auto& [name, node] : root.Children()) {
    if (takes(name)) add(name, node);
  }
  send();
}

/// From one hosted database to another. Its mark comes last: a copy that was broken off is begun anew.
void CopyAll(HostedDatabase& from, HostedDatabase& to, const DataNode& roots) {
  auto copy = [&](const DataPath& place) {
    from.ReadNow(place, [&](const DataNode& some) {
      DataNode tree;
      tree.Set(place, some);
      CopyTo(to, tree, [](auto&) { return true; });
    });
  };
  for (const char* place : {"account", "push", "push_all", "reset_user", "different_link_user"}) copy(place);
  std::vector<std::string> shared = {"server", "union"};
  for (auto& [root, isServer] : roots.Children()) shared.push_back(root);
  for (const DataPath root : shared) {
    const DataNode names = JsonValue::Read(from.AskNow({.Path = root, .Query = "&shallow=true"}).Body);
    for (auto& [name, none] : names.Children()) {
      if (root / name != DataPath("server/home")) copy(root / name);
    }
  }
}
}  // namespace

DatabaseHost::DatabaseHost(const std::string& file, Post post) : _post(std::move(post)), _store(file) {
  _store.Read([this](std::string_view text, std::string_view json) {
    const DataPath path = text;
    LookInto(path.Parent());
    _root.Set(path, DataNode::OfJson(std::string(json)));
  });
  _store.Start([post = _post, self = std::weak_ptr(_self)](uint64_t number) {
    post([self, number] {
      if (auto database = self.lock()) (*database)->Committed(number);
    });
  });
}

const DataNode* DatabaseHost::Find(const DataPath& path) const {
  LookInto(path);
  return _root.Find(path);
}

const DataNode& DatabaseHost::operator[](const DataPath& path) const {
  static const DataNode none;
  auto* node = Find(path);
  return node ? *node : none;
}

/// Children take so much more memory than their text that nobody may leave a save open.
void DatabaseHost::LookInto(const DataPath& path) const {
  if (!IsInSave(path)) return;
  if (_opened.empty()) PackLater();
  _opened.insert((DataPath(path[0]) / DataPath(path[1]) / DataPath(path[2])).ToText());
}

/// After a start there may be thousands of them, for which nobody has to wait.
void DatabaseHost::PackAgain() {
  const auto end = std::chrono::steady_clock::now() + MostPacking;
  do {
    const auto place = _opened.extract(_opened.begin());
    if (auto* save = _root.Find(place.value())) save->Pack(true);
    if (_opened.empty()) return;
  } while (std::chrono::steady_clock::now() < end);
  PackLater();
}

void DatabaseHost::PackLater() const {
  _post([self = std::weak_ptr(_self)] {
    if (auto database = self.lock()) (*database)->PackAgain();
  });
}

void DatabaseHost::Set(const DataPath& path, DataNode node, Done done) {
  std::vector<DataChange> changes;
  changes.push_back({{}, std::move(node)});
  Update(path, std::move(changes), std::move(done));
}

void DatabaseHost::Update(const DataPath& base, std::vector<DataChange> changes, Done done) {
  if (!_hosted) return Keep(base, changes, std::move(done));
  JsonValue::Members rest;
  std::set<std::string> claims;
  for (auto& [path, node] : changes) {
    const DataPath place = base / path;
    if (auto claim = ClaimOf(place)) {
      claims.insert(claim->ToText());
    } else if (auto hosted = HostedPlace(place)) {
      rest.emplace_back(hosted->ToText(), JsonValue::Read(node.ToJson()));
    }
  }
  if (rest.empty() && claims.empty()) return Keep(base, changes, std::move(done));
  Keep(base, changes, {});
  PassOn({claims.begin(), claims.end()}, std::move(rest), done ? std::move(done) : Done([](bool) {}));
}

/// The claims first, one after the other: where another server has been quicker, nothing else changes. Whatever a kill
/// leaves half done, the next attempt of the same player completes.
void DatabaseHost::PassOn(std::vector<DataPath> claims, JsonValue::Members rest, Done done) {
  if (claims.empty()) {
    if (rest.empty()) return done(true);
    return _hosted->Ask({.Method = "PATCH", .Body = JsonValue(std::move(rest)).Write()},
                        [done = std::move(done)](const HostedDatabase::Answer& answer) { done(answer.Succeeded()); });
  }
  const DataPath place = claims.back();
  claims.pop_back();
  const std::string json = (*this)[place].ToJson();
  auto known = _marks.extract(place.ToText());
  HostedDatabase::Question question{
      .Path = *HostedPlace(place), .Method = "PUT", .Body = json, .IfMatch = known ? known.mapped() : "null_etag"};
  _hosted->Ask(std::move(question), [=, this, claims = std::move(claims), rest = std::move(rest),
                                     done = std::move(done)](const HostedDatabase::Answer& answer) mutable {
    auto present = NodeOf(answer);
    if (!present) return done(false);
    // Where the answer to an earlier attempt was lost, it is there already.
    if (answer.Status == 412 && !IsSame(*present, DataNode::OfJson(json))) {
      TakeOver({{place, std::move(*present)}});
      return done(false);
    }
    PassOn(std::move(claims), std::move(rest), std::move(done));
  });
}

void DatabaseHost::MoveTo(std::unique_ptr<HostedDatabase> hosted, const std::string& oldSecret) {
  const DataNode before = _root[".hosted"];
  const std::string old = before.IsObject() ? before["Address"].ToText() : before.ToText();
  if (!hosted) {
    if (!old.empty()) throw DataError("The data has moved to " + old + ", which the settings must name.");
    if (!before.IsEmpty()) Set(".hosted", {});  // whatever a move has copied before it was broken off is out of date
    return;
  }
  const std::string& address = hosted->Address();
  const DataPath home = "server/home";  // names the data, wherever it is copied
  const std::string there = JsonValue::Read(hosted->AskNow({home}).Body).ToString();
  std::string known = before["Home"].ToText();
  if (there.empty()) {
    // Earlier versions left there what only the server needs.
    const bool isOfEarlierVersion = old == address && known.empty();
    if (known.empty()) known = NewKey();
    // So that it knows its own data, should it end when all is there and before it has noted that.
    if (old.empty()) Set(".hosted", JsonValue(JsonValue::Members{{"Home", known}}));
    if (old.empty() || isOfEarlierVersion) {
      CopyTo(*hosted, _root, [&](auto& name) { return !isOfEarlierVersion || name.starts_with('.'); });
    } else if (oldSecret.empty()) {
      throw DataError("The data is at " + old + ", and " + address +
                      " has none of it. With the old one's secret in OLD_DATABASE_SECRET it is copied.");
    } else {
      HostedDatabase from(old, oldSecret, _post);
      CopyAll(from, *hosted, _root[".roots"]);
    }
    // Last: a copy that was broken off is begun anew.
    hosted->AskNow({.Path = home, .Method = "PUT", .Body = JsonValue(known).Write()});
  } else if (known.empty() && _root[".accounts"].IsEmpty()) {
    known = there;  // another server beside those that use it already
  } else if (there != known) {
    throw DataError(address + " holds the data of another server, and this one has players of its own.");
  }
  Set(".hosted", JsonValue(JsonValue::Members{{"Address", address}, {"Home", known}}));
  _hosted = std::move(hosted);
}

void DatabaseHost::Fetch(std::vector<DataPath> places, Done done) {
  std::erase_if(places, [](auto& place) { return !HostedPlace(place); });
  if (!_hosted || places.empty()) return done(true);
  struct Round {
    size_t left;
    Done done;
    std::vector<DataChange> found = {};
    bool isWhole = true;
  };
  auto round = std::make_shared<Round>(places.size(), std::move(done));
  for (auto& place : places) {
    _hosted->Ask({*HostedPlace(place)}, [=, this](const HostedDatabase::Answer& answer) {
      auto node = NodeOf(answer);
      round->isWhole &= node.has_value();
      if (node) round->found.push_back({place, std::move(*node)});
      if (node && ClaimOf(place)) _marks[place.ToText()] = answer.ETag;
      if (--round->left > 0) return;
      TakeOver(std::move(round->found));
      round->done(round->isWhole);
    });
  }
}

void DatabaseHost::FetchChildren(const DataPath& place, const std::string& query, Done done) {
  if (!_hosted) return done(true);
  _hosted->Ask({.Path = *HostedPlace(place), .Query = query}, [=, this](const HostedDatabase::Answer& answer) {
    const auto node = NodeOf(answer);
    if (!node) return done(false);
    std::vector<DataChange> found;
    for (auto& [key, child] : node->Children()) found.push_back({place / DataPath(key), child});
    TakeOver(std::move(found));
    done(true);
  });
}

/// What the hosted database has said.
void DatabaseHost::TakeOver(std::vector<DataChange> found) {
  std::erase_if(found, [&](auto& now) { return now.Node.ToJson() == (*this)[now.Path].ToJson(); });
  if (!found.empty()) Keep({}, found, {});
}

void DatabaseHost::Keep(const DataPath& base, std::vector<DataChange>& changes, Done done) {
  std::vector<DataStore::Write> writes;
  std::set<std::string> wholes;
  for (auto& [path, node] : changes) {
    const DataPath place = base / path, kept = PlaceToKeep(_root, place);
    LookInto(place);
    node.Pack(IsInSave(place));
    kept == place ? void(writes.emplace_back(place.ToText(), node.ToStore())) : void(wholes.insert(kept.ToText()));
    _root.Set(place, std::move(node));
    _changed(place);
  }
  for (auto& place : wholes) writes.emplace_back(place, (*this)[place].ToStore());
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
