/*
 * Hands out random numbers from the device, or a repeatable sequence once `Repeat` has set a seed.
 * One mutex guards the choice and the draw.
 */
#include "engine/core/Entropy.h"

#include <mutex>
#include <random>

namespace {
std::mutex entropyMutex;
std::optional<std::mt19937> repeatedEntropy;
}  // namespace

uint32_t Entropy::Next() {
  std::lock_guard lock(entropyMutex);
  static std::random_device device;
  return repeatedEntropy ? uint32_t((*repeatedEntropy)()) : device();
}

std::string Entropy::Bytes(size_t count) {
  std::string bytes(count, '\0');
  // Each byte is the lowest eight bits of its own draw.
  for (char& byte : bytes) byte = char(Next());
  return bytes;
}

void Entropy::Repeat(std::optional<int32_t> seed) {
  std::lock_guard lock(entropyMutex);
  repeatedEntropy.reset();
  if (seed) repeatedEntropy.emplace(uint32_t(*seed));
}
