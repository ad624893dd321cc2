#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/ability/AbilityOfferPanel.h"

class SeedRandom;
class UserCharacterModel;
class UserDataModel;
struct RandomAbilityLevelTableMaster;

/// A special ability with its description. Its piece is `SpecialAbilityCard`.
class SpecialAbilitySelectPanelItem : public AbilityCard {
public:
  /// One that is on offer.
  Task<> InitializeAsunc(Ref<UserEquipSkill> skill);
  /// One that is only shown.
  Task<> InitializeAsync(Ref<DataCharacterAbility> skill);
  Task<> PlayAsync() override;

private:
  Handle<Text> _desc;
  FIELDS(_desc)
};

/// Offers special abilities, which have no levels. Its rerolls are free and few: the panel counts them over all its
/// picks.
class SpecialAbilitySelectPanel : public AbilityOfferPanel {
public:
  /// Each set of cards takes one number from `seed`. Answers null at once where there is nothing to offer.
  Task<Ref<UserCharacterRandomAbility>> ShowAsync(Ref<UserDataModel> userDataModel,
                                                  Ref<UserCharacterModel> characterModel, int32_t index,
                                                  Ref<SeedRandom> seed, Ref<RandomAbilityLevelTableMaster> m);
  /// Those that are left.
  int32_t GetRerollCount() const;

protected:
  void Awake() override;
  Handle<AbilityCard> MakeCard(const Ref<UserEquipSkill>& skill) override;
  void ShowRerolls() override;

private:
  Drawn Draw() const;
  void Reroll();

  Ref<UserDataModel> _userDataModel;
  Ref<UserCharacterModel> _characterModel;
  Ref<SeedRandom> _seed;
  Ref<RandomAbilityLevelTableMaster> _row;
  int32_t _index = 0;
  int32_t _rerollCount = 0;
  bool _hasRerolled = false;

  Handle<SpecialAbilitySelectPanelItem> _cardTemplate;
  Handle<Button> _ability, _reroll;
  Handle<Text> _title, _txtRerollRemainCount;
  FIELDS(_cardTemplate, _ability, _reroll, _title, _txtRerollRemainCount)
};
