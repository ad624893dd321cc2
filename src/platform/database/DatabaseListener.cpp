/*
 * Ties a handler to a watch: construction registers it there, and detaching or destruction takes
 * it out, after which the handler isn't called.
 */
#include "platform/database/DatabaseListener.h"

#include "platform/database/DatabaseWatch.h"

DatabaseListener::DatabaseListener(Ref<DatabaseWatch> watch, Event event, DatabaseQuery::Handler handler)
    : _watch(std::move(watch)), _event(event), _handler(std::move(handler)) {
  _watch->Add(*this);
}

DatabaseListener::~DatabaseListener() { Detach(); }

void DatabaseListener::Detach() {
  // Empties the field before telling the watch, so a second call does nothing.
  if (auto watch = std::exchange(_watch, nullptr)) watch->Remove(*this);
}

void DatabaseListener::Hear(const DatabaseSnapshot& snapshot) {
  if (_watch) Guard([&] { _handler(snapshot); });
}
