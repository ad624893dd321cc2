#pragma once

class Fonts;
class Painter;

/// A window of the game by direct calls to the painter, on a screen of 1080 × 1920 units: for tests, pictures and
/// benchmarks.
void DrawSampleWindow(Painter& painter, Fonts& fonts);
