/*
 * Makes a record's cloud form by writing it as JSON text and reading that back.
 */
#include "domain/userdata/save/StoredRecord.h"

#include "engine/data/Json.h"

JsonValue StoredRecord::ToDic() const { return JsonValue::Read(Json::Write(*this)); }
