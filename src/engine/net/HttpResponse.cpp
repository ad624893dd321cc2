/*
 * Finds a header by name, whatever its case; of several alike the first counts.
 */
#include "engine/net/HttpResponse.h"

#include <strings.h>

std::string HttpResponse::Header(std::string_view name) const {
  for (auto& [key, value] : Headers) {
    if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
  }
  return {};
}
