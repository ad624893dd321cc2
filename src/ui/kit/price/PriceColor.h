#pragma once
#include <cstdint>

#include "engine/core/Palette.h"

/// Of a price or a number of tickets on dark ground.
inline Color PriceColor(bool canPay) { return canPay ? Palette::White : Palette::Find("Short").value(); }
/// For the player who is signed in.
Color PriceColor(int32_t itemId, int64_t count);
