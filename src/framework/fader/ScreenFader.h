#pragma once
#include "engine/ui/CanvasGroup.h"
#include "framework/fader/IScreenFader.h"
#include "framework/fader/TipView.h"

/// Covers the screen with a dark ground, on the real clock. On it stand a tip and, for players who have come far, the
/// best of the ranking. It outlives the scene that it is made in.
class ScreenFader : public Component, public IScreenFader {
public:
  /// When the screen is covered already, it ends at once.
  Task<> FadeIn(std::optional<float> seconds = {}) override;
  Task<> FadeOut(std::optional<float> seconds = {}) override;
  void FadeInImmediate() override { FadeIn(0).Forget(); }
  void FadeOutImmediate() override { FadeOut(0).Forget(); }

  /// Once in 5 seconds at most, so that it can be read; see `TipView` for the occasions.
  void SetTip(const std::string& tipType);
  /// By the game's own enum of occasions, which the framework doesn't know.
  void SetTip(NamedEnum auto tipType) { SetTip(ToText(tipType)); }
  void HideTip() { _tipview->GetNode().SetActive(false); }
  FIELDS(_defaultDuration, _canvasGroup, _tipview, _rankerView)

protected:
  void Awake() override { GetNode().KeepAcrossScenes(); }

private:
  Task<> Fade(float alpha, std::optional<float> seconds);
  bool ShowsRankers() const;

  float _defaultDuration = 0.3f;
  Handle<CanvasGroup> _canvasGroup;
  Handle<TipView> _tipview;
  Handle<Node> _rankerView;
  double _tipTime = 0;
  bool _isFadeIn = false;
  int32_t _fades = 0;
};
