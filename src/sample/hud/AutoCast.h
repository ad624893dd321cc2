#pragma once
#include "framework/ui/ToggleButton.h"
#include "sample/hud/SkillButton.h"

/// While the toggle on its node is on, the skills cast themselves, one after the other.
class AutoCast : public Component {
  std::vector<Handle<SkillButton>> _skills;
  float _pause = 1.2f;  // seconds between two skills
  FIELDS(_skills, _pause)

protected:
  void Start() override;

private:
  void CastNext();
  size_t _next = 0;
};
