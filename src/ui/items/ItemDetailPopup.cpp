/*
 * Shows one item and, where the player holds it, carries out the use that its master's ParamInt
 * selects. Both ShowAsync overloads fill the texts and the icon and then share RunAsync, which
 * waits until the window is closed. A press on the use button goes to UseAsync, which leads to the
 * shop or to one of two ticket flows. A ticket flow keeps a fixed order: choose, spend, grant,
 * close this window, save to the cloud, show the reward.
 */
#include "ui/items/ItemDetailPopup.h"

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/UIExtension.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/ItemMaster.h"
#include "master/text/Localize.h"
#include "ui/equipment/SelectEquipListPopup.h"
#include "ui/hero/FightingHero.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/skill/SelectSkillListPopup.h"

namespace {

// Offers pieces of exactly the ticket's grade: for grade 3, a row of grade 4 is passed over, and
// so is a grade 3 row whose HideForSelect isn't 0.
List<Ref<DataEquip>> EquipsToChoose(int32_t grade) {
  List<Ref<DataEquip>> equips;
  for (auto& row : EquipMaster::GetList()) {
    if (row->Grade != grade || row->HideForSelect != 0) continue;
    equips.Add(DataEquip::Create(row->id));
    equips.Last()->DefaultSkillForDisplay();
  }
  return equips;
}

// The test for Index 0 keeps rows of the same grade with another index out of the choice.
List<Ref<DataMainSkill>> SkillsToChoose(int32_t grade) {
  return MainSkillMaster::GetList()
      .Where([grade](auto& row) { return row->Grade == grade && row->Index == 0; })
      .Select([](auto& row) { return New<DataMainSkill>(row->Key, 0, 0); });
}

/// The store decides: the window's model may be older.
bool SpendTicket(UserItemModel& shown, E_LogEvent event) {
  // Tested before anything is read or removed, so a player without a network gets the message and
  // keeps the ticket.
  if (!ProjectUtil::IsNetworkable()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
    return false;
  }
  auto items = New<UserItemUseCase>();
  auto stored = items->GetModel(shown.ItemId());
  // A window may still show 1 while the store holds 0; the use then ends here, with neither model
  // changed.
  if (stored->Count() == 0) return false;
  // Both counts go down: the stored model is the one written back below, and the shown one keeps
  // the open window in step, so that the next use tests the lowered count.
  stored->Remove(1);
  shown.Remove(1);
  items->Update(stored);
  New<UserLogUseCase>()->UseItem(event, 1, stored);
  return true;
}

// Answers the uid that applying the reward gives. The equipment flow needs it to find the new
// piece again; the skill flow ignores it.
uint32_t GrantChoice(const Ref<DataRewardItem>& reward, E_LogEvent event) {
  auto rewards = New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  const uint32_t uid = rewards->Apply(reward);
  New<UserLogUseCase>()->GetItem(event, reward);
  return uid;
}

}  // namespace

Task<bool> ItemDetailPopup::ShowAsync(Ref<UserItemModel> data) {
  ShowTexts(*data->Data());
  co_await _icon->InitializeAsync(data);
  // The button is there from ParamInt 1 upwards; an item with 0 can only be looked at.
  UIExtension::SetActive(_btnUse, data->Data()->Master()->ParamInt >= 1);
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition) == 1) _btnUse->GetNode().SetAsLastSibling();
  // The handler captures the model, so a press works on the same one that the window shows.
  ButtonClickEventHelper::OnClickEvent(_btnUse).Subscribe(this, [this, data] { return UseAsync(data); });
  co_await RunAsync();
  // Still false after an ordinary close or a spent ticket; only the way to the shop sets it.
  co_return _close;
}

Task<> ItemDetailPopup::ShowAsync(Ref<DataItem> data) {
  ShowTexts(*data);
  co_await _icon->InitializeAsync(data);
  UIExtension::SetActive(_btnUse, false);
  co_await RunAsync();
}

void ItemDetailPopup::ShowTexts(const DataItem& item) {
  UIExtension::Set(_title, item.Name());
  UIExtension::SetOrHide(_desc, item.Desc());
}

Task<> ItemDetailPopup::RunAsync() {
  // Added before the window is shown, so that the wait in this method already has a way to end.
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btnClose, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> ItemDetailPopup::UseAsync(Ref<UserItemModel> data) {
  // There is no default case: a value that none of the cases names does nothing, and the window
  // stays open.
  switch (E_ItemParamType(data->Data()->Master()->ParamInt)) {
    case E_ItemParamType::SelectEquip: co_await UseSelectEquip(data); break;
    case E_ItemParamType::SelectSkill: co_await UseSelectSkill(data); break;
    case E_ItemParamType::GoToShop:
      // Away from the idle stage the player only gets a message. The return comes before the
      // closing lines, so this window stays open.
      if (!FightingHero::IsOnIdleStage())
        co_return App::SystemTextCanvas()->ShowIntervalAuto(E_Localize::MissionGuideAfterFight, 0);
      // Must be set before the click: the click ends the wait in RunAsync, and ShowAsync then
      // answers with this flag.
      _close = true;
      _btnClose->Click();
      if (auto& ui = BattleUI::Instance()) ui->CommonMenu()->InvokeButton(E_CommonMenu::Shop);
      break;
    case E_ItemParamType::None: break;
  }
}

Task<bool> ItemDetailPopup::UseSelectEquip(Ref<UserItemModel> data) {
  if (data->Count() == 0) co_return false;
  auto pick = co_await OpenWindow<SelectEquipListPopup>(EquipsToChoose(data->Data()->Master()->Grade),
                                                        Localize::Get(E_Localize::SelecteEquipListTitle),
                                                        Localize::Get(E_Localize::SelecteEquipListTip));
  // The order of the two tests matters: without a pick SpendTicket isn't called, so leaving the
  // list costs nothing. Where spending fails, nothing is granted.
  if (!pick || !SpendTicket(*data, E_LogEvent::UseSelectEquipTicket)) co_return false;
  auto treasure = New<UserTreasureEntity>();
  treasure->ItemType = int32_t(E_ItemType::Equip);
  treasure->ItemId = pick->Master()->id;
  treasure->ItemValue = 1;
  const uint32_t uid = GrantChoice(New<DataRewardItem>(treasure, true), E_LogEvent::SelectEquipByTicket);
  if (_btnClose) _btnClose->Click();
  co_await IBattleProgress::Current().SaveToCloud();
  // Looks the piece up by the uid from the grant, so that the reward window shows the very piece
  // the player now owns and not the one from the choice list.
  auto piece = New<UserEquipUseCase>()->GetModel(uid);
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), piece->DataEquip());
  co_return true;
}

// Keeps the same order as the equipment flow, but shows the reward object itself at the end, so no
// uid is needed.
Task<bool> ItemDetailPopup::UseSelectSkill(Ref<UserItemModel> data) {
  if (data->Count() == 0) co_return false;
  auto pick = co_await OpenWindow<SelectSkillListPopup>(SkillsToChoose(data->Data()->Master()->Grade),
                                                        Localize::Get(E_Localize::SelecteSkillListTitle),
                                                        Localize::Get(E_Localize::SelecteSkillListTip));
  if (!pick || !SpendTicket(*data, E_LogEvent::UseSelectSkillTicket)) co_return false;
  auto reward = New<DataRewardItem>(pick->Master()->Key, E_ItemType::Skill, 1);
  GrantChoice(reward, E_LogEvent::SelectSkillByTicket);
  if (_btnClose) _btnClose->Click();
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), reward, "");
  co_return true;
}
