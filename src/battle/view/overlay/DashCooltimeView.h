#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

class CharacterStatusHero;

/// A small clock beside a hero's gauge, which shows while a dash recharges.
class DashCooltimeView : public Component {
public:
  Task<> InitializeAsync(Ref<CharacterStatusHero> status);
  /// It lets go of the hero, too.
  void Hide();

private:
  void Show(int32_t missing, float progress);

  Subscription _following;
  int32_t _shownMissing = 0;

  Handle<Image> _fill;
  Handle<Text> _count;
  FIELDS(_fill, _count)
};
