/*
 * A view of one user at a time, which offers its two places to press as a single stream of clicks.
 */
#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/CharacterIconView.h"

class UserCharacterModel;
class UserDataModel;

/// The player in the screen's corner: level, name, experience and the hero's face.
class UserInfoView : public Component {
public:
  Task<> InitializeAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> hero);
  Observable<>& OnClick() { return _subject; }

protected:
  void Awake() override;

private:
  // Sent by the button and the icon alike.
  Subject<> _subject;
  // Holds only the user's events; the click handlers from Awake stay when InitializeAsync runs
  // again.
  Subscriptions _dispose;

  Handle<Text> _level, _nick;
  Handle<Slider> _slider;
  Handle<CharacterIconView> _characterIconView;
  Handle<Button> _button;
  FIELDS(_level, _nick, _slider, _characterIconView, _button)
};
