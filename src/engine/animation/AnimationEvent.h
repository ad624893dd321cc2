#pragma once
#include <cstdint>
#include <string>

/// A moment of a clip at which a method of the animated object is called, with what it is told.
struct AnimationEvent {
  std::string Function;  ///< The method's name.
  float Time = 0;        ///< In seconds from the clip's start.
  int32_t Int = 0;
  float Float = 0;
  std::string Text;
};
