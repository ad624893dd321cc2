/*
 * Draws a hero's colour, icon, level and growth into a cell. The form that takes a user's model
 * passes on the hero the model holds at that moment. FollowAsync repeats this fill when the hero
 * changes, while growth rewrites only its own text.
 */
#include "ui/kit/icons/CharacterIconView.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "master/define/E_Localize.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> CharacterIconView::InitiailzeAsync(Ref<DataCharacterHero> data, bool showLevel, bool isWaitLoading) {
  SetFrameColor(data->Color());
  UIExtension::SetActive(_shadow, false);
  // Without an icon the level and growth texts aren't touched and keep what they showed before.
  if (!_icon) co_return;

  if (isWaitLoading) {
    // The texts are set after this wait, so a reused cell shows its former level until the icon
    // has loaded.
    co_await UIExtension::LoadIconAsync(_icon, data);
  } else {
    UIExtension::LoadIcon(_icon, data);
  }
  UpdateLevel(data->Level());
  Show(_levelRoot, showLevel);
  UpdateGrowLevel(data->GrowLevel());
}

Task<> CharacterIconView::InitiailzeAsync(Ref<UserCharacterModel> characterModel, bool showLevel) {
  return InitiailzeAsync(characterModel->DataCharacter(), showLevel);
}

Task<> CharacterIconView::FollowAsync(Ref<UserCharacterModel> characterModel) {
  auto show = [this, hero = Handle(characterModel)] { return InitiailzeAsync(Ref(hero.get()), false); };
  // Drops the events of the model followed before, which would otherwise go on redrawing this cell
  // with its hero.
  _following.Dispose();
  _following.Add(characterModel->OnChangeHero().Subscribe(this, show));
  _following.Add(characterModel->OnGrowLevelUp().Subscribe(
      this, [this](int32_t, int32_t growLevel) { UpdateGrowLevel(growLevel); }));
  return show();
}

void CharacterIconView::SetFrameColor(Color color) {
  for (auto& frame : _frames) frame->SetColor(color);
}

void CharacterIconView::UpdateLevel(int32_t level) { UIExtension::Set(_level, level); }

void CharacterIconView::UpdateGrowLevel(int32_t level) {
  // Level 0 hides the text, and level 3 reads "+3".
  UIExtension::SetActive(_growlevel, level >= 1);
  UIExtension::Set(_growlevel, Format("+{0}", level));
}

void CharacterIconView::ShowShadow() {
  UIExtension::Set(_shadow, E_Localize::ShadowVarkelForIcon);
  UIExtension::SetActive(_shadow, true);
}

// Holds only until the next update: UpdateGrowLevel with 1 or more shows the growth text again,
// also when it comes from a followed model.
void CharacterIconView::HideText() {
  HideLevel();
  UIExtension::SetActive(_growlevel, false);
}
