/*
 * Describes a read by its path and order, and touches the database only once GetAsync or one of
 * the listening calls hands both over. The refining methods return a new query and leave this one
 * as it was. The listening calls differ only in the event they name.
 */
#include "platform/database/DatabaseQuery.h"

#include "platform/database/Database.h"
#include "platform/database/DatabaseListener.h"
#include "platform/database/DatabaseTree.h"

using Event = DatabaseListener::Event;

// Joining with an empty text strips surplus slashes, so "/a//b/" is kept as "a/b".
DatabaseQuery::DatabaseQuery(Ref<Database> database, std::string path, DatabaseOrder order)
    : _database(std::move(database)), _path(DatabaseTree::Join(path, "")), _order(std::move(order)) {}

DatabaseQuery DatabaseQuery::OrderByChild(std::string_view child) const {
  return {_database, _path, {std::string(child), _order.First, _order.Last}};
}

// Sets the limit at the other end to 0, so of the two limiting calls the last one wins.
DatabaseQuery DatabaseQuery::LimitToFirst(int32_t count) const { return {_database, _path, {_order.Child, count, 0}}; }

DatabaseQuery DatabaseQuery::LimitToLast(int32_t count) const { return {_database, _path, {_order.Child, 0, count}}; }

Task<DatabaseSnapshot> DatabaseQuery::GetAsync() const { return _database->ReadAsync(_path, _order); }

Ref<DatabaseListener> DatabaseQuery::OnValue(Handler handler) const {
  return _database->Listen(_path, _order, Event::Value, std::move(handler));
}

Ref<DatabaseListener> DatabaseQuery::OnChildAdded(Handler handler) const {
  return _database->Listen(_path, _order, Event::ChildAdded, std::move(handler));
}

Ref<DatabaseListener> DatabaseQuery::OnChildChanged(Handler handler) const {
  return _database->Listen(_path, _order, Event::ChildChanged, std::move(handler));
}

Ref<DatabaseListener> DatabaseQuery::OnChildRemoved(Handler handler) const {
  return _database->Listen(_path, _order, Event::ChildRemoved, std::move(handler));
}
