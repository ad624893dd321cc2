/*
 * Shows the state of a league battle: names, icons, health, scores, the time left and the revive
 * countdowns. InitializeAsync sets the opening state, and Follow ties the view to the battle's
 * tally and clock, whose events drive the setters from then on. Health is read afresh with each
 * report of the remaining time.
 */
#include "ui/modes/league/PvpInfoView.h"

#include "base/screen/UIExtension.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleClock.h"
#include "battle/rules/BattleTally.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "engine/core/Format.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/BattleUI.h"
#include "ui/modes/OtherPlayer.h"

Task<> PvpInfoView::InitializeAsync(std::string nick, Ref<DataCharacterHero> player, Ref<DataPvpBattleEntity> target) {
  _playerHp->SetImmediateValue(1);
  _enemyHp->SetImmediateValue(1);
  OtherPlayer::ShowName(_txtPlayer, nick);
  OtherPlayer::ShowName(_txtEnemy, target->Data()->nick);
  co_await _playerIcon->InitiailzeAsync(player);
  OtherPlayer::ShowHero(_enemyIcon, target->Data()->GetCharacterMain());
  _playerIcon->HideText();
  _enemyIcon->HideText();
  SetPlayerScore(0);
  SetEnemyScore(0);
  _reviveRootPlayer->SetActive(false);
  _reviveRootEnemy->SetActive(false);
}

void PvpInfoView::Follow(const Handle<BattleManager>& battle) {
  battle->Tally().OnLeagueScore().Subscribe(this, [this](int32_t player, int32_t enemy) {
    SetPlayerScore(player);
    SetEnemyScore(enemy);
  });
  battle->Clock().OnRemainTime().Subscribe(this, [this, battle](float remain) {
    // A side without a hero at the moment shows an empty bar.
    auto healthOf = [](const Handle<GoCharacterHero>& hero) { return hero ? hero->Status()->GetHpInfo().Rate : 0.0f; };
    SetTime(remain);
    SetPlayerHp(healthOf(battle->PlayerManager()->ControlHero()));
    SetEnemyHp(healthOf(battle->NeutralManager()->GetMainHero()));
  });
  battle->Clock().OnReviveTime().Subscribe(this, [this](E_Team team, std::optional<float> remain) {
    // A time means that the hero is still waiting to revive; an empty optional ends the countdown
    // and hides it.
    if (team == E_Team::Player) return remain ? RevivePlayer(*remain) : ClearRevivePlayer();
    remain ? ReviveEnemy(*remain) : ClearReviveEnemy();
  });
}

void PvpInfoView::SetPlayerScore(int32_t score) { UIExtension::Set(_txtPlayerScore, score); }
void PvpInfoView::SetEnemyScore(int32_t score) { UIExtension::Set(_txtEnemyScore, score); }

void PvpInfoView::SetTime(float remain) {
  // Rounded to whole hundredths before it is split, so that the carry reaches the seconds: 12.996
  // becomes 1300 and shows as 13.00, where rounding the parts separately could give 12 and 100.
  const int32_t hundredths = RoundEven(remain * 100);
  const std::string time = Format("{0:N0}.<size=70%>{1:D2}</size>", hundredths / 100, hundredths % 100);
  // Red from exactly 10 seconds down, judged by the unrounded time.
  _txtTime->SetText(remain <= 10 ? "<color=red>" + time + "</color>" : time);
}

void PvpInfoView::RevivePlayer(float remain) {
  // Clamped once for both texts, so neither shows a negative time if a report comes in below zero.
  remain = std::max(0.0f, remain);
  _reviveRootPlayer->SetActive(true);
  _txtPlayerRevive->SetText(Format("{0:N1}", remain));
  if (auto& ui = BattleUI::Instance())
    ui->SetCountDownText(Localize::GetWithArgs(E_Localize::LeagueReviveFormat, remain), true);
}

// Stays within this view, while the player's countdown also goes to the battle's own interface.
void PvpInfoView::ReviveEnemy(float remain) {
  _reviveRootEnemy->SetActive(true);
  _txtEnemyRevive->SetText(Format("{0:N1}", std::max(0.0f, remain)));
}

void PvpInfoView::ClearRevivePlayer() {
  _reviveRootPlayer->SetActive(false);
  // Takes back the countdown that RevivePlayer put there. The battle's interface may not exist,
  // hence the check.
  if (auto& ui = BattleUI::Instance()) ui->SetCountDownText("", false);
}
