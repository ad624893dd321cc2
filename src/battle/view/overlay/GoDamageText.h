#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Color.h"
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// A number or word that pops up on the field, the smaller the longer it is. Its root stands on the place of the hit;
/// the clip moves what is below.
class GoDamageText : public Component {
public:
  /// With `autofont` in the font of the player's language.
  void Initailze(std::string text, bool autofont);
  /// While it shows.
  void Rewrite(std::string text);
  void SetColor(Color color) { _text->SetColor(color); }
  /// Beside the place of the hit, by pixels.
  void StandAside(Vec2 offset);
  /// About what it covers now, in pixels.
  Rect Area() const;
  /// The clip has played.
  Observable<>& OnComplete() { return _subjectComplete; }

  FIELDS(_text, _lane, _animationClipPlayer)

private:
  Task<> PlayAsync();
  void Fit();

  Handle<Text> _text;
  Handle<Node> _lane;
  Handle<AnimationClipPlayer> _animationClipPlayer;
  std::optional<Color> _originalColor;
  bool _isWord = false;
  Subject<> _subjectComplete;

protected:
  void Awake() override { _originalColor = _text->GetColor(); }
};
