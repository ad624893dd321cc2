/*
 * Keeps one process-wide judge of names; until one is set, every name passes.
 */
#include "engine/core/ContentName.h"

namespace {
KnownNames::Judge nameJudge;
}

void KnownNames::SetJudge(Judge judge) { nameJudge = std::move(judge); }

bool KnownNames::Has(NameKind kind, std::string_view name) {
  return name.empty() || !nameJudge || nameJudge(kind, std::string(name));
}
