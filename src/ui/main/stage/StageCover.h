#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/fader/TipView.h"

enum class E_TipType : int32_t;

/// Hides the screen while the stage is changed: a dark cover that may show a tip, and an iris for whole scenes.
class StageCover : public Component {
public:
  Task<> FadeIn(bool showTip, E_TipType tip);
  Task<> FadeOut();
  /// The iris opens about this pixel.
  Task<> Open(Vec3 pixel);
  /// It stays closed.
  Task<> Close(Vec3 pixel);

private:
  /// False where another fade has taken over.
  Task<bool> Fade(float alpha);

  Handle<CanvasGroup> _fadeInForStageMove;
  Handle<TipView> _tipview;
  Handle<Node> _unmask, _unmaskRoot;
  FIELDS(_fadeInForStageMove, _tipview, _unmask, _unmaskRoot)
};
