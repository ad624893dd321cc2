#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "engine/ui/widgets/Button.h"
#include "ui/hero/CharacterView.h"
#include "ui/hero/select/CharacterGetPopup.h"

enum class E_EquipSlot : int32_t;
class UserCharacterModel;
class UserDataModel;

/// One hero of the player's in a scene of its own, from where its equipment is looked at or chosen.
class ScCharacterPresenter : public ScenePresenterBase {
public:
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(uint32_t characterUid);

private:
  Task<> OpenSlotAsync(E_EquipSlot slot, bool isEmpty);

  Ref<UserCharacterModel> _hero;
  Ref<UserDataModel> _user;

  Handle<CharacterView> _view;
  FIELDS(_view)
};

/// A hero's figure over the whole screen, until a touch leads back.
class ScCharacterEvolutionAnimationPresenter : public ScenePresenterBase {
  Handle<Button> _touchButton;
  Handle<ScCharacterEvolutionAnimationView> _view;
  FIELDS(_touchButton, _view)

public:
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(uint32_t uid);
  Task<> FinishOpenAsync() override;
};
