#pragma once

/// Smooth noise over the plane, from about 0 to 1, 0.5 in the mean; the same on every device.
float PerlinNoise(float x, float y);
