#pragma once
#include "engine/core/Fields.h"
#include "engine/data/JsonValue.h"

/// The base of the records in the player's save. One field list gives both the local and the cloud form, so that a
/// store sent on its own carries just what a whole save would.
struct StoredRecord : Record {
  /// The cloud form: every field under its own name.
  JsonValue ToDic() const;
};
