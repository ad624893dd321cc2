/*
 * Picks advice after a lost battle, shows it and leads to the screen the player chooses. Advise
 * gathers text lines and a set of routes from gear, pending picks, ascension and unlocked
 * contents; ShowAsync turns the lines into texts and the routes into visible buttons. The number
 * of the pressed button is the route, and Take follows it once the window has hidden.
 */
#include "ui/reward/result/DontGiveUpPopup.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/GearGrowth.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/kit/CopyBeside.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/mission/MissionGuide.h"

namespace {
using Route = DontGiveUpPopup::Route;

// Ascending is advised when it brings at least ten times the points in hand: with 50 points a gain
// of 500 does. A gain of 499 doesn't, and leaves the turn to points that already buy an upgrade.
void AdviseOnAscending(DontGiveUpPopup::Advice& advice, const Ref<UserDataModel>& user, int64_t gain) {
  constexpr int64_t manyTimes = 10;  // what makes little of the points in hand
  // The test for a gain above 0 matters with no points in hand, where 0 >= 0 would hold.
  if (gain > 0 && gain >= manyTimes * user->AscendPoint()) {
    advice.Add(Format(Localize::Get("DefeatAdviceAscend"), gain), Route::Ascend);
  } else if (Ascension::BuysUpgrade(user)) {
    advice.Add(Format(Localize::Get("DefeatAdvicePoints"), user->AscendPoint()), Route::Ascend);
  }
  // Independent of the branches above; the route may be added twice, as the set keeps it once.
  if (const int64_t points = Ascension::StatusPointsToSpend(); points > 0)
    advice.Add(Format(Localize::Get("DefeatAdviceStats"), points), Route::Ascend);
}
}  // namespace

void DontGiveUpPopup::Advice::Add(const std::string& line, Route way) {
  // Not limited: in Advise the lines bring at most EquipUpgrade and Ascend beside Gacha, so one of
  // the four places stays free for the other routes.
  Lines.push_back(line);
  Ways.insert(way);
}

void DontGiveUpPopup::Advice::Add(Route way) {
  constexpr size_t most = 4;
  if (Ways.size() < most) Ways.insert(way);
}

DontGiveUpPopup::Advice DontGiveUpPopup::Advise(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& hero,
                                                const std::string& quest) {
  Advice advice{.Ways = {Route::Gacha}};
  if (!quest.empty()) advice.Lines.push_back(quest);
  const auto toChange = GearGrowth::SlotToChange(*hero), toUpgrade = GearGrowth::SlotToUpgrade(*hero, user->Coin());
  // A slot to change goes before one to upgrade: with 3 and 5 it is 3. With neither it is 0, and
  // EquipUpgrade isn't among the ways.
  advice.GearSlot = toChange.value_or(toUpgrade.value_or(0));
  if (toChange) advice.Add(Localize::Get("DefeatAdviceWear"), Route::EquipUpgrade);
  // Picks have no route of their own, so only a line is added.
  if (const int32_t picks = AbilityOffers::PendingCount(hero); picks > 0)
    advice.Lines.push_back(Format(Localize::Get("DefeatAdvicePicks"), picks));
  if (toUpgrade) advice.Add(Localize::Get("DefeatAdviceGear"), Route::EquipUpgrade);

  std::vector<Route> others;
  if (PlaySession::IsUnlock(E_Contents::Ascend)) {
    const int32_t stage = DataWorld::GetStageCount(user->LastWorld(), user->LastStageIndex());
    const int32_t gain = New<Ascension>(stage)->Points();
    AdviseOnAscending(advice, user, gain);
    const bool isBeginner = user->PlayTime() < GlobalConfigMaster::GetInt(E_GlobalConfig::GiveUpFixedTime);
    // Added ahead of the shuffle, so that a player with little play time gets it for certain.
    if (gain > 0 && isBeginner) advice.Add(Route::Ascend);
    if (gain > 0) others.push_back(Route::Ascend);
  }
  if (PlaySession::IsUnlock(E_Contents::Dungeon)) others.push_back(Route::Dungeon);
  if (PlaySession::IsUnlock(E_Contents::LabAbility) && New<DataLabAbilityGroup>(1)->CanUpgrade(user))
    others.push_back(Route::LabAbility);
  // The shuffle varies which routes win the places left. Character joins afterwards and gets in
  // only if there is still room: Gacha, EquipUpgrade, Dungeon and LabAbility leave none.
  Random::Shared().Shuffle(others);
  if (CharacterDetailPopup::CanGrow(*hero)) others.push_back(Route::Character);  // which adds a thousandth
  for (Route way : others) advice.Add(way);
  return advice;
}

Task<> DontGiveUpPopup::ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> userCharacterModel,
                                  std::string reason, std::string quest) {
  SetOutsideToucheClose(false);
  const Advice advice = Advise(user, userCharacterModel, quest);
  UIExtension::SetOrHide(_reason, reason);
  for (auto& line : advice.Lines) UIExtension::Set(CopyBeside(_advice), line);
  // Must follow the order of Route, since the index is cast to it below and comes back as the
  // choice.
  const Handle<Button> buttons[] = {_btnEquipUpgrade, _btnGacha,     _btnAscend,
                                    _btnDungeon,      _btnCharacter, _btnLabAbility};
  for (int32_t way = 0; way < std::ssize(buttons); ++way) {
    UIExtension::SetActive(buttons[way], advice.Ways.contains(Route(way)));
    AddCloseTask(ButtonClickEventHelper::OnClickEvent(buttons[way]).First(), way);
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btnClose).First(), -1);
  if (App::FlashMemory()->AutoBattle) {
    // At least one second, even with a setting of 0. Running out gives the same -1 as the close
    // button.
    const int32_t seconds = std::max(1, GlobalConfigMaster::GetInt(E_GlobalConfig::AutoCloseTimeDontGiveUp));
    AddCloseTask(Delay(float(seconds), Clock::Real), -1);
  }

  CurrencyView::ShowAbove(*this);  // the battle goes on, and what it earns tells what the player can do here
  co_await PopupBase::ShowAsync();
  const int32_t choice = co_await WaitInputAsync();
  co_await HideAsync();
  // The slot is the one found before the window opened, so the route matches the advice shown.
  if (choice != -1) co_await Take(Route(choice), advice.GearSlot);
}

Task<> DontGiveUpPopup::Take(Route route, int32_t gearSlot) {
  auto ui = BattleUI::Instance();
  // Without the battle screen the choice lapses.
  if (!ui) co_return;
  switch (route) {
    case Route::EquipUpgrade: co_await MissionGuide::ShowEquipSlot(gearSlot); break;
    case Route::Gacha: ui->CommonMenu()->InvokeButton(E_CommonMenu::Shop); break;
    case Route::Ascend: ui->AscendButton()->Click(); break;
    case Route::Dungeon: MissionGuide::ShowFarmingDungeon(); break;
    case Route::LabAbility: ui->LabAbilityButton()->Click(); break;
    case Route::Character: (co_await CharacterPanel::GetCharacterPanel())->InvokeCharacterButton(); break;
  }
}
