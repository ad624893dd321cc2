#pragma once
#include "framework/GameServices.h"

/// What the framework's windows and buttons need of the sample world.
class SampleServices : public GameServices {
public:
  std::string Text(std::string_view key, std::string_view absent) const override;
  void PlaySound(std::string_view name) const override;
};
