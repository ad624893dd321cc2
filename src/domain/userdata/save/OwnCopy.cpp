/*
 * Walks through a record's fields and renews each list, so that adding to or removing from the
 * copy's lists leaves the original's alone.
 */
#include "domain/userdata/save/OwnCopy.h"

void DetachLists(Record& record) {
  struct Detacher : FieldVisitor {
    void Visit(const char*, void* value, const FieldType& type) override {
      if (type.GetKind() != FieldType::Kind::List) return;
      auto& list = static_cast<const ListType&>(type);
      list.IsNull(value) ? list.Renew(value) : list.Copy(value, value);
    }
  } detacher;
  record.VisitFields(detacher);
}
