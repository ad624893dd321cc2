#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

class DataCharacterAbility;
class DataEquip;

/// One ability of a piece. Its piece is `EquipAbilityRow`.
class AbilityViewItemAbility : public Component {
public:
  /// Ends when the flash of a new one has faded.
  Task<> InitializeAsync(int32_t index, Ref<DataCharacterAbility> ability, bool isNew, bool showSkillLock);
  /// In its group.
  int32_t Index() const { return _index; }
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }

  // Silent without their buttons.
  Observable<>& OnClick() { return _button ? ButtonClickEventHelper::OnClickEvent(_button) : _never; }
  Observable<>& OnLockClick() { return _lockButton ? ButtonClickEventHelper::OnClickEvent(_lockButton) : _never; }

  void Select(bool isSelected);
  void UpdateLock(bool isLock);

private:
  int32_t _index = 0;
  Ref<DataCharacterAbility> _ability;
  Subject<> _never;
  Handle<Text> _textUgui;
  Handle<Image> _new;
  Maybe<Image> _icon;
  Maybe<Button> _button, _lockButton;
  Maybe<Node> _lockMark, _unlockMark, _select, _changeMark;
  FIELDS(_textUgui, _new, _icon, _button, _lockButton, _lockMark, _unlockMark, _select, _changeMark)
};

/// Stands for an ability that is still to be rolled.
class AbilityViewItemRandom : public Component {
  Handle<Text> _staticText;
  FIELDS(_staticText)

public:
  Task<> InitializeAsync();
};

/// The main, sub and over abilities of a piece, as rows. Its piece is `EquipAbilities`.
class AbilityView : public Component {
public:
  using Row = Handle<AbilityViewItemAbility>;

  /// Which abilities it lists, and whether the locks of the over abilities can be turned.
  struct Groups {
    bool Main = false, Sub = false, Over = false, Locks = false;
  };
  /// With `isNew`, the rows flash one after the other. The latest call counts: one that still flashes ends without a
  /// word.
  Task<> InitializeAsync(Ref<DataEquip> equip, Groups groups, bool isNew = false);
  /// Adds a row for each ability that the piece of the latest call would roll.
  void SetDefaultRandomOption();
  const std::vector<Row>& ViewItems() const { return _abilityCaches; }
  /// The height that all rows need.
  float WholeHeight() const;

  Observable<>& OnClickOverAbility() { return _subjectClickOverAbility; }
  Observable<Row>& OnClickMainAbility() { return _subjectClickMainAbility; }
  /// The lock has been turned in the piece that it sends, which is still to be stored.
  Observable<Ref<DataEquip>>& OnClickOverAbilityLock() { return _subjectClickOverAbilityLock; }

protected:
  void Awake() override;

private:
  Row AddRow(const Row& model, Node& parent);
  Task<> AddMainAsync(Ref<DataEquip> equip, bool flashes, bool withOverSkills);
  Task<> AddSubAsync(Ref<DataEquip> equip, bool flashes);
  Task<> AddOverAsync(Ref<DataEquip> equip, bool showSkillLock);

  Ref<DataEquip> _data;
  std::vector<Row> _abilityCaches;
  Subject<> _subjectClickOverAbility;
  Subject<Row> _subjectClickMainAbility;
  Subject<Ref<DataEquip>> _subjectClickOverAbilityLock;

  Handle<ScrollView> _list;
  Handle<Node> _more;  // shows while there are rows below the list's window
  Handle<Node> _root, _mainRoot;
  Row _mainPrefabAbility, _prefabAbility, _overPrefabAbility;  // hidden, as is the next
  Handle<AbilityViewItemRandom> _prefabOptionRandom;
  FIELDS(_list, _more, _root, _mainRoot, _mainPrefabAbility, _prefabAbility, _overPrefabAbility, _prefabOptionRandom)
};
