#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/RowCopies.h"

class DataHeroAbility;

class CharacterLevelAbilityViewItem : public Component {
  Handle<Node> _self, _all;  // whom the ability serves
  Handle<Text> _desc;
  Maybe<Node> _lockRoot;
  Maybe<Text> _unlockLevel;
  FIELDS(_self, _all, _desc, _lockRoot, _unlockLevel)

public:
  Task<> InitializeAsync(Ref<DataHeroAbility> ability);
};

/// What the levels of a hero or a pet have opened, and what they will open. Its piece is `LevelAbilities`.
class CharacterLevelAbilityView : public Component {
  RowCopies<CharacterLevelAbilityViewItem> _caches;
  Handle<CharacterLevelAbilityViewItem> _prefab;
  FIELDS(_prefab)

public:
  /// It is filled when the call returns.
  Task<> InitializeAsync(List<Ref<DataHeroAbility>> abilities);
};
