#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/ability/AbilityOfferPanel.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/kit/RowCopies.h"

enum class E_RandomAbilityTableType : int32_t;
class SeedRandom;
class UserCharacterModel;
class UserDataModel;
struct RandomAbilityLevelTableMaster;
struct UserAbilityRerolls;

/// A card in the colour of its kind, with what the ability does and a pip for each level that it has.
class RandomAbilitySelectPanelItem : public AbilityCard {
public:
  /// `hasCount` levels are held already.
  Task<> InitializeAsunc(Ref<UserEquipSkill> skill, Ref<UserEquipSkill> displaySkill, int32_t hasCount);
  Task<> PlayAsync() override;
  /// The pip of the level that the pick would give.
  void StartBlinkAnimation();

private:
  RowCopies<Image> _cacheLevels, _cacheEmptyLevels;
  Handle<AnimationClipPlayer> _animation;
  std::vector<Handle<Image>> _frames;
  Handle<Text> _effect;
  Handle<Image> _levelPipTemplate, _emptyLevelTemplate;
  FIELDS(_animation, _frames, _effect, _levelPipTemplate, _emptyLevelTemplate)
};

/// Offers the hero a few abilities, and others in their place: for free as far as its allowance goes, then for gems.
class RandomAbilitySelectPanel : public AbilityOfferPanel {
public:
  /// Each set of cards takes one number from `seed`. `index` counts the picks of the run. The hero keeps the rerolls of
  /// an offer that is left open.
  /// Answers the pick without its group, or null at once where there is nothing to offer.
  Task<Ref<UserCharacterRandomAbility>> ShowAsync(E_RandomAbilityTableType group, Ref<UserDataModel> userDataModel,
                                                  Ref<UserCharacterModel> characterModel, int32_t index,
                                                  Ref<SeedRandom> seed, Ref<RandomAbilityLevelTableMaster> m);

  /// The free ones that are left in this run.
  int32_t GetRerollCount() const;
  bool CanRerollCount() const { return GetRerollCount() > 0; }

  /// A whole family stands for its next level; one level for itself.
  static Ref<UserEquipSkill> ConvertSkill(const UserCharacterModel& characterModel, const Ref<UserEquipSkill>& skill);
  /// The levels that count as held.
  static int32_t GetSkillCount(const UserCharacterModel& characterModel, const UserEquipSkill& skill);

protected:
  void Awake() override;
  Handle<AbilityCard> MakeCard(const Ref<UserEquipSkill>& skill) override;
  void OnMarked(const AbilityCard& card) override { UpdateDesc(*card.DisplayData()); }
  void OnRevealed() override;
  void ShowRerolls() override;

private:
  Drawn RandomAbility();
  void DealAnew(const Drawn& drawn);
  void UpdateDesc(const DataCharacterAbility& skill);
  Task<> RerollForFreeAsync();
  Task<> RerollForGemsAsync();
  int32_t RerollPrice() const;
  Ref<UserAbilityRerolls> Rerolls() const;

  Ref<UserDataModel> _userDataModel;
  Ref<UserCharacterModel> _characterModel;
  Ref<SeedRandom> _seed;
  Ref<RandomAbilityLevelTableMaster> _row;
  List<int32_t> _refused;
  bool _hasOthers = false;  // than the cards that lie there
  int32_t _group = 0, _index = 0;

  Handle<RandomAbilitySelectPanelItem> _cardTemplate;
  Handle<Button> _rerollGem, _rerollButtonCount;
  Handle<Node> _descRoot;
  Handle<Text> _desc, _title, _skillName, _skillProperty, _expLevel;
  Handle<Text> _txtRerollGemPrice, _txtRerollRemainCount, _txtRerollTip;
  Handle<Text> _txtWaiting;  // how many picks come after this one
  Handle<RandomAbilityInventoryView> _randomAbilityInventoryView;
  FIELDS(_cardTemplate, _rerollGem, _rerollButtonCount, _descRoot, _desc, _title, _skillName, _skillProperty, _expLevel,
         _txtRerollGemPrice, _txtRerollRemainCount, _txtRerollTip, _txtWaiting, _randomAbilityInventoryView)
};
