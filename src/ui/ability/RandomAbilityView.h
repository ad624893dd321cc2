#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "ui/kit/RowCopies.h"

enum class E_RandomAbilitySlot : int32_t;
class DataCharacterAbility;

/// An ability of this run on the colour of its kind, with a pip for each level; or an empty slot. Its piece is
/// `AbilitySlot`.
class RandomAbilityView : public Component {
public:
  Task<> InitializeAsync(Ref<DataCharacterAbility> ability, int32_t level, bool showLevel);
  /// An empty slot. `Data` stays what it was.
  Task<> InitializeAsync(E_RandomAbilitySlot randomAbiltyType);

  const Ref<DataCharacterAbility>& Data() const { return _data; }
  int32_t Level() const { return _level; }
  Observable<>& OnClick() { return _button->OnClick(); }  ///< Without a sound.

private:
  void ShowSlot(E_RandomAbilitySlot kind, bool isEmpty);

  Ref<DataCharacterAbility> _data;
  int32_t _level = 0;
  RowCopies<Image> _pips, _emptyPips;

  Maybe<Image> _frame;
  Handle<Image> _icon;
  Maybe<Image> _levelPipTemplate, _levelEmptyTemplate;
  Maybe<Node> _levelRoot, _empty, _iconRoot;
  Handle<Button> _button;
  FIELDS(_frame, _icon, _levelPipTemplate, _levelRoot, _levelEmptyTemplate, _empty, _iconRoot, _button)
};
