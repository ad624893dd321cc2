#include "engine/core/Subject.h"

#include <algorithm>

namespace detail {
void Slot::Dispose() {
  _active = false;
  if (_running == 0) Clear();
}

/// A handler that fails in every frame would drown the log.
void Slot::Report(const std::exception_ptr& error) {
  const size_t hash = std::hash<std::string_view>()(ErrorText(error));
  if (hash != std::exchange(_lastError, hash)) ReportError(error);
}

SlotList::~SlotList() { Close(); }

void SlotList::Close() {
  for (size_t i = 0; i < _slots.size(); ++i) _slots[i]->Dispose();
}

bool SlotList::HasActive() const {
  return std::ranges::any_of(_slots, [](const Ref<Slot>& slot) { return slot->IsActive(); });
}

void SlotList::Add(Ref<Slot> slot) {
  // Streams that are never sent must not gather the subscriptions of owners long gone.
  if (_slots.size() >= _sweepAt && _sending == 0) {
    Sweep();
    _sweepAt = std::max<size_t>(8, _slots.size() * 2);
  }
  _slots.push_back(std::move(slot));
}

bool SlotList::Enter(Slot& slot) {
  if (!slot.IsActive()) {
    _hasGaps = true;
    return false;
  }
  if (slot._once) {
    slot._active = false;
    _hasGaps = true;
  }
  ++slot._running;
  return true;
}

void SlotList::Leave(Slot& slot) {
  if (--slot._running == 0 && !slot._active) slot.Clear();
}

void SlotList::Sweep() {
  _hasGaps = false;
  // Dropping a handler may run destructors that subscribe here, so the list is whole before any of them goes.
  std::vector<Ref<Slot>> gone;
  std::erase_if(_slots, [&](Ref<Slot>& slot) {
    if (slot->IsActive()) return false;
    gone.push_back(slot);
    return true;
  });
  for (auto& slot : gone) slot->Dispose();
}
}  // namespace detail
