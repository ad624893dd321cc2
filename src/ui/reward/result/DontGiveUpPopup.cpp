#include "ui/reward/result/DontGiveUpPopup.h"

#include <optional>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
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
#include "ui/equipment/EquipListView.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/mission/MissionGuide.h"

namespace {
constexpr size_t mostAdvice = 4;

/// What the player has levelled may be stronger than a piece of a better grade that was left behind.
bool IsBetter(const UserEquipModel& piece, const UserEquipModel& worn) {
  const Ref<DataEquip>&other = piece.DataEquip(), &own = worn.DataEquip();
  if (other->Grade() <= own->Grade()) return false;
  const auto stat = EquipStatLine::MainOf(other), ownStat = EquipStatLine::MainOf(own);
  return stat && (!ownStat || stat->Value() > ownStat->Value());
}

/// The first slot for which a better piece lies in the bag.
std::optional<int32_t> SlotToChange(const UserCharacterModel& hero) {
  std::optional<int32_t> first;
  for (auto& piece : New<UserEquipUseCase>()->GetAll()) {
    const E_EquipSlot slot = DataEquipExtension::ConvertEquipSlot(piece->DataEquip()->EquipType());
    const auto worn = hero.GetEquip(slot);
    if (!worn || IsBetter(*piece, *worn)) first = std::min(int32_t(slot), first.value_or(INT32_MAX));
  }
  return first;
}

/// The first slot whose piece the player can pay a level for.
std::optional<int32_t> SlotToUpgrade(const UserDataModel& user, const UserCharacterModel& hero) {
  const auto& equips = hero.Equips();
  for (int32_t slot = 0; slot < equips.Count(); ++slot) {
    const auto& worn = equips[slot];
    if (!worn || worn->DataEquip()->IsAcc() || worn->IsMaxLevel()) continue;
    auto& piece = *worn->DataEquip();
    if (user.Coin() >= App::LevelTable()->GetEquip(piece.EquipType())->GetLevel(piece.Level())) return slot;
  }
  return {};
}

bool HasPointsToSpend(const Ref<UserDataModel>& user) {
  return PlaySession::IsUnlock(E_Contents::Ascend) && Ascension::BuysUpgrade(user);
}

int64_t PointsForAscending(const UserDataModel& user) {
  if (!PlaySession::IsUnlock(E_Contents::Ascend)) return 0;
  return New<Ascension>(DataWorld::GetStageCount(user.LastWorld(), user.LastStageIndex()))->Points();
}

/// What it pays makes little of the points in hand.
bool IsTimeToAscend(const UserDataModel& user) {
  constexpr int64_t manyTimes = 10;
  const int64_t points = PointsForAscending(user);
  return points > 0 && points >= manyTimes * user.AscendPoint();
}

/// Empty where neither an ascension nor the points in hand would help now.
std::string AdviceOnPoints(const Ref<UserDataModel>& user) {
  if (IsTimeToAscend(*user)) return Format(Localize::Get("DefeatAdviceAscend"), PointsForAscending(*user));
  return HasPointsToSpend(user) ? Format(Localize::Get("DefeatAdvicePoints"), user->AscendPoint()) : "";
}

bool HasStatsToBuy() { return PlaySession::IsUnlock(E_Contents::Ascend) && Ascension::BuysStatus(); }
}  // namespace

std::vector<DontGiveUpPopup::Route> DontGiveUpPopup::PickRoutes(const Ref<UserDataModel>& user,
                                                                const Ref<UserCharacterModel>& hero) {
  std::vector<Route> routes, candidates;
  const bool isBeginner = user->PlayTime() < GlobalConfigMaster::GetInt(E_GlobalConfig::GiveUpFixedTime);
  auto& forBeginners = isBeginner ? routes : candidates;

  if (SlotToChange(*hero) || SlotToUpgrade(*user, *hero)) routes.push_back(Route::EquipUpgrade);
  routes.push_back(Route::Gacha);
  if (!AdviceOnPoints(user).empty() || HasStatsToBuy()) {
    routes.push_back(Route::Ascend);
  } else if (PointsForAscending(*user) > 0) {
    forBeginners.push_back(Route::Ascend);
  }
  if (PlaySession::IsUnlock(E_Contents::Dungeon)) candidates.push_back(Route::Dungeon);
  if (PlaySession::IsUnlock(E_Contents::LabAbility) && New<DataLabAbilityGroup>(1)->CanUpgrade(user)) {
    candidates.push_back(Route::LabAbility);
  }

  Random::Shared().Shuffle(candidates);
  if (CharacterDetailPopup::CanGrow(*hero)) candidates.push_back(Route::Character);  // which adds a thousandth
  for (Route route : candidates) {
    if (routes.size() < mostAdvice) routes.push_back(route);
  }
  return routes;
}

Task<> DontGiveUpPopup::ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> userCharacterModel,
                                  std::string reason, std::string quest) {
  SetOutsideToucheClose(false);
  UIExtension::SetActive(_reason, !reason.empty());
  UIExtension::Set(_reason, reason);
  UIExtension::SetActive(_wear, bool(SlotToChange(*userCharacterModel)));
  UIExtension::SetActive(_quest, !quest.empty());
  UIExtension::Set(_quest, quest);
  const int32_t picks = AbilityOffers::PendingCount(userCharacterModel);
  UIExtension::SetActive(_picks, picks > 0);
  UIExtension::Set(_picks, Format(Localize::Get("DefeatAdvicePicks"), picks));
  UIExtension::SetActive(_gear, bool(SlotToUpgrade(*user, *userCharacterModel)));
  const std::string onPoints = AdviceOnPoints(user);
  UIExtension::SetActive(_points, !onPoints.empty());
  UIExtension::Set(_points, onPoints);
  UIExtension::SetActive(_stats, HasStatsToBuy());
  UIExtension::Set(_stats, Format(Localize::Get("DefeatAdviceStats"), Ascension::HeldStatusPoints()));
  const Handle<Button> buttons[] = {_btnEquipUpgrade, _btnGacha,     _btnAscend,
                                    _btnDungeon,      _btnCharacter, _btnLabAbility};
  for (auto& button : buttons) UIExtension::SetActive(button, false);
  for (Route route : PickRoutes(user, userCharacterModel)) {
    auto& button = buttons[size_t(route)];
    UIExtension::SetActive(button, true);
    AddCloseTask(ButtonClickEventHelper::OnClickEvent(button).First(), int32_t(route));
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btnClose).First(), -1);
  if (App::FlashMemory()->AutoBattle) {
    const int32_t seconds = std::max(1, GlobalConfigMaster::GetInt(E_GlobalConfig::AutoCloseTimeDontGiveUp));
    AddCloseTask(Delay(float(seconds), Clock::Real), -1);
  }

  CurrencyView::ShowAbove(*this);  // the battle goes on, and what it earns tells what the player can do here
  co_await PopupBase::ShowAsync();
  const int32_t choice = co_await WaitInputAsync();
  co_await HideAsync();
  if (choice != -1) co_await Take(Route(choice));
}

Task<> DontGiveUpPopup::Take(Route route) {
  auto ui = BattleUI::Instance();
  if (!ui) co_return;
  switch (route) {
    case Route::EquipUpgrade: {
      const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
      auto slot = SlotToChange(*hero);
      if (!slot) slot = SlotToUpgrade(*PlaySession::CurrentUser(), *hero);
      co_await MissionGuide::ShowEquipSlot(slot.value_or(0));
      break;
    }
    case Route::Gacha: ui->CommonMenu()->InvokeButton(E_CommonMenu::Shop); break;
    case Route::Ascend: ui->AscendButton()->Click(); break;
    case Route::Dungeon: MissionGuide::ShowFarmingDungeon(); break;
    case Route::LabAbility: ui->LabAbilityButton()->Click(); break;
    case Route::Character: (co_await CharacterPanel::GetCharacterPanel())->InvokeCharacterButton(); break;
  }
}
