#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// The player's coins and gems above a panel, which covers those of the main screen. Its piece is `HeldMoney`.
class HeldMoneyView : public Component {
  Subscriptions _following;
  Handle<Text> _coins, _gems;
  FIELDS(_coins, _gems)

protected:
  void OnEnable() override;
  void OnDisable() override { _following.Dispose(); }
};
