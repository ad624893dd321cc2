/*
 * Keeps a hero in one mode at a time and switches between the modes. Enter is the gate: it stops
 * what the former mode ran, then starts the behaviour tree for Fights or, in the other overload, a
 * routine as the errand. Pausing, resuming and the control switches go through it. Enter can't
 * lead out of Taken; ControlOn lifts that first.
 */
#include "base/App.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroAttack.h"
#include "battle/character/hero/HeroCasting.h"
#include "battle/character/hero/HeroControl.h"
#include "battle/character/hero/HeroDamageMeter.h"
#include "battle/root/BattleManager.h"
#include "battle/view/BattleCamera.h"
#include "engine/trees/TreeRunner.h"
#include "framework/assets/IAssetLoader.h"

bool GoCharacterHero::CanAct() const {
  auto& battle = BattleManager::Instance();
  return _mode > Mode::Taken && CanDecide() && battle && battle->Phase() < BattlePhase::Ending;
}

bool GoCharacterHero::Enter(Mode next) {
  if (next > Mode::Halted && !CanAct()) return false;
  if (next <= Mode::Halted) next = std::min(next, _mode);  // a halt doesn't give back what was taken
  // The mode is set before anything is stopped, so that HeroCasting::Break, finding it no longer
  // Casts, doesn't send the hero back to the fight.
  _mode = next;
  _treeOwner->StopTree();
  // _errand is emptied before the stop, so that an Enter called from within Stop doesn't stop it
  // again.
  if (auto errand = std::exchange(_errand, {})) errand->Stop();
  if (next != Mode::Steered && next != Mode::Casts) _casting->Break();
  _attack->StopAutoAttack();
  Stop();
  if (_mode != next) return false;  // someone who has heard of the end has had another idea
  if (next != Mode::Fights) return true;
  if (_treeOwner->Tree() != _attackTree) _treeOwner->SetTree(_attackTree);
  _treeOwner->StartTree();
  return true;
}

bool GoCharacterHero::Enter(Mode next, Routine errand) {
  if (!Enter(next)) return false;
  auto running = StartRoutine(std::move(errand));
  // If the routine has changed the mode while starting, as PathMove does where its path is
  // complete at once, it is no errand of this mode and is stopped.
  if (_mode == next) {
    _errand = running;
  } else if (running) {
    running->Stop();
  }
  return _mode == next;
}

void GoCharacterHero::AttackMode(bool isFindTarget) {
  if (!Enter(Mode::Fights)) return;
  if (isFindTarget || !Target()) SearchTarget();
  BattleManager::Instance()->Camera()->FocusOff();
  _meter->StopDps();
}

void GoCharacterHero::ChargeAttack() {
  constexpr int32_t motion = 4;
  // The hero comes in as a parameter because a coroutine keeps its parameters, while captures
  // would go with the lambda.
  auto strike = [](Handle<GoCharacterHero> hero) -> Task<> {
    co_await hero->Animation()->AttackAsync(motion);
    if (hero) hero->AttackMode(true);
  };
  StopLogic();
  SearchTarget();
  if (auto target = Target()) LookAtDirect(target->Position());
  strike(this).Forget();
}

Task<> GoCharacterHero::SetAI(std::string ai) {
  // Only loaded here: the tree owner gets it the next time the hero enters Fights.
  _attackTree = co_await App::Loader()->LoadAsync<BehaviourTree>("BehaviourTree/" + ai);
}

Task<> GoCharacterHero::StartSupportAI() {
  co_await SetAI("Player/HeroAI");
  Enter(Mode::Fights);
}

void GoCharacterHero::StopFollowAI() { Enter(Mode::Halted); }

Task<> GoCharacterHero::StartLogicAsync() {
  Enter(Mode::Fights);
  co_return;
}

void GoCharacterHero::PauseLogic() { Enter(Mode::Halted); }
void GoCharacterHero::ResumeLogic() { AttackMode(true); }
void GoCharacterHero::ResetLogic() { Enter(Mode::Fights); }

void GoCharacterHero::StopLogic() {
  GoCharacterBase::StopLogic();
  StopAllCoroutineByLark();
}

void GoCharacterHero::StopAllCoroutineByLark() {
  Enter(Mode::Halted);
  Clear();
}

void GoCharacterHero::ControlOn(Handle<IHeroController> controller) {
  // Enter refuses to fight while Taken, so without this step AttackMode below would do nothing.
  if (_mode == Mode::Taken) _mode = Mode::Halted;
  CollisionEventHandler()->Activate();
  SetVisibleHpBar(true);
  _control->Listen(controller);
  _subjectControlOn.Send();
  AttackMode(true);
}

void GoCharacterHero::ControlOff() {
  Enter(Mode::Taken);
  Idle();
  SetVisibleHpBar(false);
  ShowTargetMark(nullptr);
  CollisionEventHandler()->DeActivate();
  _control->ShowMark(false);
  _subjectControlOff.Send();
}
