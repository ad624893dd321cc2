/*
 * Step works through three stages: Collect reads the sources and sorts their entries, Write
 * compares these with the rows in the database, up to 100 a step, and RemoveOthers deletes rows
 * whose key has no entry. Each stage keeps its position between calls. Once Collect and Write are
 * through they return false at once, so that the next stage gets its turn.
 */
#include "services/Ranking.h"

#include <algorithm>

#include "engine/data/JsonValue.h"

namespace {
constexpr auto StepTime = std::chrono::milliseconds(1);
constexpr size_t PlacesAStep = 100;
}  // namespace

bool Ranking::Step() { return Collect() || Write() || RemoveOthers(); }

bool Ranking::Visit(const DataPath& place, const std::function<void(const std::string&, const DataNode&)>& visit) {
  const auto end = std::chrono::steady_clock::now() + StepTime;
  auto& children = _database[place].Children();
  // Only the key is kept between calls, as the children may change meanwhile. It needn't exist any
  // more: RemoveOthers may have deleted just that row, and upper_bound still finds the next one.
  for (auto child = _lastKey ? children.upper_bound(*_lastKey) : children.begin(); child != children.end(); ++child) {
    visit(child->first, child->second);
    if (std::chrono::steady_clock::now() < end) continue;
    _lastKey = child->first;
    return true;
  }
  _lastKey.reset();
  return false;
}

bool Ranking::Collect() {
  if (_collected == _sources.size()) return false;
  const Source& source = _sources[_collected];
  auto take = [&](const std::string& key, const DataNode& child) {
    auto entry = source.Read(key, child);
    if (!entry) return;
    // _order and _keys point into _entries, a deque, whose elements stay where they are as it
    // grows.
    _order.push_back(&_entries.emplace_back(std::move(*entry)));
    _keys.insert(_order.back()->Key);
  };
  if (Visit(source.Place, take) || ++_collected < _sources.size()) return true;
  // Of equal scores the older one is better.
  std::ranges::stable_sort(_order,
                           [](auto* a, auto* b) { return a->Score != b->Score ? a->Score > b->Score : a->Ts < b->Ts; });
  return true;
}

bool Ranking::Write() {
  if (_written == _order.size()) return false;
  auto& present = _database[_place];
  std::vector<DataChange> changes;
  for (const size_t end = std::min(_written + PlacesAStep, _order.size()); _written < end; ++_written) {
    const Entry& entry = *_order[_written];
    DataNode row(JsonValue::Members{{"Score", entry.Score},
                                    {"Nick", entry.Nick},
                                    {"Rank", _written + 1},
                                    {"HeroId", entry.HeroId},
                                    {"Server", entry.Server},
                                    {"Uid", entry.Uid}});
    if (row.ToJson() != present[entry.Key].ToJson()) changes.push_back({DataPath(entry.Key), std::move(row)});
  }
  if (!changes.empty()) _database.Update(_place, std::move(changes));
  return true;
}

bool Ranking::RemoveOthers() {
  std::vector<DataChange> changes;
  // Deletions wait until Visit has returned, as they would change the children it walks.
  const bool hasMore = Visit(_place, [&](const std::string& key, const DataNode&) {
    if (!_keys.contains(key)) changes.push_back({DataPath(key), {}});
  });
  if (!changes.empty()) _database.Update(_place, std::move(changes));
  return hasMore;
}
