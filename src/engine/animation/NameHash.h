#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// A name of a controller's parameter, state or layer as a number. Whoever uses one often makes it once; the functions
/// that ask for one take plain texts as well.
struct NameHash {
  int32_t Value = 0;

  constexpr NameHash() = default;
  constexpr NameHash(int32_t value) : Value(value) {}
  constexpr NameHash(const char* name) : NameHash(std::string_view(name)) {}
  NameHash(const std::string& name) : NameHash(std::string_view(name)) {}
  constexpr NameHash(std::string_view name) {
    uint32_t hash = 2166136261u;  // FNV-1a
    for (char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    Value = int32_t(hash);
  }

  constexpr operator int32_t() const { return Value; }
};
