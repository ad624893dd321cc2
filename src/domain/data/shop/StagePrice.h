#pragma once
#include <cstdint>

/// What so many coins of the first stage are at this one, in whole tens.
int32_t StagePrice(int32_t world, int32_t stageIndex, int32_t count);
