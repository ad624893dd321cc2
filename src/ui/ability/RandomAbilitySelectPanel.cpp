/*
 * Deals a hero ability cards drawn by seed, and deals others when a reroll is made for free or for
 * gems. ShowAsync first repeats the draws of rerolls already made on the open offer, then deals
 * and waits for the pick. RandomAbility is the one place that draws; it also remembers what was
 * refused and whether other cards are left. The reroll counts live in the hero's model, where each
 * recorded reroll must match one draw, or a reopened offer would show different cards.
 */
#include "ui/ability/RandomAbilitySelectPanel.h"

#include "base/App.h"
#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Easing.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/widgets/Graphic.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/DisposeObject.h"
#include "framework/util/SeedRandom.h"
#include "master/PopupExtension.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/SkillEnums.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/ability/AbilityWords.h"
#include "ui/kit/CopyBeside.h"

namespace {

constexpr int32_t familySize = DataCharacterAbility::FamilySize;

// The cap for one offer, free and paid rerolls together: both handlers hold Rerolls()->Count()
// against it.
int32_t RerollLimit() { return GlobalConfigMaster::GetInt(E_GlobalConfig::LimitRerollCount); }

Task<> TellRerollLimit() {
  return PopupExtension::ShowOkText(App::Popup(),
                                    Format(Localize::Get(E_Localize::CantRerollByLimitCount), RerollLimit()));
}

std::string OfferTitle(E_RandomAbilityTableType group, int32_t index) {
  // Other groups have a title of their own, found by the group's name; only the default one tells
  // the first pick, index 0, from later ones.
  if (group != E_RandomAbilityTableType::Default) {
    return Localize::Get("RandomAbilitySelectTitleGroup_" + std::string(ToText(group)));
  }
  return Localize::Get(index < 1 ? E_Localize::RandomAbilitySelectTitleStart : E_Localize::RandomAbilitySelectTitle);
}

}  // namespace

Task<> RandomAbilitySelectPanelItem::InitializeAsunc(Ref<UserEquipSkill> skill, Ref<UserEquipSkill> displaySkill,
                                                     int32_t hasCount) {
  auto row = EquipSkillMaster::Get(displaySkill->SkillId);
  // The face shows the level that the pick would give, while the offered skill itself goes along
  // unchanged beside it.
  Fill(New<DataCharacterAbility>(row, displaySkill->SkillValue, 1, 0, 0, 1), skill);
  UIExtension::Set(_effect, OfferedAbilityDesc(*DisplayData()));
  for (auto& frame : _frames)
    frame->SetColor(RandomAbilityTypeColorTable::Get()[E_RandomAbilitySlot(row->RandomAbilityType)]);
  // With a MaxLevel of 5 and 2 levels held there are 5 empty pips and 3 full ones, the last for
  // the level on offer. At 5 held the lower bound keeps it at 5. A negative MaxLevel is raised to
  // 0, as the cast to size_t would make it huge.
  const int32_t levels = std::max(0, row->MaxLevel);
  _cacheEmptyLevels.Resize(_emptyLevelTemplate, size_t(levels));
  _cacheLevels.Resize(_levelPipTemplate, size_t(std::min(levels, hasCount + 1)));
  co_return;
}

Task<> RandomAbilitySelectPanelItem::PlayAsync() {
  // The fade isn't awaited and runs along with the spin. Both go by real time, so they don't
  // depend on the speed of the game's clock.
  FadeTo(_canvasGroup, 1, 0.1f).On(Clock::Real);
  App::Sound()->PlaySe("se_wheel_spin");
  _animation->SetNormalizedTime(0);
  co_await Tween(this, 1, [this](float time) { _animation->SetNormalizedTime(time); })
      .Ease(Easing::Linear)
      .On(Clock::Real);
  App::Sound()->PlaySe("se_wheel_spin_complete");
}

void RandomAbilitySelectPanelItem::StartBlinkAnimation() {
  // An ability without levels has no pip, and back() on an empty row would be undefined.
  if (_cacheLevels.Shown().empty()) return;
  FadeTo(Handle<Graphic>(_cacheLevels.Shown().back()), 0, 0.2f).Loop(-1, true).On(Clock::Real);
}

void RandomAbilitySelectPanel::Awake() {
  AbilityOfferPanel::Awake();
  ButtonClickEventHelper::OnClickEvent(_rerollGem).Subscribe(this, [this] { return RerollForGemsAsync(); });
  ButtonClickEventHelper::OnClickEvent(_rerollButtonCount).Subscribe(this, [this] { return RerollForFreeAsync(); });
  RandomAbilityInfoPopup::OpenFrom(*_randomAbilityInventoryView, false);
}

Task<Ref<UserCharacterRandomAbility>> RandomAbilitySelectPanel::ShowAsync(E_RandomAbilityTableType group,
                                                                          Ref<UserDataModel> userDataModel,
                                                                          Ref<UserCharacterModel> characterModel,
                                                                          int32_t index, Ref<SeedRandom> seed,
                                                                          Ref<RandomAbilityLevelTableMaster> m) {
  _userDataModel = userDataModel;
  _characterModel = characterModel;
  _group = int32_t(group);
  _index = index;
  _seed = seed;
  _row = m;

  // Refusals belong to one offer. They start empty, and the draws repeated below build them up
  // again as they were.
  _refused.Clear();
  // After 2 rerolls this draws twice, which takes the same numbers from the seed and refuses the
  // same cards, so that the third draw gives the offer that was left.
  for (int32_t reroll = 0; reroll < Rerolls()->Count(); ++reroll) RandomAbility();  // before the offer was left open
  const Drawn drawn = RandomAbility();
  // Nothing has been opened yet, so an empty draw ends without the panel appearing.
  if (drawn.empty()) co_return nullptr;

  Open();
  UIExtension::Set(_expLevel, characterModel->Level());
  UIExtension::Set(_title, OfferTitle(group, index));
  // The pending picks include this one: 3 pending means that 2 are waiting.
  const int32_t waiting = AbilityOffers::PendingCount(characterModel) - 1;
  UIExtension::SetActive(_txtWaiting, waiting > 0);
  UIExtension::Set(_txtWaiting, Format(Localize::Get("RandomAbilityWaitingFormat"), waiting));
  _randomAbilityInventoryView->InitiailzeAsync(characterModel, false).Forget();
  DealAnew(drawn);

  auto pick = co_await WaitForPickAsync();
  // The pick takes the counts along, because GetRerollCount later reads from the picks what
  // earlier offers have used up.
  pick->RerollCount = Rerolls()->Count();
  pick->PaidRerolls = Rerolls()->Paid;
  co_return pick;
}

void RandomAbilitySelectPanel::DealAnew(const Drawn& drawn) {
  _descRoot->SetActive(false);  // it would tell about a card that has gone
  Deal(drawn);
}

AbilityOfferPanel::Drawn RandomAbilitySelectPanel::RandomAbility() {
  const Drawn drawn =
      AbilityOffers::Draw(_userDataModel, _characterModel, *_row, _seed->RandomForSeedIndex(), _refused);
  const auto shown = drawn.Select([](auto& skill) { return skill->SkillId; });
  // Once all have been seen, only those on the table stay out of the next deal.
  if (shown.Find([this](int32_t id) { return _refused.Contains(id); })) _refused.Clear();
  _refused.AddRange(shown);  // by the next reroll
  // A trial draw that refuses just the cards shown. It has a fixed seed, so it takes no number
  // from the run's own and leaves later deals as they were.
  const Drawn next = AbilityOffers::Draw(_userDataModel, _characterModel, *_row, 1, shown);
  // A first card that is already on the table means that there is nothing else to give; the reroll
  // buttons are then disabled.
  _hasOthers = !next.empty() && !shown.Contains(next.First()->SkillId);
  return drawn;
}

Handle<AbilityCard> RandomAbilitySelectPanel::MakeCard(const Ref<UserEquipSkill>& skill) {
  auto card = CopyBeside(_cardTemplate);
  // The count is taken from the offered skill, not from the converted one, whose id may already
  // stand for a single level.
  card->InitializeAsunc(skill, ConvertSkill(*_characterModel, skill), GetSkillCount(*_characterModel, *skill)).Forget();
  return card;
}

Ref<UserEquipSkill> RandomAbilitySelectPanel::ConvertSkill(const UserCharacterModel& characterModel,
                                                           const Ref<UserEquipSkill>& skill) {
  // An id that divides evenly stands for the whole family. With 2 levels held it becomes the id
  // plus 2, with none it stays as it is.
  if (skill->SkillId % familySize != 0) return skill;
  auto next = New<UserEquipSkill>();
  next->SkillId = skill->SkillId + GetSkillCount(characterModel, *skill);
  next->SkillValue = skill->SkillValue;
  // Where the tables have no such level, the card shows the offered skill itself.
  return DataCharacterAbility::Create(next->SkillId) ? next : skill;
}

int32_t RandomAbilitySelectPanel::GetSkillCount(const UserCharacterModel& characterModel, const UserEquipSkill& skill) {
  // A single level tells the count by its place: place 3 means 2 held, whatever the hero has. For
  // a family, the hero's picks in that group are counted.
  if (const int32_t place = skill.SkillId % familySize; place != 0) return place - 1;
  return int32_t(std::ranges::count(characterModel.SelectAbilitySkills().Items(), skill.SkillId,
                                    [](auto& held) { return held->ConvertRandomAbilityIdGroup(); }));
}

void RandomAbilitySelectPanel::OnRevealed() {
  for (auto& card : Cards()) card->Get<RandomAbilitySelectPanelItem>()->StartBlinkAnimation();
}

void RandomAbilitySelectPanel::UpdateDesc(const DataCharacterAbility& skill) {
  _descRoot->SetActive(true);
  UIExtension::Set(_desc, OfferedAbilityDesc(skill));
  UIExtension::Set(_skillName, skill.Name());
  UIExtension::SetOrHide(_skillProperty, skill.TextProperties());
}

int32_t RandomAbilitySelectPanel::GetRerollCount() const {
  int32_t left = _characterModel->DataCharacter()->RerollCount() - Rerolls()->Free;
  // Paid rerolls don't use up the allowance. With 5 allowed, 1 free one on this offer and an
  // earlier pick with 3 rerolls, 1 of them paid, 5 - 1 - 2 leaves 2.
  for (auto& pick : _characterModel->SelectAbilitySkillsForDTO()) left -= pick->RerollCount - pick->PaidRerolls;
  return left;
}

int32_t RandomAbilitySelectPanel::RerollPrice() const {
  // Each paid reroll makes the next one dearer: a base price of 50 gives 50, 100, 150.
  return GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityRerollPrice) * (1 + Rerolls()->Paid);
}

// Asked of the hero each time and not kept here, so that a reroll just added is already counted.
Ref<UserAbilityRerolls> RandomAbilitySelectPanel::Rerolls() const { return _characterModel->OpenRerolls(_group); }

void RandomAbilitySelectPanel::ShowRerolls() {
  const bool sellsRerolls = GlobalConfigMaster::GetInt(E_GlobalConfig::RerollGemSystem) == 1;
  const bool isOnlyOne = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityRerollOnlyOne) == 1;
  // Where gems are taken, the free button makes way for the gem button once the allowance is used
  // up. Otherwise it stays for any hero with an allowance, but disabled when none is left.
  const bool showsFree = sellsRerolls ? CanRerollCount() : _characterModel->DataCharacter()->RerollCount() > 0;

  UIExtension::SetActive(_rerollButtonCount, showsFree);
  // Under the only-one rule a single free reroll on this offer disables the button, even if the
  // allowance has more.
  _rerollButtonCount->SetInteractable(!IsBusy() && _hasOthers && CanRerollCount() &&
                                      !(isOnlyOne && Rerolls()->Free > 0));
  // The count can fall below zero if the allowance is less than what has been used, so it is shown
  // as 0 at the least.
  UIExtension::Set(_txtRerollRemainCount, E_Localize::RerollRemainFormat, std::max(0, GetRerollCount()));

  UIExtension::SetActive(_rerollGem, sellsRerolls && !showsFree);
  _rerollGem->SetInteractable(!IsBusy() && _hasOthers);
  const bool canPay = _userDataModel->Gem() >= RerollPrice(), isLimitReached = Rerolls()->Count() >= RerollLimit();
  // Those that can't be had are only greyed: a tap says why.
  _rerollButtonCount->SetGrey(isLimitReached);
  _rerollGem->SetGrey(isLimitReached || !canPay);
  UIExtension::Set(_txtRerollGemPrice, Format(canPay ? "{0}" : Localize::Get(E_Localize::NotEnoughCountFormat),
                                              Format("x{0}", RerollPrice())));

  UIExtension::SetActive(_txtRerollTip, sellsRerolls || showsFree);
  UIExtension::Set(_txtRerollTip, E_Localize::LimitRerollCountTip, Rerolls()->Count(), RerollLimit());
}

Task<> RandomAbilitySelectPanel::RerollForFreeAsync() {
  if (IsBusy()) co_return;
  if (Rerolls()->Count() >= RerollLimit()) co_return co_await TellRerollLimit();
  if (!CanRerollCount()) co_return;

  // Recorded before the deal, so that the count, the log and the buttons include this reroll.
  _characterModel->AddReroll(_group, false);
  const int32_t made = Rerolls()->Free;
  if (auto battle = BattleManager::Instance()) battle->SendRandomAbilityRerollCount(_index, made);
  DealAnew(RandomAbility());
  New<UserLogUseCase>()->Log(E_LogEvent::UseRandomSkillReroll, {GetRerollCount(), made});
}

Task<> RandomAbilitySelectPanel::RerollForGemsAsync() {
  if (IsBusy()) co_return;
  if (Rerolls()->Count() >= RerollLimit()) co_return co_await TellRerollLimit();

  const Handle<RandomAbilitySelectPanel> self = this;
  // Marks the panel as paying until the end of the method, whichever way it ends. The handle is
  // checked because the panel may have gone during a wait.
  auto paying = DisposeObject([self] { self->SetPaying(true); },
                              [self] {
                                if (self) self->SetPaying(false);
                              })
                    .Using();
  // Kept from before the payment, since AddReroll raises the price: at a base of 50 the first
  // costs 50, but asking again afterwards would give 100.
  const int32_t price = RerollPrice();
  // In the same place there was a free one a moment ago.
  if (Rerolls()->Paid == 0 && _userDataModel->Gem() >= price &&
      (!co_await PopupExtension::ShowYesNoText(App::Popup(), Format(Localize::Get("AskRerollForGems"), price)) ||
       !self))
    co_return;
  if (!co_await New<PayUseCase>(_userDataModel, false)->PayAsync(E_PayType::Gem, price)) co_return;

  _characterModel->AddReroll(_group, true);
  if (auto battle = BattleManager::Instance()) battle->SendRandomAbilityRerollGem(_index, Rerolls()->Paid);
  // Logs the price paid and the gems that are left after it.
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRandomSkillReroll, E_ItemType::Gem, price, _userDataModel->Gem());
  if (self) DealAnew(RandomAbility());
  paying.Dispose();  // the new cards can be taken while the save is under way
  co_await IBattleProgress::Current().SaveToCloud();
}
