/*
 * Connects the battle screen to the ability windows. The notice button shows how many picks are
 * due, counted anew when the hero gains a level or a growth level or is changed. A tap on it runs
 * a round of level celebration and offers, after which the count is taken again.
 */
#include "ui/ability/AbilityFeature.h"

#include "battle/root/BattleManager.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/ability/RandomAbilitySelectInfoPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/reward/result/CharacterLevelUpAnimationPanel.h"

namespace {

void ShowPendingPicks(const BattleUI& ui) {
  ui.SideNotification()->SetRandomAbilityButton(AbilityOffers::PendingCount(ui.Hero()));
}

Task<> CelebrateLevelAsync(Handle<BattleUI> ui) {
  // Lives until this function ends. The offers that follow take a hold of their own, under another
  // layer name.
  auto held = AbilityOffers::HoldBattle("CharacterLevelUp");
  auto panel = ui->Panel()->Make<CharacterLevelUpAnimationPanel>();
  co_await panel->InitializeAsync(ui->User(), ui->Hero()->Level(), ui->Hero());
  panel->GetNode().Destroy();
}

Task<> MakePendingPicksAsync(Handle<BattleUI> ui) {
  // At level 1 there has been no level-up to show, but picks may already be due.
  if (ui->Hero()->Level() > 1) co_await CelebrateLevelAsync(ui);
  co_await AbilityOffers::ShowAllPending();
  if (auto& now = BattleUI::Instance()) ShowPendingPicks(*now);  // a free choice outlives its battle
}

void WirePickNotice(BattleUI& ui) {
  // Once by hand, since the events below tell only of later changes.
  ShowPendingPicks(ui);
  ui.Hero()->OnLevelUp().Subscribe(&ui, [&ui](int32_t) { ShowPendingPicks(ui); });
  ui.Hero()->OnGrowLevelUp().Subscribe(&ui, [&ui](int32_t, int32_t) { ShowPendingPicks(ui); });
  ui.Hero()->OnChangeHero().Subscribe(&ui, [&ui] { ShowPendingPicks(ui); });
  ui.SideNotification()->OnClickRandomAbility().Subscribe(&ui,
                                                          [&ui, picking = std::make_shared<std::optional<Task<>>>()] {
                                                            // The shared slot keeps the task from tap to tap, so
                                                            // a second tap during a round starts no second one.
                                                            if (*picking && !(*picking)->IsDone()) return;
                                                            *picking = MakePendingPicksAsync(&ui);
                                                            (*picking)->Forget();
                                                          });
}

}  // namespace

void WireAbilities(BattleUI& ui) {
  WirePickNotice(ui);
  RandomAbilityInfoPopup::OpenFrom(*ui.Pause()->Abilities(), true);
  ui.Side("abilities").Wire([&ui] { return OpenWindow<RandomAbilitySelectInfoPopup>(ui.Hero()); });
  ui.Side("lab").Wire([&ui] { return ui.Panel()->Show<LabAbilityPanel>(); });
}
