#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/ability/RandomAbilityView.h"
#include "ui/ability/SpecialAbilitySelectPanel.h"

class DataCharacterHero;
class UserCharacterModel;

/// Describes one ability.
class RandomAbilityInfoPopup : public PopupBase {
public:
  /// With `isDetail` it tells the numbers too. Null leaves the window empty.
  Task<> ShowAsync(Ref<DataCharacterAbility> ability, bool isDetail);

  /// From now on a tap on one of these abilities opens it.
  static void OpenFrom(RandomAbilityInventoryView& abilities, bool isDetail);

private:
  Handle<Text> _desc, _name, _property;
  Handle<RandomAbilityView> _view;
  FIELDS(_desc, _name, _property, _view)
};

/// What a hero has picked in this run, with its special abilities.
class AbilityInfoPopup : public PopupBase {
public:
  /// With a button to the hero's equipped skills.
  Task<> ShowAsync(Ref<UserCharacterModel> character);
  Task<> ShowAsync(Ref<DataCharacterHero> data, bool showLog);

private:
  Handle<RandomAbilityInventoryView> _randomAbilityView;
  Handle<SpecialAbilitySelectPanelItem> _specialTemplate;
  Handle<Text> _specialText;
  Handle<ScrollView> _specialScroll;
  Handle<Button> _info;
  FIELDS(_randomAbilityView, _specialTemplate, _specialText, _specialScroll, _info)
};

/// Tells which abilities an ascension has added to the offers.
class GetRandomAbilityPopup : public PopupBase {
public:
  /// Ids without a row are passed over.
  Task<> ShowAsync(List<int32_t> skills);

private:
  Handle<RandomAbilityView> _template;
  Handle<ScrollView> _scroll;
  Handle<Node> _singleInfoRoot;
  Handle<Text> _skillName, _skillDesc;
  FIELDS(_template, _scroll, _singleInfoRoot, _skillName, _skillDesc)
};
