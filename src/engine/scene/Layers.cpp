/*
 * Numbers layer names by their place in one table shared by the whole program, filled from the
 * front without gaps.
 */
#include "engine/scene/Layers.h"

#include <array>
#include <stdexcept>

namespace {
std::array<std::string, 32> names{"Default"};
}

int32_t Layers::Index(std::string_view name) {
  for (size_t i = 0; i < names.size(); ++i) {
    // The first empty place means the name is new, as no later place can hold it.
    if (names[i].empty()) names[i] = name;
    if (names[i] == name) return int32_t(i);
  }
  throw std::length_error("more than 32 layers: " + std::string(name));
}

const std::string& Layers::Name(int32_t index) { return names.at(size_t(index)); }

uint32_t Layers::Mask(std::initializer_list<std::string_view> layers) {
  uint32_t mask = 0;
  for (std::string_view layer : layers) mask |= 1u << Index(layer);
  return mask;
}
