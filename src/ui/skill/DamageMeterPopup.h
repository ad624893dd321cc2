#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/ability/RandomAbilityView.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/SkillIconView.h"

class DataCharacterAbility;
class DataEquip;
class DataEquipWeapon;
class DataMainSkill;
class GoCharacterHero;

/// What one source has dealt, with a bar against the strongest.
class DamageMeterRow : public Component {
protected:
  void ShowDamage(int64_t damage, float sliderValue);

  Handle<Slider> _slider;
  Handle<Text> _damageText;
  FIELDS(_slider, _damageText)
};

class DamageMeterPopupItem : public DamageMeterRow {
public:
  Task<> InitializeAsync(Ref<DataMainSkill> data, int64_t damage, float sliderValue);

private:
  Handle<SkillIconView> _skillView;
  FIELDS(_skillView)
};

class DamageMeterPopupItemEquip : public DamageMeterRow {
public:
  /// `equip` may be null.
  Task<> InitializeAsync(Ref<DataEquip> equip, int64_t damage, float sliderValue);

private:
  Handle<EquipIconView> _view;
  FIELDS(_view)
};

/// An ability that was picked in this run, or that the hero is born with.
class DamageMeterPopupItemAbility : public DamageMeterRow {
public:
  Task<> InitializeAsync(Ref<DataCharacterAbility> ability, int64_t damage, float sliderValue);

private:
  Handle<RandomAbilityView> _view;
  FIELDS(_view)
};

/// What the weapon and each skill and ability had dealt when it was opened, the most first.
class DamageMeterPopup : public PopupBase {
public:
  /// 0 for the weapon, the key of a main skill or the id of another ability; and its damage.
  using Damages = std::vector<std::pair<int32_t, int64_t>>;

  /// Of the hero that the player controls in the running battle.
  static Task<> OpenForControlHero(bool showTip);

  /// On the idle stage it offers to start the hero's meters anew.
  Task<> ShowAsync(Handle<GoCharacterHero> hero, Ref<DataEquipWeapon> weapon, Damages list, bool showTip);
  /// With any text below the rows.
  Task<> ShowDebugAsync(Damages list, std::string desc);

private:
  Task<> ShowRowsAsync(Ref<DataEquip> weapon, Damages list);
  Task<> ResetAsync(Handle<GoCharacterHero> hero);

  Handle<DamageMeterPopupItem> _skillTemplate;
  Handle<DamageMeterPopupItemEquip> _weaponTemplate;
  Handle<DamageMeterPopupItemAbility> _abilityTemplate;
  Handle<ScrollView> _scroll;
  Handle<Text> _tip, _debugText;
  Handle<Button> _close, _reset;
  FIELDS(_skillTemplate, _weaponTemplate, _abilityTemplate, _scroll, _tip, _debugText, _close, _reset)
};
