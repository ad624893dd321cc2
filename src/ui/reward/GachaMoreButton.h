/*
 * A button that keeps the shop entry it was filled with, so that its owner can read the entry back
 * when a click arrives.
 */
#pragma once
#include "domain/data/shop/DataShop.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

/// Offers another draw, for tickets where the player has enough, else for gems.
class GachaMoreButton : public Component {
public:
  Task<> InitializeAsync(Ref<DataShop> data, std::string title);
  // Holds what the last `InitializeAsync` was given.
  const Ref<DataShop>& Data() const { return _data; }
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  // The click sound is set once here, apart from what the button offers.
  void Awake() override { ButtonClickEventHelper::SetClickSound(_button); }

private:
  Ref<DataShop> _data;

  Handle<Image> _ground, _payIcon;
  Handle<Text> _gachaText, _gachaGem;
  Handle<Button> _button;
  FIELDS(_ground, _payIcon, _gachaText, _gachaGem, _button)
};
