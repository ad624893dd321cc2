#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/JsonValue.h"

/// The rules by which a realtime database sees JSON: a value is a leaf or has children under text keys, and what is
/// empty doesn't exist. Databases hand out maps with keys like "0", "1", "2" as lists; here both are children.
namespace DatabaseTree {
/// The names of a path; empty ones, as in "/a//b", don't count.
std::vector<std::string_view> Split(std::string_view path);
std::string Join(std::string_view path, std::string_view child);
/// Whether a change at one of them is seen at the other.
bool Overlap(std::string_view path, std::string_view other);

/// Whole numbers first, by size, then texts.
bool IsKeyBefore(std::string_view key, std::string_view other);
/// Nothing, false, true, numbers, texts, whatever has children; 0 where neither comes first.
int Compare(const JsonValue& value, const JsonValue& other);

const JsonValue& At(const JsonValue& root, std::string_view path);
/// Replaces what stands at the path. Null removes it, with all parents that are left without children.
void Put(JsonValue& root, std::string_view path, JsonValue value);

/// The children as members, those of a list under its indices. A leaf has none.
JsonValue::Members TakeChildren(JsonValue value);
}  // namespace DatabaseTree
