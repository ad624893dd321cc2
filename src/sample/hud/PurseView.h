#pragma once
#include "sample/hud/CountingNumber.h"

/// Shows what is in the purse.
class PurseView : public Component {
  Handle<CountingNumber> _coins, _gems;
  FIELDS(_coins, _gems)

protected:
  void Start() override;
};
