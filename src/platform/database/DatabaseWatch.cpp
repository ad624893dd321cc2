/*
 * Keeps a copy of the server's value up to date and turns each new state into events for the
 * listeners. Receive applies a change to the copy and takes an ordered, limited snapshot of it;
 * Tell compares that with the last one told and calls the handlers. Where a break may have hidden
 * children, the snapshots are held back until CatchUpAsync has told of the missed ones. A listener
 * hears the present state once before any change.
 */
#include "platform/database/DatabaseWatch.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "platform/PlatformError.h"
#include "platform/database/Database.h"
#include "platform/database/DatabaseTree.h"

using Event = DatabaseListener::Event;

namespace {
constexpr int32_t mostMissed = 100;  // children that are fetched after a break; a chat shows no more
}

DatabaseWatch::DatabaseWatch(Ref<Database> database, std::string path, DatabaseOrder order)
    : _database(std::move(database)), _path(std::move(path)), _order(std::move(order)) {
  // Sets only the key, which later snapshots take over from here.
  _present = {_path.substr(_path.rfind('/') + 1), {}};
  Connect();
}

DatabaseWatch::~DatabaseWatch() { _feed->Remove(*this); }

void DatabaseWatch::Connect() {
  _feed = _database->FeedForWatch();
  _feed->Add(*this);
}

// Listeners stay registered and are not told.
void DatabaseWatch::EndForGood(int32_t status) {
  _isOver = true;
  LogWarning("the database tells nothing of " + _path + ": status " + std::to_string(status));
}

void DatabaseWatch::Add(DatabaseListener& listener) {
  _listeners.push_back(&listener);
  // Listeners call this from their constructor, so their handler must wait for a later moment.
  // Either side may be gone by then. If no value is known yet, the first Tell does this instead.
  FrameLoop::Post([watch = Handle<DatabaseWatch>(this), listener = Handle<DatabaseListener>(&listener)] {
    if (watch && listener && watch->_isKnown) watch->TellPresent(*Ref(listener.get()));
  });
}

void DatabaseWatch::Remove(DatabaseListener& listener) { std::erase(_listeners, &listener); }

void DatabaseWatch::Receive(const ServerEvent& event) {
  // The listeners own the watch, so a handler that lets go of the last one would otherwise destroy
  // it in the middle of this call.
  Ref<DatabaseWatch> keep(this);
  auto change = JsonValue::Read(event.Data);
  std::string path = change["path"].ToString();
  if (event.Name == "put") {
    DatabaseTree::Put(_value, path, change["data"]);
  } else {
    // Any other event replaces only the children it names, and those names may be paths.
    for (auto& [child, value] : DatabaseTree::TakeChildren(change["data"])) {
      DatabaseTree::Put(_value, DatabaseTree::Join(path, child), std::move(value));
    }
  }
  // Only the snapshot is cut to the limit; the copy itself stays whole, for later changes to build
  // on.
  DatabaseSnapshot now(_present.Key(), _value, _order);
  bool isBeginning = event.Name == "put" && path == "/";
  // Once a state is held, later ones queue up behind it, so that the listeners hear them in order.
  if (_held.empty() && !(isBeginning && HasGapBefore(now))) return Tell(std::move(now));
  _held.push_back(std::move(now));
  // Only the first held state starts catching up; those that follow are told by the same run.
  if (_held.size() == 1) CatchUpAsync().Forget();
}

/// Whether children may have come and been pushed out of the last few again, while the stream was broken.
bool DatabaseWatch::HasGapBefore(const DatabaseSnapshot& now) const {
  // Only a full window of the last children by key can have pushed some out. Before the first
  // value, nothing can have been missed.
  if (!_isKnown || !_order.Child.empty() || _order.Last == 0 || now.ChildCount() < size_t(_order.Last)) return false;
  if (_present.ChildCount() == 0) return true;
  std::string last = _present.ToMap().back().first;
  // With a limit of 3 and 5, 6, 7 known, a new 9, 10, 11 has lost the 7 and begins behind it, so
  // an 8 may have been missed. A new 7, 8, 9 still holds the 7 and leaves no gap.
  return DatabaseTree::At(_value, last).IsNull() && DatabaseTree::IsKeyBefore(last, now.ToMap().front().first);
}

Task<> DatabaseWatch::CatchUpAsync() {
  DatabaseSnapshot recent;
  try {
    recent = co_await _database->ReadAsync(_path, {.Last = _order.Last + mostMissed});
  } catch (const PlatformError&) {  // broken again: what is known must not wait for what isn't
  } catch (const DataError&) {
  }
  // From this key on, the held states tell of the children themselves. There is a first child,
  // since a gap is only seen in a full window.
  std::string end = _held.front().ToMap().front().first;
  for (auto& child : recent.ToMap()) {
    auto children = _present.ToMap();
    // Only children between the last one known and the held window are told here. With a limit of
    // 3, 5, 6, 7 known and 9, 10, 11 held, the 8 makes the state 6, 7, 8: the 5 is removed, the 8
    // added. If the read failed, there are none, and the held states follow at once.
    bool isNew = children.empty() || DatabaseTree::IsKeyBefore(children.back().first, child.first);
    if (!isNew || !DatabaseTree::IsKeyBefore(child.first, end)) continue;
    children.push_back(std::move(child));
    Tell({_present.Key(), std::move(children), _order});
  }
  for (auto& state : std::exchange(_held, {})) Tell(std::move(state));
}

void DatabaseWatch::Tell(DatabaseSnapshot now) {
  // From here on the new state is the present one, also for handlers that run below, while the
  // parameter holds the old one.
  std::swap(_present, now);
  DatabaseSnapshot& before = now;
  bool isFirst = !std::exchange(_isKnown, true);

  std::vector<std::pair<Event, DatabaseSnapshot>> events;
  auto old = before.ToMap();
  // Its keys and pointers lead into the old children, which must stay unchanged as long as it is
  // used.
  std::unordered_map<std::string_view, const JsonValue*> known;
  for (auto& [key, value] : old) known.emplace(key, &value);
  for (auto& [key, value] : _present.ToMap()) {
    auto found = known.find(key);
    if (found == known.end()) {
      events.emplace_back(Event::ChildAdded, DatabaseSnapshot(key, value));
    } else {
      if (*found->second != value) events.emplace_back(Event::ChildChanged, DatabaseSnapshot(key, value));
      // What is left after this loop is no longer there.
      known.erase(found);
    }
  }
  size_t added = events.size();
  for (auto& [key, value] : old) {
    // Goes through the old children rather than the map, which has no order of its own.
    if (known.contains(key)) events.emplace_back(Event::ChildRemoved, DatabaseSnapshot(key, value));
  }
  // From 5, 6, 7 to 6, 7, 8 the events are first "8 added, 5 removed", and the other way round
  // after this.
  std::ranges::rotate(events, events.begin() + ptrdiff_t(added));  // who left makes room first
  if (_present.Value() != before.Value()) events.emplace_back(Event::Value, _present);

  // Handlers may detach or drop listeners, which changes the list of the watch, so the calls go
  // over a copy that keeps each listener alive.
  std::vector<Ref<DatabaseListener>> listeners;
  for (auto* listener : _listeners) listeners.emplace_back(listener);
  for (auto& listener : listeners) {
    if (isFirst) TellPresent(*listener);
  }
  if (isFirst) return;
  // A listener whose posted call is still to come will get this state whole then; telling it the
  // change now would tell it twice.
  std::erase_if(listeners, [](auto& listener) { return !listener->_knowsPresent; });
  for (auto& [event, snapshot] : events) {
    for (auto& listener : listeners) {
      if (listener->_event == event) listener->Hear(snapshot);
    }
  }
}

void DatabaseWatch::TellPresent(DatabaseListener& listener) {
  // Whichever comes first, the posted call or the first Tell, does it; the other finds the mark
  // and stops.
  if (std::exchange(listener._knowsPresent, true)) return;
  if (listener._event == Event::Value) listener.Hear(_present);
  // Those who wait for changes or removals hear nothing of the present state, but count as knowing
  // it from now on.
  if (listener._event != Event::ChildAdded) return;
  for (auto& child : _present.Children()) listener.Hear(child);
}
