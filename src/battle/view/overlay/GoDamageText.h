#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

#pragma once

/// A number or word that pops up on the field. Its root stands on the place of the hit; the clip moves what is below.
class GoDamageText : public Component {
public:
  /// With `autofont` in the font of the player's language.
  void Initailze(std::string text, bool autofont);
  void SetColor(Color color) { _text->SetColor(color); }
  /// Texts of neighbouring lanes stand well apart, so that a burst of hits on one spot can be read.
  void SetLane(size_t lane);
  /// The clip has played.
  Observable<>& OnComplete() { return _subjectComplete; }

  FIELDS(_text, _lane, _animationClipPlayer)

private:
  Task<> PlayAsync();

  Handle<Text> _text;
  Handle<Node> _lane;
  Handle<AnimationClipPlayer> _animationClipPlayer;
  std::optional<Color> _originalColor;
  Subject<> _subjectComplete;

protected:
  void Awake() override { _originalColor = _text->GetColor(); }
};
