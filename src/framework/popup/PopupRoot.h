#pragma once
#include "engine/ui/Canvas.h"
#include "framework/popup/ScreenSnapshot.h"

/// The canvas of all windows, over the screens of the game. It lives as long as the program.
class PopupRoot : public Component {
public:
  /// Hidden without being deactivated, so that windows can be made ready on it.
  Canvas& GetCanvas() const { return *_canvas; }
  /// Where the frames stand, the later ones on top.
  Box& ContentsRoot() const { return *_contentsRoot; }
  ScreenSnapshot& Snap() const { return *_snap; }
  FIELDS(_canvas, _contentsRoot, _snap)

private:
  Handle<Canvas> _canvas;
  Handle<Box> _contentsRoot;
  Handle<ScreenSnapshot> _snap;
};
