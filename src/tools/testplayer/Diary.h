#pragma once
#include <string>

/// Notes how the player of a play test gets on. It looks into the game, but has no say in what the player does.
class Diary : public Object {
public:
  /// Call it often: a battle that it hasn't seen isn't counted.
  void Look();
  /// "stage W-S, level L, K kills"
  std::string Summary() const;

private:
  Handle<Object> _watched;
  int32_t _world = 1, _stage = 1, _level = 1;
  int64_t _kills = 0;
};
