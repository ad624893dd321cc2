#pragma once
#include <cstdint>

/// The most coins that the purse holds: far more than the game pays in years, so nothing is ever lost.
int64_t CoinCap();
