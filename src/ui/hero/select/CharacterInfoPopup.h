#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/rune/EquipRuneSlotView.h"
#include "ui/hero/CharacterView.h"

class DataCharacterHero;

/// Anybody's hero, to look at: an opponent of the league, a member of a raid.
class CharacterInfoPopup : public PopupBase {
  Handle<CharacterView> _view;
  Handle<EquipRuneSlotView> _runeView;
  Handle<Button> _abilityButton;
  FIELDS(_view, _runeView, _abilityButton)

public:
  Task<> ShowAsync(Ref<DataCharacterHero> data);
};
