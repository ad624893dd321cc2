#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/icons/PetIconView.h"

class DataCharacterPet;
class UserPetModel;

/// One slot for a pet; while it is locked, it offers itself for gems. Its piece is `PetSlot`.
class CharacterPetViewItem : public Component {
public:
  static int32_t UnlockPrice();

  // Null empties the slot.
  Task<> InitializeAsync(int32_t slot, Ref<UserPetModel> model, bool islock, bool isNew);
  Task<> InitializeAsync(int32_t slot, Ref<DataCharacterPet> equip);
  void Initialze(int32_t slot, bool islock);
  void SetEmpty(bool islock);
  void New(bool enable) { _new->SetActive(enable); }
  /// From now on it is no button.
  void OnlyShow() { _iconView->Button()->SetEnabled(false); }

  int32_t Slot() const { return _slot; }
  const Ref<UserPetModel>& UserData() const { return _userData; }
  const Ref<DataCharacterPet>& Data() const { return _data; }
  Observable<>& OnClick() { return _iconView->OnClick(); }
  Observable<>& OnClickUnlock() { return ButtonClickEventHelper::OnClickEvent(_unlock); }

private:
  int32_t _slot = 0;
  Ref<UserPetModel> _userData;
  Ref<DataCharacterPet> _data;
  Subscription _dispose;

  Handle<PetIconView> _iconView;
  Handle<Node> _new, _unlockRoot;
  Handle<Button> _unlock;
  Maybe<Text> _needUnlockGem;
  FIELDS(_iconView, _new, _unlock, _needUnlockGem, _unlockRoot)
};
