#pragma once
#include <optional>
#include <string>
#include <string_view>

/// Brings a client's JSON into the form in which a node of it is written: without what is empty, the members in their
/// order and each once. In one pass, as most of what a server does is to take players' saves.
namespace ClientJson {
/// "null" where nothing is left; nothing where a key isn't allowed, or something lies too deep below a node of this
/// depth. Throws a `DataError` where it is no JSON.
std::optional<std::string> Tidy(std::string_view json, size_t depth);
}  // namespace ClientJson
