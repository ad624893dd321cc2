#pragma once
#include <vector>

#include "engine/core/Color.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/IconView.h"

class DataCharacterHero;
class UserCharacterModel;

/// A hero on the ground of its colour. Its piece is `HeroCell`.
class CharacterIconView : public IconView {
  std::vector<Handle<Image>> _frames;
  Maybe<Text> _level, _shadow, _growlevel;
  Maybe<Node> _levelRoot;
  FIELDS(_frames, _level, _shadow, _levelRoot, _growlevel)

public:
  Task<> InitiailzeAsync(Ref<DataCharacterHero> data, bool showLevel = true, bool isWaitLoading = false);
  Task<> InitiailzeAsync(Ref<UserCharacterModel> characterModel, bool showLevel = true);
  /// Without a level; it goes on as the player changes and grows the hero.
  Task<> FollowAsync(Ref<UserCharacterModel> characterModel);
  void SetFrameColor(Color color);
  void UpdateLevel(int32_t level);
  void UpdateGrowLevel(int32_t level);
  /// Marks the hero as a shadow, until the cell is filled again.
  void ShowShadow();
  void HideLevel() { Show(_levelRoot, false); }
  void HideText();

private:
  Subscriptions _following;
};
