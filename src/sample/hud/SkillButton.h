#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "sample/skills/Skill.h"

/// Casts the skill on its node, which then needs time before it can be cast again: a shade over the button goes round.
class SkillButton : public Component {
public:
  bool IsReady() const { return _left <= 0; }

protected:
  void Awake() override;
  void Update() override;

private:
  void Cast();

  float _seconds = 8;
  float _left = 0;  // until it is ready
  Handle<Image> _shade;
  FIELDS(_seconds, _left, _shade)
};
