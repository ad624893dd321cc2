/*
 * Runs the pause view over a battle: opening, closing and giving up. The flag _flagShow is
 * switched before anything is awaited, so repeated presses do nothing, and each step after a wait
 * reads it again in case the player has changed their mind. Pause events go out at the start of
 * opening and closing, not after the fades. Giving up asks first, closes the view, and then leaves
 * by way of the screen moves.
 */
#include "ui/main/controls/BattlePauseView.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PassingMessage.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr float PauseFadeSeconds = 0.2f;

/// Tells what the player will lose. Empty where nothing is left to be given up.
std::string QuestionBeforeGivingUp() {
  // The existence test comes first, since the lines below need a battle instance.
  if (!BattleManager::IsExist() || BattleManager::Instance()->Phase() >= BattlePhase::Ending) return "";
  const BattleManager& battle = *BattleManager::Instance();
  // Boss rush is decided before the world type, so its question wins whatever world the battle is
  // in.
  if (battle.IsBossRushMode()) return Localize::Get("BattleQuitRush");
  const DataWorld& world = *battle.DataWorld();
  if (world.WorldType() == E_WorldType::Normal && world.Difficulty() > 0)
    return Localize::Get(E_Localize::BattleQuitConfirmDifficulty);
  const std::string question = Localize::Get(E_Localize::BattleQuitConfirm);
  switch (world.WorldType()) {
    case E_WorldType::FarmingDungeon:
    case E_WorldType::Dungeon:
    case E_WorldType::Defence:
    // These types add a second line about the entry to the common question.
    case E_WorldType::NoDieBoss: return question + "\n" + Localize::Get("BattleQuitEntry");
    case E_WorldType::League: return question + "\n" + Localize::Get("LeagueBattleLost");
    default: return question;
  }
}
}  // namespace

void BattlePauseView::VisitFields(FieldVisitor& visitor) {
  Component::VisitFields(visitor);
  EACH(FIELDS_ONE, _canvasGroup, _showButton, _hideButton, _exitButton, _setting, _damageMeter,
       _randomAbilityInventoryView)
}

void BattlePauseView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_showButton).Subscribe(this, [this] { return ShowAsync(); });
  ButtonClickEventHelper::OnClickEvent(_hideButton).Subscribe(this, [this] { return HideAsync(); });
  ButtonClickEventHelper::OnClickEvent(_exitButton).Subscribe(this, [this] { return GiveUpAsync(); });
  // Starts hidden, after the buttons are wired; ShowAsync activates the node.
  GetNode().SetActive(false);
}

Observable<>& BattlePauseView::WireSetting() {
  _setting->GetNode().SetActive(true);
  return ButtonClickEventHelper::OnClickEvent(_setting);
}

Observable<>& BattlePauseView::WireDamageMeter() {
  // Only noted here. The button itself appears at the next ShowAsync, which also asks the remote
  // setting each time.
  _hasDamageMeter = true;
  return ButtonClickEventHelper::OnClickEvent(_damageMeter);
}

Task<> BattlePauseView::ShowAsync() {
  if (std::exchange(_flagShow, true)) co_return;
  _damageMeter->GetNode().SetActive(_hasDamageMeter && App::Firebase()->Remote()->GlobalInt()->HideDamageMeter == 0);
  // Sent before the first wait, so the battle stands still while the abilities load.
  _subjectPause.Send(true);
  GetNode().SetActive(true);
  BackKey::Register(_hideButton);

  co_await _randomAbilityInventoryView->InitiailzeAsync(PlaySession::CurrentHero(), true);
  // The view may have been closed during the loading, and fading in then would work against
  // HideAsync. The fades use the real clock because the battle's time is halted.
  if (_flagShow) co_await FadeTo(_canvasGroup, 1, PauseFadeSeconds).On(Clock::Real);
}

Task<> BattlePauseView::HideAsync() {
  if (!std::exchange(_flagShow, false)) co_return;
  BackKey::Unregister(_hideButton);
  _subjectPause.Send(false);

  co_await FadeTo(_canvasGroup, 0, PauseFadeSeconds).On(Clock::Real);
  // If it was opened again during the fade, the node has to stay active.
  if (!_flagShow) GetNode().SetActive(false);
}

Task<> BattlePauseView::GiveUpAsync() {
  if (!_flagShow) co_return;
  // The question is passed as a function, not as finished text, because its answer may change
  // while the window is open.
  const bool isSure = co_await AskWhileItHolds(App::Popup(), QuestionBeforeGivingUp);
  if (!isSure && !QuestionBeforeGivingUp().empty()) co_return;  // else the battle is over, and its pause with it
  co_await HideAsync();
  co_await IScreenMoves::Current().GiveUpAsync();
}
