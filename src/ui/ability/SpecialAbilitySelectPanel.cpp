/*
 * Deals a set of special abilities as cards and returns the one that is picked, with rerolls that
 * replace the whole set. `ShowAsync` stores its arguments first, because `Draw`, `GetRerollCount`
 * and `Reroll` work from those fields. Cards are made by `MakeCard` and dealt through the base
 * panel's `Deal`, both for the first set and after a reroll. How many rerolls are left is worked
 * out anew at each call from the hero's allowance, the panel's counter and the earlier picks.
 */
#include "ui/ability/SpecialAbilitySelectPanel.h"

#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/ui/InterfaceTweens.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/SeedRandom.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/AbilityWords.h"
#include "ui/kit/CopyBeside.h"
#include "ui/kit/OpenWindow.h"

Task<> SpecialAbilitySelectPanelItem::InitializeAsunc(Ref<UserEquipSkill> skill) {
  // A `UserEquipSkill` holds just an id and a value, so the display data is built from its master
  // row here. The skill itself goes along to `Fill`; the overload below has none and passes null.
  Fill(New<DataCharacterAbility>(EquipSkillMaster::Get(skill->SkillId), skill->SkillValue, 1, 0, 0, 1), skill);
  UIExtension::Set(_desc, WithAbilityValue(DisplayData()->DescDetailForRandomAbility(), *DisplayData()));
  co_return;
}

Task<> SpecialAbilitySelectPanelItem::InitializeAsync(Ref<DataCharacterAbility> skill) {
  Fill(skill, nullptr);
  UIExtension::Set(_desc, WithAbilityValue(skill->DescDetailForRandomAbility(), *skill));
  co_return;
}

Task<> SpecialAbilitySelectPanelItem::PlayAsync() {
  // The fade is started but not awaited, so this task is done before the card is fully visible.
  FadeTo(_canvasGroup, 1, 0.2f).On(Clock::Real);
  co_return;
}

void SpecialAbilitySelectPanel::Awake() {
  AbilityOfferPanel::Awake();
  ButtonClickEventHelper::OnClickEvent(_reroll).Subscribe(this, [this] { Reroll(); });
  ButtonClickEventHelper::OnClickEvent(_ability).Subscribe(
      this, [this] { return OpenWindow<AbilityInfoPopup>(_characterModel); });
}

Task<Ref<UserCharacterRandomAbility>> SpecialAbilitySelectPanel::ShowAsync(Ref<UserDataModel> userDataModel,
                                                                           Ref<UserCharacterModel> characterModel,
                                                                           int32_t index, Ref<SeedRandom> seed,
                                                                           Ref<RandomAbilityLevelTableMaster> m) {
  _userDataModel = userDataModel;
  _characterModel = characterModel;
  _index = index;
  _seed = seed;
  _row = m;
  // The limit of one reroll counts for each showing, so it starts afresh here.
  _hasRerolled = false;

  // Drawn before `Open`, so that the panel doesn't appear when there is nothing to offer.
  const Drawn drawn = Draw();
  if (!drawn || drawn.Count() == 0) co_return nullptr;

  Open();
  UIExtension::Set(_title, E_Localize::SpecialAbilitySelectTitle, characterModel->SelectSpecialAbilitySkills().Count());
  Deal(drawn);

  auto pick = co_await WaitForPickAsync();
  pick->Group = int32_t(E_RandomAbilityTableType::Special);
  co_return pick;
}

AbilityOfferPanel::Drawn SpecialAbilitySelectPanel::Draw() const {
  // The ids of the special abilities the hero already has go into the draw along with the deck.
  auto held =
      _characterModel->SelectSpecialAbilitySkills().Select([](auto& ability) { return ability->EquipSkillId(); });
  auto deck =
      New<DeckRandomAbililtyUseCase>(_userDataModel, _characterModel)->GetDeck(E_RandomAbilityTableType::Special);
  return EquipGenerateSystem::RandomAbility(deck, _row->EquipSkillTable, _row->Count, _seed->RandomForSeedIndex(),
                                            held);
}

Handle<AbilityCard> SpecialAbilitySelectPanel::MakeCard(const Ref<UserEquipSkill>& skill) {
  auto card = CopyBeside(_cardTemplate);
  card->InitializeAsunc(skill).Forget();
  return card;
}

int32_t SpecialAbilitySelectPanel::GetRerollCount() const {
  // With an allowance of 5, a counter of 1 and earlier picks that used 2 in all, 5 - 1 - 2 = 2 are
  // left. The result isn't held at 0, so callers test for more than 0 or less than 1.
  int32_t left = _characterModel->DataCharacter()->RerollCountSpecial() - _rerollCount;
  for (auto& pick : _characterModel->SelectSpecialAbilitySkillsForDTO()) left -= pick->RerollCount;
  return left;
}

void SpecialAbilitySelectPanel::ShowRerolls() {
  const bool isOnlyOne = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityRerollOnlyOne) == 1;
  // A hero without any allowance doesn't see the button at all; one who has used it up sees it
  // disabled.
  UIExtension::SetActive(_reroll, _characterModel->DataCharacter()->RerollCountSpecial() > 0);
  _reroll->SetInteractable(!IsBusy() && GetRerollCount() > 0 && !(isOnlyOne && _hasRerolled));
  UIExtension::Set(_txtRerollRemainCount, E_Localize::RerollRemainFormat, GetRerollCount());
}

void SpecialAbilitySelectPanel::Reroll() {
  if (IsBusy() || GetRerollCount() < 1) return;
  // Counted before anything else, so that the battle and the log both get the new total, and the
  // log the number left after this reroll.
  ++_rerollCount;
  // The panel can also run without a battle; then there is nobody to tell.
  if (auto battle = BattleManager::Instance()) battle->SendSpecialAbilityRerollCount(_index, _rerollCount);
  _hasRerolled = true;
  Deal(Draw());
  New<UserLogUseCase>()->Log(E_LogEvent::UseSpecialSkillReroll, {GetRerollCount(), _rerollCount});
}
