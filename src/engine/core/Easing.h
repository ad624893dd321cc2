#pragma once
#include "engine/core/Enum.h"

ENUM(Easing, OutQuad, Linear, InQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InSine,
     OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack, InElastic, OutElastic, InBounce,
     OutBounce, InOutBounce)

/// How far a movement is at the part `t` (0 to 1) of its time. Some kinds overshoot.
float Ease(Easing easing, float t);
