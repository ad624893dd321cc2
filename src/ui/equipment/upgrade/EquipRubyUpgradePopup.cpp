/*
 * Spends rubies on attempts to raise a piece's over level, and can take it back to 0 with the
 * rubies returned. UpdateView draws the present state beside the next one, using a made-up copy of
 * the piece from AtOverLevel. UpgradeAsync checks, lets Attempt pay, roll and store, then saves
 * and plays the outcome. ResetAsync asks twice, through RubyResetPopup and a confirmation, before
 * it takes the payment and hands the rubies back. Store sets the flag that ShowAsync returns,
 * which tells the caller whether the piece changed.
 */
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"

#include "base/App.h"
#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "battle/root/BattleEvents.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "framework/popup/ButtonData.h"
#include "framework/popup/PopupButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/SeedRandom.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

namespace {
constexpr int32_t Certain = 1000;  // a chance in thousandths

struct RubyBonusKinds {
  E_Localize Main{}, Sub{};
  E_CharacterStatus MainStatus{}, SubStatus{};
};

/// Other types gain nothing from over levels.
RubyBonusKinds RubyBonusKindsOf(E_EquipType type) {
  using Status = E_CharacterStatus;
  switch (type) {
    case E_EquipType::Weapon:
      return {E_Localize::EquipRubyAbilityAttack, E_Localize::EquipRubyAbilityWeaponSub, Status::Attack,
              Status::Critical};
    case E_EquipType::Helmet:
      return {E_Localize::EquipRubyAbilityAttackSkill, E_Localize::EquipRubyAbilityHelmetSub, Status::SkillDamage,
              Status::CriticalSkill};
    case E_EquipType::Armor:
      return {E_Localize::EquipRubyAbilityHp, E_Localize::EquipRubyAbilityArmorSub, Status::Hp, Status::DamageReduce};
    case E_EquipType::Boots: {
      // The setting changes the name of the bonus alone; the icon's status is Hp either way.
      const bool recovers = GlobalConfigMaster::GetInt(E_GlobalConfig::OverLevelBootsHpRecovery) == 1;
      return {recovers ? E_Localize::EquipRubyAbilityHpRecovery : E_Localize::EquipRubyAbilityHp,
              E_Localize::EquipRubyAbilityBootsSub, Status::Hp, Status::MoveSpeed};
    }
    default: return {};
  }
}

// Name is a key for Localize, not a text to show.
struct MainStat {
  const char* Name;
  E_CharacterStatus Status;
  int64_t Value;
};

/// What such a piece is worn for. A staff's attack doesn't count.
MainStat MainStatOf(const DataEquip& piece) {
  using Status = E_CharacterStatus;
  // The order decides: a piece with 40 skill attack and 10 attack shows the 40 as skill damage.
  // One with neither falls through to its hp.
  if (piece.AtkSkill() > 0) return {"SkillDamage", Status::SkillDamage, piece.AtkSkill()};
  if (piece.Atk() > 0) return {"Attack", Status::Attack, piece.Atk()};
  return {"Hp", Status::Hp, piece.Hp()};
}

// Builds a separate piece for display and leaves the user's own untouched. The fourth argument is
// what the piece has gained over its master's highest level: 60 now against 50 there gives 10.
// Without it and the added level below, before and after would differ by more than the over level.
Ref<DataEquip> AtOverLevel(const UserEquipModel& piece, int32_t overLevel) {
  const DataEquip& now = *piece.DataEquip();
  const auto raised = DataEquip::Create(piece.EquipId(), piece.Level(), 0, now.MaxLevel() - now.Master()->MaxLevel,
                                        overLevel, piece.OverGrade());
  raised->AddLevelByEquipSkill(now.AddLevel());
  return raised;
}

int32_t RubyResetGems() { return GlobalConfigMaster::GetInt(E_GlobalConfig::RubyResetNeedGem); }

Ref<UserItemModel> RubyResetItems() { return New<UserItemUseCase>()->GetModel(Const::ITEM_ID_RUBY_RESET); }

// Entries are counted by the level to be reached, so a piece at over level 0 reads entry 1.
// UpdateView asks for price and chance at the highest over level too, so the tables are then read
// one entry past it.
int32_t ValueOfNextOverLevel(const UserEquipModel& piece, E_GlobalConfig table) {
  const Ref<DataUnionLevelTable> values = App::LevelTable()->Get(GlobalConfigMaster::GetInt(table));
  return values->GetLevel(piece.OverLevel() + 1);
}
}  // namespace

bool RubyBonusView::Show(const std::string& name, E_CharacterStatus status, int32_t now, int32_t next, bool canRise) {
  // A bonus that begins with the next level is shown as well, with 0 as its present value. The row
  // hides when both are 0, and the caller uses the result to decide on the lock sign.
  const bool shows = now > 0 || next > 0;
  GetNode().SetActive(shows);
  if (!shows) return false;
  // A value of 25 reads as 25 for move speed and as 2.5 for the others.
  auto bonus = [&](int32_t value) {  // speed in points, all others in tenths of a percent
    return status == E_CharacterStatus::MoveSpeed ? Format(Localize::Get("EsPointCount"), value)
                                                  : Format(Localize::Get("EsPointPlus"), float(value) * 0.1f);
  };
  // At the highest over level, or where the next step adds nothing, the plain text shows instead
  // of before and after.
  Write(name, status, bonus(now), bonus(next), canRise && now != next);
  return true;
}

// Fills both layouts each time and switches between them, so neither is left with old text.
void RubyBonusView::Write(const std::string& name, E_CharacterStatus status, const std::string& now,
                          const std::string& next, bool rises) {
  _statusIcon->SetSprite(CommonIconTable::Get()[status]);
  _changeRoot->SetActive(rises);
  _normalRoot->SetActive(!rises);
  _normalText->SetText(name + now);
  _changeText->SetText(name);
  _beforeText->SetText(now);
  _afterText->SetText(next);
}

Task<bool> EquipRubyUpgradePopup::ShowAsync(Ref<UserEquipModel> userEquipModel) {
  _equip = userEquipModel;
  SetTitle(Localize::Get(E_Localize::EquipRubyUpgradePopupTitle));
  const bool explains = _info && EquipActions::HasText(E_Localize::EquipRubyUpgradePopupDescLong);
  UIExtension::SetActive(_info, explains);
  if (explains) {
    auto explain = [] { return EquipActions::Explain(E_Localize::EquipRubyUpgradePopupDescLong); };
    _info->OnClick().Subscribe(this, explain);
    // Taps on the lock sign open the same explanation as the info button, and are listened to just
    // when there is such a text.
    ButtonClickEventHelper::OnClickEvent(_abilityLockButton).Subscribe(this, explain);
  }
  UpdateView();
  if (_reset) ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return ResetAsync(); });
  ButtonClickEventHelper::OnClickEvent(_upgrade->Button()).Subscribe(this, [this] { return UpgradeAsync(); });
  // Input is taken to be the close button's first click; together with the back key below and no
  // closing by a touch outside, that leaves the player one way out.
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  SetOutsideToucheClose(false);

  co_await PopupBase::ShowAsync();
  BackKey::Register(_close);
  co_await WaitInputAsync();
  // Copied before hiding, so the answer no longer depends on the window's members.
  const bool isUpdated = _isUpdateEquip;
  co_await HideAsync();
  co_return isUpdated;
}

int32_t EquipRubyUpgradePopup::Price() const {
  return ValueOfNextOverLevel(*_equip, E_GlobalConfig::EquipRubyUpgradePriceTable);
}

int32_t EquipRubyUpgradePopup::Chance() const {
  return ValueOfNextOverLevel(*_equip, E_GlobalConfig::EquipRubyUpgradeProbTable);
}

bool EquipRubyUpgradePopup::CanRise() const {
  return _equip->OverLevel() < GlobalConfigMaster::GetInt(E_GlobalConfig::MaxEquipRubyUpgradeLevel);
}

void EquipRubyUpgradePopup::UpdateView() {
  const int32_t level = _equip->OverLevel();
  const E_EquipType type = _equip->DataEquip()->EquipType();
  _before->Initialize(_equip->DataEquip());
  const Ref<DataEquip> next = AtOverLevel(*_equip, level + 1);
  _after->Initialize(next);
  // With an over level of 0 there is nothing to give back, so the button needs both the remote
  // switch and a level above that.
  UIExtension::SetActive(_reset, App::Firebase()->Remote()->IsRubyReset() && level > 0);

  const RubyBonusKinds kinds = RubyBonusKindsOf(type);
  const MainStat stat = MainStatOf(*_equip->DataEquip());
  // It rises as with any level, and by the bonus: that alone would tell a fifth of what the rubies bring.
  _stat->Write(Localize::Get(stat.Name) + " ", stat.Status, Format("{0:N0}", stat.Value),
               Format("{0:N0}", MainStatOf(*next).Value), CanRise());
  auto show = [&](RubyBonusView& view, E_Localize name, E_CharacterStatus status, int32_t sub) {
    const int32_t now = DataEquip::GetOverLevelBonus(type, level, sub),
                  next = DataEquip::GetOverLevelBonus(type, level + 1, sub);
    // The name is looked up only if there is a bonus, since types without one have no name set in
    // their kinds.
    return view.Show(now > 0 || next > 0 ? Localize::Get(name) : "", status, now, next, CanRise());
  };
  const bool hasMain = show(*_ability, kinds.Main, kinds.MainStatus, 0);
  const bool hasSub = show(*_abilitySub, kinds.Sub, kinds.SubStatus, 1);
  _abiltyLockRoot->SetActive(!hasMain && !hasSub);

  _upgrade->Show(ConstExtension::ConvertItemId(E_ItemType::Ruby), Price());
  const std::string rate = Localize::GetWithArgs(E_Localize::SuccessRateFormat, float(Chance()) * 0.1f);
  // A chance of 650 reads as 65 and is coloured; one of 1000 is certain and stays plain.
  _successRate->SetText(Chance() < Certain ? Format("<color=Alert>{0}</color>", rate) : rate);
}

// ---- Upwards

Task<> EquipRubyUpgradePopup::UpgradeAsync() {
  // Tested before the button is switched off, so the player can try again once the time is valid.
  if (!App::Ntp()->IsValid()) co_return EquipActions::Tell(E_Localize::NEED_NETWORK_FUNC);
  // Off for the whole attempt, so that taps can't overlap. It also stays off after the two
  // refusals below, until ReturnRubiesAsync switches it on with new rubies and a level of 0.
  _upgrade->Button()->SetInteractable(false);
  if (!CanRise()) co_return EquipActions::Tell(E_Localize::EQUIP_CANT_UPGRADE_BY_MAXLEVEL);
  if (PlaySession::CurrentUser()->Ruby() < Price())
    co_return EquipActions::Tell(E_Localize::SYSTEM_ERROR_NOT_ENOUGH_RUBY);

  const bool isSuccess = Attempt();
  // Judged by the level after the attempt. With a threshold of 10, a success from 9 to 10 is saved
  // to the cloud, while a failure that drops 10 to 0 is saved the ordinary way.
  const bool isPrecious = _equip->OverLevel() >= GlobalConfigMaster::GetInt(E_GlobalConfig::ForceSaveRubyLevel);
  co_await (isPrecious ? IBattleProgress::Current().SaveToCloud() : IBattleProgress::Current().SaveVisibly());
  // The window may have gone during the save; the attempt is already stored by then.
  if (!_close) co_return;

  // An animation of the last attempt may still be running, and would hide or redraw parts of the
  // new one.
  StopRoutines();
  StartRoutine(PlayAnimation(isSuccess));
  // After a success the next attempt can follow at once. A failure holds the button back for the
  // configured time.
  if (!isSuccess) co_await DelayMs(GlobalConfigMaster::GetInt(E_GlobalConfig::FailRubyLevelAnimation), Clock::Real);
  _upgrade->Button()->SetInteractable(true);
}

// Pays, rolls and applies one attempt, and returns whether it succeeded. The caller must have
// checked the level and the rubies, as neither is tested here.
bool EquipRubyUpgradePopup::Attempt() {
  // Both depend on the over level, which the outcome may change, so they are read first for the
  // payment, the roll and the log.
  const int32_t price = Price(), chance = Chance();
  const Ref<UserDataModel> user = PlaySession::CurrentUser();
  // The rubies go before the roll and are spent whichever way it ends.
  user->RemoveRuby(price);
  New<UserDataUseCase>()->Update(user);

  // The roll has to fall below the chance, which is in thousandths: 250 stands for 25%.
  const bool isSuccess = New<SeedRandom>()->Range(0, Certain) < chance;
  const int32_t penalty = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRubyFailReset);
  if (isSuccess) {
    _equip->OverLevelUp(price);
  } else if (penalty == 1) {
    _equip->ResetOverLevel();
  } else if (penalty == 2 && GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRubyFailDownPass) < _equip->OverLevel()) {
    _equip->FailOverLevel();
  }
  // Without a penalty a failure changes only the rubies, which are stored above. With one the
  // piece is stored even if the floor spared it.
  if (isSuccess || penalty >= 1) Store();

  App::Sound()->PlaySe(isSuccess ? "se_upgrade_ruby" : "se_upgrade_fail");
  // Sent after failures too, with the level the piece has now.
  EquipActions::Events().SendUpgradeEquipRubyLevel(_equip->OverLevel());
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseEquipRubyUpgrade, E_ItemType::Ruby, price, user->Ruby(),
                                 {_equip->OverLevel(), chance, isSuccess ? 1 : 0, _equip->Uid()});
  return isSuccess;
}

void EquipRubyUpgradePopup::Store() {
  New<UserEquipUseCase>()->Update(_equip);
  _isUpdateEquip = true;
}

Routine EquipRubyUpgradePopup::PlayAnimation(bool isSuccess) {
  // A fade still running would go on changing the alpha that is set to 0 below.
  Tween::KillAll(_failRoot.get());
  _success->SetActive(false);
  _failRoot->GetNode().SetActive(false);
  _failRoot->SetAlpha(0);
  if (isSuccess) {
    _success->SetActive(true);
    UpdateView();
    co_return;
  }
  _animation->Play();
  co_await Delay(0.25f, Clock::Real);
  _failRoot->GetNode().SetActive(true);
  co_await FadeTo(_failRoot, 1, 0.2f).On(Clock::Real);
  // The old numbers stay on view until the failure message has faded in. The level itself has
  // already changed, which is why ResetAsync tests it again.
  UpdateView();
  co_await Delay(1, Clock::Real);
  _failRoot->GetNode().SetActive(false);
}

// ---- Back to 0

Task<> EquipRubyUpgradePopup::ResetAsync() {
  if (_equip->OverLevel() < 1) co_return;  // the button outlasts a failure by a moment
  // Off through both questions and the payment, so a second reset can't start beside this one.
  _reset->SetInteractable(false);
  const auto way = co_await OpenWindow<RubyResetPopup>(_equip, _equip->GetUsedRuby());
  // Shortage is asked about gems only if gems were chosen; paying by item skips it.
  const bool isShort = way == RubyResetPopup::Result::PayGem && Shortage::StopsGems(RubyResetGems());
  // The conditions run from left to right and stop at the first that fails, so payment comes last.
  // Nothing is taken after a cancel, a shortage or a no.
  if (way != RubyResetPopup::Result::Cancel && !isShort &&
      co_await EquipActions::Ask(E_Localize::AskRubyResetConfirm) &&
      co_await PayResetAsync(way == RubyResetPopup::Result::PayItem)) {
    co_await ReturnRubiesAsync();
  }
  _reset->SetInteractable(true);
}

// Returns true once the gems or the item have been taken. On false the caller gives nothing back
// and leaves the over level alone.
Task<bool> EquipRubyUpgradePopup::PayResetAsync(bool withItem) {
  if (_equip->OverLevel() < 1) co_return false;  // an attempt may have failed between the two questions
  auto pay = New<PayUseCase>(PlaySession::CurrentUser(), false);
  if (!withItem) {
    if (!co_await pay->PayAsync(E_PayType::Gem, RubyResetGems())) co_return false;
    New<UserLogUseCase>()->UseItem(E_LogEvent::UseRubyReset, E_ItemType::Gem, RubyResetGems(),
                                   PlaySession::CurrentUser()->Gem());
    co_return true;
  }
  if (!co_await pay->PayItemAsync(Const::ITEM_ID_RUBY_RESET, 1)) {
    EquipActions::Tell(E_Localize::NotEnoughRubyResetItem);
    co_return false;
  }
  // The items are fetched anew after the payment, so the log gets the count that is left.
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRubyReset, 1, RubyResetItems(), {_equip->Uid()});
  co_return true;
}

Task<> EquipRubyUpgradePopup::ReturnRubiesAsync() {
  // The sum has to be read before the reset, which takes away the over level it belongs to.
  auto rubies = New<DataRewardItem>(E_ItemType::Ruby, _equip->GetUsedRuby());
  _equip->ResetOverLevel();
  Store();
  // The piece is stored at 0 before the rubies are credited, so the same levels can't be returned
  // a second time.
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->ApplyAndSave(rubies);
  New<UserLogUseCase>()->GetItem(E_LogEvent::ReturnRubyMain, rubies, {_equip->Uid()});
  UpdateView();
  _upgrade->Button()->SetInteractable(true);  // it may have been refused for want of these
  return PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), rubies, "");
}

// Shows the piece as it is beside the same piece at over level 0, and lets the player choose how
// to pay. It takes nothing itself; the caller charges according to the result.
Task<RubyResetPopup::Result> RubyResetPopup::ShowAsync(Ref<UserEquipModel> userEquipModel, int64_t returnRuby) {
  // Ids of the two buttons, by which the input is told apart at the end.
  constexpr int32_t byGems = 1, byItem = 2;
  SetTitle(Localize::Get(E_Localize::EquipRubyResetPopupTitle));
  UIExtension::Set(_desc, E_Localize::EquipRubyResetPopupDesc, returnRuby);
  _before->Initialize(userEquipModel->DataEquip());
  _after->Initialize(AtOverLevel(*userEquipModel, 0));
  const auto holding = RubyResetItems();
  CurrencyView::ShowAbove(*this, holding->Data(), true, true);

  const int32_t gem = ConstExtension::ConvertItemId(E_PayType::Gem);
  Handle<PopupButton> button = co_await AddBottomButtonAsync(ButtonData::CreatePayButton(gem, RubyResetGems()), byGems);
  ButtonClickEventHelper::SetClickSound(button->Button());
  // Payment by item is offered only to a player who holds one; the gem button is there in any
  // case.
  if (holding->Count() > 0) {
    button = co_await AddBottomButtonAsync(ButtonData::CreatePayButton(Const::ITEM_ID_RUBY_RESET, 1), byItem);
    ButtonClickEventHelper::SetClickSound(button->Button());
  }

  co_await PopupBase::ShowAsync();
  const int32_t id = co_await WaitInputAsync();
  co_await HideAsync();
  if (id == byItem) co_return Result::PayItem;
  // Any input other than the two buttons counts as a cancel.
  co_return id == byGems ? Result::PayGem : Result::Cancel;
}
