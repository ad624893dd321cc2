#pragma once
#include "engine/ui/widgets/RawImage.h"

/// Shows the screen as it was at one moment: the world and all canvases below its own.
class ScreenSnapshot : public RawImage {
public:
  /// With the next drawing, when what lies below stands and nothing of this canvas does.
  void Capture() {
    _isWanted = true;
    Redraw();
  }
  void Draw(Painter& painter, const Inherited& inherited) override;

private:
  bool _isWanted = false;
};
