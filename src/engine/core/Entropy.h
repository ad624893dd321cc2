#pragma once
#include <cstdint>
#include <optional>
#include <string>

/// Where seeds and ids come from, on any thread: the device's randomness, or in a seeded run a sequence that repeats.
/// Keys and tokens never come from here, but from `Ciphers::RandomBytes`.
namespace Entropy {
uint32_t Next();
std::string Bytes(size_t count);
/// Without a seed the device gives them again.
void Repeat(std::optional<int32_t> seed);
}  // namespace Entropy
