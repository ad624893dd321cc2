/*
 * Shows one skill in either of two ways. With the player's model it offers levelling, reset,
 * awakening and equipping, and answers whether the skill changed and what the player wishes;
 * equipping itself is left to the caller. With plain data it only describes the skill. The actions
 * share `_skill` and `_isUpdated`: level-up and reset change the model, call Store and refresh
 * through UpdateView, while awakening is left to its own window. Once `_skill` is null the window
 * has its answer, so the actions test it before they start.
 */
#include "ui/skill/SkillDetailPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Lines.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/skill/SkillAwakenConfirmPopup.h"

Task<SkillDetailPopup::Answer> SkillDetailPopup::ShowAsync(Ref<UserMainSkillModel> skill) {
  _skill = skill;
  // The hero's bonus levels are put on before UpdateView, which shows them beside the level.
  if (skill->Level() > 0) {
    auto& hero = *PlaySession::CurrentHero()->DataCharacter();
    skill->AddLevelByHeroSkill(hero.GetMainSkillLevelByHeroSkill(skill->Id()));
  }
  UpdateView();
  OfferButtons();

  co_await PopupBase::ShowAsync();
  const int32_t way = co_await WaitInputAsync();
  // Closing gives -1, which is raised to 0, while the equip and unequip buttons give their own
  // Wish values.
  const Answer answer{_isUpdated, Wish(std::max(0, way))};
  _skill = nullptr;  // nothing changes it once the answer stands
  co_await HideAsync();
  co_return answer;
}

// `_skill` is never set on this path, and the buttons that need it get no subscriptions. The
// player's own model is looked up just to decide whether to show the tip about learning.
Task<> SkillDetailPopup::ShowAsync(Ref<DataMainSkill> skill) {
  _haveRoot->SetActive(false);
  const auto own = New<UserMainSkillUseCase>()->GetModel(skill->Id());
  _learnTip->SetActive(!own || own->Level() < 1);
  _upgradeTip->SetActive(false);
  UIExtension::SetActive(_reset, false);
  UIExtension::SetActive(_skillLevelText, false);
  co_await _iconView->InitializeAsync(skill);
  Describe(*skill);
  ShowAllFacts();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void SkillDetailPopup::OfferButtons() {
  const bool isEquipped =
      UserMainSkillUseCase::IsEquipMainSkill(*PlaySession::CurrentUser(), *PlaySession::CurrentHero(), *_skill);
  // A skill still at level 0 counts as owned if it can be awakened.
  const bool isOwned = _skill->Level() > 0 || _skill->CanAwakening();
  _haveRoot->SetActive(isOwned);
  _learnTip->SetActive(!isOwned);
  _upgradeTip->SetActive(isOwned && _skill->Data()->SlotType() != E_MainSkillSlot::Support);
  if (!isOwned) ShowAllFacts();
  UIExtension::SetActive(_equip, !isEquipped);
  UIExtension::SetActive(_unEquip, isEquipped);
  // Decided once at opening: a skill without levels, or without a price for its next one, shows no
  // button. Later changes merely switch it on and off in UpdateView.
  UIExtension::SetActive(_levelup, _skill->Master()->MaxLevel > 0 && Price());

  ButtonClickEventHelper::OnClickEvent(_levelup).Subscribe(this, [this]() -> Task<> {
    // The order matters, since Price reads `_skill`. A click during a repeating hold is ignored,
    // so that it doesn't buy a further level on top.
    if (_skill && !_hold.IsRepeating() && !Shortage::Stops(Price()->PayItems())) co_await LevelUpAsync();
  });
  const float pause = GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipLevelUpFastIntervalTime);
  // Answers whether the level rose during the call itself. The task isn't awaited, so a level-up
  // still waiting for its payment counts as no rise.
  _hold.Follow(*_levelupTouch, this, pause, [this] {
    const int32_t level = _skill ? _skill->Level() : 0;
    LevelUpAsync().Forget();
    return _skill && _skill->Level() > level;
  });
  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return ResetAsync(); });
  ButtonClickEventHelper::OnClickEvent(_awakeButton).Subscribe(this, [this] { return AwakenAsync(); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_equip).First(), int32_t(Wish::Equip));
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_unEquip).First(), int32_t(Wish::UnEquip));
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_closeButton, "se_close").First(), -1);
}

void SkillDetailPopup::ShowAllFacts() {
  constexpr float most = 900;
  UIExtension::FitHeight(*_facts, most);
}

void SkillDetailPopup::UpdateView() {
  // Actions call this after a wait, by which time the answer may have been given and `_skill`
  // cleared.
  if (!_skill) return;
  const int32_t level = _skill->Level(), bonus = _skill->Data()->AddLevelByHeroSkill();
  _iconView->InitializeAsync(_skill).Forget();
  Describe(*_skill->Data());
  UIExtension::SetActive(_skillLevelText, _skill->Master()->MaxLevel > 0);
  UIExtension::Set(_skillLevelText,
                   bonus < 1 ? E_Localize::MainSkillLevelFormat : E_Localize::MainSkillLevelFormatWithAddLevel, level,
                   _skill->MaxLevel(), bonus);

  if (auto price = Price()) {
    CurrencyView::ShowAbove(*this, price);
    _payView->InitializeAsync(PlaySession::CurrentUser(), price).Forget();
  }
  // Level 1 has nothing to reset.
  UIExtension::SetActive(_reset, level > 1);
  _newMark->SetActive(_skill->CanAwakening() && _skill->AwakenLevel() > 0);  // as in the list, which has led here
  // LevelUpAsync also reads this state as its own guard, so it must be set again after each change
  // of level.
  _levelup->SetInteractable(level > 0 && !_skill->IsMaxLevel());
  _equip->SetInteractable(level > 0);
}

void SkillDetailPopup::Describe(const DataMainSkill& skill) {
  UIExtension::Set(_titleText, skill.Name());
  UIExtension::Set(_abilityText, skill.Desc());
  UIExtension::SetOrHide(_propertyText, skill.Ability()->TextProperties());
  std::string passives;
  for (auto& passive : skill.HaveSkills()) AddLine(passives, passive->DescResultForMainSkill());
  UIExtension::Set(_passiveText, passives);
  _passiveRoot->SetActive(!passives.empty());
}

// The price of the next level: a skill at level 4 asks for the entry of level 5. It can be null,
// so callers test it or rely on the button being off.
Ref<DataPay> SkillDetailPopup::Price() const {
  return New<DataPayGroup>(_skill->Master()->LevelUpTable)->GetLevel(_skill->Level() + 1);
}

// Call this after changing the model. It stores the new state and makes the answer report a
// change.
void SkillDetailPopup::Store() {
  New<UserMainSkillUseCase>()->Update(_skill);
  _isUpdated = true;
}

Task<> SkillDetailPopup::LevelUpAsync() {
  if (!_skill || !_levelup->IsInteractable()) co_return;  // a hold asks also where the button is off
  // Taken before the level rises, because the log below needs what was paid and Price would by
  // then give the cost of the following level.
  const auto price = Price();
  auto pay = New<PayUseCase>(PlaySession::CurrentUser(), false);
  // Nothing has been changed yet, so a payment that fails leaves the skill as it was.
  if (!co_await pay->PayAsync(price)) co_return;

  _skill->LevelUp();
  Store();
  New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseSkillLevelUp, price, _skill->Id(),
                                      {_skill->Level(), _skill->Id()});
  if (auto battle = BattleManager::Instance()) battle->SendSkillUpgrade(_skill->Level());
  App::Sound()->PlaySe("se_upgrade");
  UpdateView();
  _fxLevelUp->Play();

  // Equipping closes the window, so it is held back until the save is through. The handle is
  // copied because the popup may be gone after the wait. Switching it on again is right without a
  // check, as the level is now above 0.
  const Handle<Button> equip = _equip;
  equip->SetInteractable(false);
  co_await IBattleProgress::Current().SaveInPassing();
  if (equip) equip->SetInteractable(true);
}

Task<> SkillDetailPopup::ResetAsync() {
  // The flag keeps a second press from asking or paying again while the first is still under way.
  if (!_skill || _isResetting) co_return;
  const FlagScope resetting(_isResetting);
  const Handle<SkillDetailPopup> self = this;

  const int32_t gems = GlobalConfigMaster::GetInt(E_GlobalConfig::ResetSkillLevelGem);
  // A lack of gems is found before the question, so the player isn't asked about something that
  // can't be paid.
  if (Shortage::StopsGems(gems)) co_return;
  const bool agrees =
      co_await PopupExtension::ShowYesNoText(App::Popup(), Format(Localize::Get(E_Localize::AskResetSkillLevel), gems));
  // While the question was open the window may have gone, or its answer may have been given. Gems
  // are taken only after this test.
  if (!agrees || !self || !_skill) co_return;
  auto user = PlaySession::CurrentUser();
  // A configured price of 0 skips the payment altogether.
  if (gems > 0 && !co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, gems)) co_return;

  // Worked out while the skill still has its levels, since ResetLevel takes them away.
  const auto refund = _skill->GetUsedItem();
  New<RewardUseCase>(user, PlaySession::CurrentHero())->Apply(refund);
  _skill->ResetLevel();
  Store();
  New<UserLogUseCase>()->GetItem(E_LogEvent::SkillLevelReset, refund);
  if (self) UpdateView();
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), refund,
                                                     Localize::Get(E_Localize::ResetSkillLevelComplete), true);
}

Task<> SkillDetailPopup::AwakenAsync() {
  if (!_skill) co_return;
  const Handle<SkillDetailPopup> self = this;
  // The other window stores and logs the awakening itself, so here it is enough to note the change
  // for the answer.
  if (co_await OpenWindow<SkillAwakenConfirmPopup>(_skill)) self->_isUpdated = true;
  self->UpdateView();
}
