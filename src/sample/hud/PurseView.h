#pragma once
#include "sample/hud/CountingNumber.h"

/// Shows the coins and gems that the player has.
class PurseView : public Component {
  Handle<CountingNumber> _coins, _gems;
  FIELDS(_coins, _gems)

protected:
  void Start() override;
};
