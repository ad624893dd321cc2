#pragma once
#include "engine/core/Palette.h"

/// Of a price or a number of tickets on dark ground.
inline Color PriceColor(bool canPay) { return canPay ? Palette::White : Palette::Find("Short").value(); }
