#pragma once
#include <cstdint>
#include <optional>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class Text;

/// Shows whether the player has enough for a price or a ticket on dark ground: what is short is red, and the button on
/// whose face it stands is grey. A touch still tells what is missing.
void MarkPrice(Text& price, bool canPay);
/// For the player who is signed in. It goes on following what that one holds: the next purchase may make any price too
/// high, and a reward may make it right.
void MarkPrice(Text& price, int32_t itemId, int64_t count);
/// The button alone, for a price that colours its own words.
void GreyButtonOf(const Component& price, bool canPay);

/// Stands beside the text of a price that is followed.
class PriceMark : public Component {
public:
  void Follow(int32_t itemId, int64_t count);
  void Stop() { _following.Dispose(); }

private:
  void Check(int32_t itemId, int64_t count);

  std::optional<bool> _canPay;  // as it is shown
  Subscription _following;
};
