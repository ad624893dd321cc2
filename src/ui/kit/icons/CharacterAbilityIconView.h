#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/ui/widgets/Image.h"
#include "ui/kit/icons/IconView.h"

class DataCharacterAbility;

/// An ability on the ground of its slot's colour, darkened unless it is chosen. Once filled it shows itself again a
/// frame after anybody has hidden it: hide a node around it instead. Its piece is `AbilityCell`.
class CharacterAbilityIconView : public IconView {
public:
  Task<> InitiailzeAsync(Ref<DataCharacterAbility> data, bool isSelect);
  void BlackMask(bool enable) { Show(_blackMask, enable); }
  const Ref<DataCharacterAbility>& Data() const { return _data; }

private:
  Ref<DataCharacterAbility> _data;
  Subscription _dispose;

  Maybe<Image> _frame;
  Maybe<Node> _blackMask;
  FIELDS(_frame, _blackMask)
};
