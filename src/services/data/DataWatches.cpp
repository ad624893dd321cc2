/*
 * Turns changed paths in the tree into event texts and hands them to the receivers concerned. A
 * new receiver first gets the state of its place; later changes go through Changed to Tell, and on
 * to TellQuery where the query shows only a part. Values are looked up through `_find` when a text
 * is made, so the tree must already hold a change before it is told. The window kept in each watch
 * links one message to the next: StateOf and TellQuery leave in it the keys that listeners now
 * hold.
 */
#include "services/data/DataWatches.h"

#include <algorithm>
#include <set>

#include "engine/data/JsonWriter.h"

namespace {
/// {"path": …, "data": …}
template <class WriteData>
std::string Message(const DataPath& path, WriteData writeData) {
  JsonWriter writer;
  writer.BeginObject();
  writer.Name("path");
  writer.Text("/" + path.ToText());
  writer.Name("data");
  writeData(writer);
  writer.EndObject();
  return writer.Take();
}

void WriteNode(JsonWriter& writer, const DataNode* node) { node ? node->WriteTo(writer) : writer.Null(); }
}  // namespace

// The text is built once and shared by all receivers. As it has a single data line, `data` must
// hold no line break.
DataWatches::Text DataWatches::EventOf(std::string_view name, std::string_view data) {
  std::string text = "event: ";
  text.append(name).append("\ndata: ").append(data).append("\n\n");
  return std::make_shared<const std::string>(std::move(text));
}

DataWatches::Subscription DataWatches::Add(const DataPath& path, const DataQuery& query, Receiver receiver) {
  std::string place = path.ToText();
  auto& there = _watches[place];
  // Queries count as the same when their texts are equal.
  auto same = std::ranges::find_if(there, [&](auto& watch) { return watch->query.Text() == query.Text(); });
  auto watch = same != there.end() ? *same : there.emplace_back(std::make_shared<Watch>(path, query));

  // The state goes out before the receiver is registered, so no change can reach it first.
  receiver(StateOf(*watch));
  uint64_t number = ++_number;
  watch->receivers.emplace(number, std::move(receiver));
  // A shared_ptr calls its deleter even for a null pointer, so the last copy of the subscription
  // to go ends the listening. The deleter uses `this`, which must still exist then.
  return Subscription(nullptr, [this, watch, number, place = std::move(place)](void*) {
    watch->receivers.erase(number);
    if (!watch->receivers.empty()) return;
    auto found = _watches.find(place);
    std::erase(found->second, watch);
    // Without empty lists left behind, Changed can return at once when nobody listens.
    if (found->second.empty()) _watches.erase(found);
  });
}

void DataWatches::Changed(const DataPath& base, const std::vector<DataChange>& changes) const {
  if (_watches.empty()) return;
  std::vector<DataPath> changed;
  // A set, so that a watch touched by several changes is told once, with all of them.
  std::set<std::shared_ptr<Watch>> concerned;
  auto add = [&](auto place) { concerned.insert(place->second.begin(), place->second.end()); };
  for (auto& change : changes) {
    auto& path = changed.emplace_back(base / change.Path);
    std::string place;
    // Looks up the path and all above it: for "a/b" these are "", "a" and "a/b". Afterwards
    // `place` is the full path, from which the range below is made.
    for (size_t depth = 0;; place += (depth ? "/" : "") + path[depth], ++depth) {
      if (auto found = _watches.find(place); found != _watches.end()) add(found);
      if (depth == path.Size()) break;
    }
    // "0" follows "/": between them lies everything below a path.
    auto begin = path.IsRoot() ? _watches.upper_bound("") : _watches.lower_bound(place + '/');
    auto end = path.IsRoot() ? _watches.end() : _watches.lower_bound(place + '0');
    for (; begin != end; ++begin) add(begin);
  }
  for (auto& watch : concerned) Tell(*watch, base, changed);
}

void DataWatches::Tell(Watch& watch, const DataPath& base, const std::vector<DataPath>& changed) const {
  auto send = [&](const Text& text) {
    for (auto& [number, receive] : watch.receivers) receive(text);
  };
  size_t depth = watch.path.Size();
  std::vector<DataPath> inside;
  for (auto& path : changed) {
    // A change at or above the watched place replaces all of it, so the whole state makes the
    // other changes needless. What gets into `inside` is therefore deeper than the watch, and
    // `path[depth]` exists in TellQuery.
    if (path.Size() <= depth && watch.path.StartsWith(path)) return send(StateOf(watch));
    if (path.StartsWith(watch.path)) inside.push_back(path);
  }
  if (!watch.query.IsWhole()) return TellQuery(watch, inside);
  if (inside.size() == 1 && changed.size() == 1 && base == inside[0]) return send(PutOf(watch, inside[0]));

  // Names in a patch count from the deeper of the two places. With a watch at "a" and changes "c"
  // and "d" at base "a/b", the patch is for "/b" and names "c" and "d"; with the root as base it
  // is for "/" and names "b/c" and "b/d".
  auto& from = base.StartsWith(watch.path) ? base : watch.path;
  send(EventOf("patch", Message(from.After(depth), [&](JsonWriter& writer) {
                 writer.BeginObject();
                 for (auto& path : inside) {
                   writer.Name(path.After(from.Size()).ToText());
                   WriteNode(writer, _find(path));
                 }
                 writer.EndObject();
               })));
}

/// Children that leave the window are put to null, those that enter are put whole.
void DataWatches::TellQuery(Watch& watch, const std::vector<DataPath>& changed) const {
  auto send = [&](const Text& text) {
    for (auto& [number, receive] : watch.receivers) receive(text);
  };
  const size_t depth = watch.path.Size();
  auto* node = _find(watch.path);
  // Most changes leave the window as it is. To work it out anew each time would let whoever listens to very many of
  // them slow down all who write.
  if (node &&
      std::ranges::all_of(changed, [&](auto& path) { return watch.query.Keeps(watch.window, *node, path[depth]); })) {
    for (auto& path : changed) {
      // Changes to children outside the window are not sent.
      if (std::ranges::count(watch.window, path[depth]) > 0) send(PutOf(watch, path));
    }
    return;
  }
  auto remove = [&](const std::string& key) {
    send(EventOf("put", Message(DataPath(key), [](JsonWriter& writer) { writer.Null(); })));
  };
  if (node && changed.size() == 1) {
    if (const auto left = watch.query.Exchange(watch.window, *node, changed[0][depth])) {
      remove(*left);
      // The child is put whole even if the change lies deeper, as listeners didn't have it before.
      return send(PutOf(watch, watch.path / DataPath(changed[0][depth])));
    }
  }
  auto old = std::move(watch.window);
  watch.window.clear();
  // Where the place is gone the window stays empty, and each old key is put to null.
  if (node) {
    for (auto& [key, child] : watch.query.Of(*node)) watch.window.emplace_back(key);
  }
  // These views point into `old` and the window, so neither may change until the end.
  std::set<std::string_view> before(old.begin(), old.end()), after(watch.window.begin(), watch.window.end());
  for (auto& key : old) {
    if (!after.contains(key)) remove(key);
  }
  for (auto& key : watch.window) {
    if (!before.contains(key)) send(PutOf(watch, watch.path / DataPath(key)));
  }
  for (auto& path : changed) {
    auto& key = path[depth];
    // Only children that stayed get their single change; those that entered were just put whole.
    // If a, b becomes b, c, then a is put to null, c whole, and b only where it changed.
    if (before.contains(key) && after.contains(key)) send(PutOf(watch, path));
  }
}

DataWatches::Text DataWatches::PutOf(const Watch& watch, const DataPath& path) const {
  return EventOf("put",
                 Message(path.After(watch.path.Size()), [&](JsonWriter& writer) { WriteNode(writer, _find(path)); }));
}

DataWatches::Text DataWatches::StateOf(Watch& watch) const {
  auto* node = _find(watch.path);
  return EventOf("put", Message(DataPath(), [&](JsonWriter& writer) {
                   // The window is filled anew along with the text, so that the next change is
                   // compared with just what was sent. It stays empty for a whole query or a plain
                   // value.
                   watch.window.clear();
                   if (watch.query.IsWhole() || !node || !node->HasChildren()) return WriteNode(writer, node);
                   auto result = watch.query.Of(*node);
                   if (result.empty()) return writer.Null();
                   writer.BeginObject();
                   for (auto& [key, child] : result) {
                     watch.window.emplace_back(key);
                     writer.Name(key);
                     child->WriteTo(writer);
                   }
                   writer.EndObject();
                 }));
}
