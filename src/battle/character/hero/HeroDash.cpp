/*
 * Carries a hero's dash from the request to the attack that follows, and starts dashes by itself
 * for the automatic mode. Requests enter through DashAsync, which refuses them or makes
 * DashAndAttack the hero's current routine; that uses up the dash, lets Rush move the hero, and
 * then leaves the hero to the player's order or sends it back to the attack. The automatic driver
 * looks each frame whether a dash is due and takes its direction from the target, the pad and the
 * player's option.
 */
#include "battle/character/hero/HeroDash.h"

#include "base/device/OptionSaveData.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroControl.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/root/IBattleScreen.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "framework/util/DisposeObject.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

namespace {
using Mode = GoCharacterHero::Mode;

/// By how many degrees an automatic dash leaves its line, to either side.
struct DashTurn {
  int32_t Least = 0, Limit = 0;

  // Keeps the turn from being too small to matter: a limit of 40 gives at least 12 degrees.
  static DashTurn Sharp(int32_t limit) { return {RoundEven(float(limit) * 0.3f), limit}; }

  Vec3 Apply(Vec3 direction) const {
    // A limit of 0 or less turns the random angle off.
    if (Limit <= 0) return direction;
    int32_t degrees = Random::Shared().Range(Least, Limit);
    if (Random::Shared().Range(0, 2) == 1) degrees = -degrees;
    return Rotate(AngleAxis(float(degrees), Up), direction);
  }
};

/// The gap below which a hero with this weapon backs off.
float TooCloseFor(const DataEquipWeapon& weapon) {
  // The setting is a share of the weapon's attack distance. A distance of 6 with a share of 0.5
  // makes the hero back off below 3.
  float share = weapon.IsMeleeType() ? GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoDashDistanceMelee)
                                     : GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoDashDistance);
  return DataCharacterExtension::ConvertIntToDistance(weapon.WeaponMaster()->AttackDistance) * share;
}

}  // namespace

Task<> HeroDash::DashAsync(Vec3 target, float speed) {
  if (_hero->IsDash() || !_hero->CanAct()) co_return;
  if (_hero->StatusHero()->IsDashReady()) {
    // A dash that was ready settles the one taken ahead, so the player may take one ahead again.
    _isAhead = false;
  } else if (_autoDashDispose.IsActive() && !_isAhead) {
    // The dash isn't ready, but the driver is on and none has been taken ahead yet. A second one
    // is refused until a dash has started in its own time.
    _isAhead = true;
  } else {
    auto battle = BattleManager::Instance();
    // Only the hero under the player's control explains the refusal; others are refused silently.
    if (_hero == battle->PlayerManager()->ControlHero())
      battle->UI()->ShowTextAsync(E_Localize::NotReadyDashSkill, 2.5f, E_FrameColor::Blue).Forget();
    co_return;
  }
  _hero->Enter(Mode::Dashes, DashAndAttack(target, speed));
  // Also ends when the hero no longer exists.
  co_await Until([this] { return !_hero || !_hero->IsDash(); });
}

Routine HeroDash::DashAndAttack(Vec3 target, float speed) {
  // Has to come before the rush, so that LeadsOnAfterDash counts only what the player asks for
  // during this dash.
  _hero->_control->BeginDash();
  _hero->StatusHero()->UseDash();
  {
    DisposeObject tellEnd(nullptr, [this] {  // also where something else has cut it short
      if (_hero && _hero->_mode > Mode::Halted) _hero->_subjectDashEnd.Send();
    });
    // The block closes right after the rush, so listeners hear of the end before the pause and the
    // attack.
    co_await Rush(target, speed);
  }
  // The player's order wins: no turn to the foe, no pause and no attack mode.
  if (_hero->_control->LeadsOnAfterDash()) co_return;
  auto foe = _hero->Target();
  if (foe && GlobalConfigMaster::GetInt(E_GlobalConfig::DisableDashLookDirect) != 1) {
    _hero->LookAtDirect(foe->GetNode().Position());
  }
  co_await Delay(GlobalConfigMaster::GetFloat(E_GlobalConfig::DashEndWait));
  _hero->AttackMode(true);
}

Routine HeroDash::Rush(Vec3 target, float speed) {
  // The target gives only the direction. The loop below runs along the hero's forward, so this
  // turn must come first.
  _hero->LookAtDirect(target);
  _hero->_subjectDashStart.Send();
  // The lower bound keeps a dash speed of 0 or less from halting the hero or driving it backwards.
  float moveSpeed = std::min(speed * std::max(_hero->StatusHero()->DashSpeed(), 0.001f),
                             GlobalConfigMaster::GetFloat(E_GlobalConfig::DashSpeedMax));
  SoundExtension::PlayBattleSe("se_dash", 0.6f);
  ShowEffectAsync().Forget();

  float dashTime = GlobalConfigMaster::GetFloat(E_GlobalConfig::DashTime);
  float timeLimit = GlobalConfigMaster::GetFloat(E_GlobalConfig::DashExceptionTime);
  bool endsByDistance = GlobalConfigMaster::GetInt(E_GlobalConfig::DashCalcurateMode) == 0;
  float leftOut = DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(E_GlobalConfig::DashAdjustRate));
  float distance = moveSpeed * dashTime, travelled = 0, time = 0;
  Vec3 last = _hero->GetNode().Position();

  // Ends by distance or by time, as the setting says. At speed 10 for 0.3 seconds the distance is
  // 3, and with 0.1 left out the run ends at 2.7.
  while (endsByDistance ? travelled < distance * (1 - leftOut) : time < dashTime) {
    _hero->SetMoveAnimationSpeed(1, 1);
    _hero->SetVelocity(_hero->GetNode().Forward() * moveSpeed);
    time += BattleTime::GetDeltaTime(_hero->MyTeam());
    _hero->_subjectDash.Send();
    co_await NextFrame();

    // Measured after the frame, so it counts the way really covered. A hero held up by an obstacle
    // gains little, and then the time limit ends the dash.
    Vec3 position = _hero->GetNode().Position();
    travelled += Distance(std::exchange(last, position), position);
    if (travelled > distance || time >= timeLimit) break;
  }
  _hero->Stop();
  // Searches from the new place, so that DashAndAttack turns to a foe chosen there.
  _hero->SearchTarget();
}

Task<> HeroDash::ShowEffectAsync() {
  auto effect = co_await BattleManager::Instance()->Util()->CreateEffectAsync(
      "effect_dash_white", _hero->GetPosition(E_CharacterPosition::Center), 2, &_hero->GetNode(), 1);
  if (effect) effect->SetForward(-_hero->GetNode().Forward());
}

void HeroDash::StartAuto() {
  _autoDashDispose = EveryFrame().Subscribe(_hero.get(), [this, timer = 0.0f]() mutable {
    // Goes on counting while a dash is held back below, so one that is overdue starts in the first
    // frame that allows it.
    timer += Time::Delta();
    if (timer < GlobalConfigMaster::GetFloat(E_GlobalConfig::DashAutoCooltime)) return;
    if (_hero->_mode == Mode::Walks || _hero->IsPlayingSkill()) return;
    // Since the dash must be ready, the driver never takes one ahead in DashAsync and never causes
    // the refusal text. ChooseAutoDirection needs the target.
    if (!_hero->CanAct() || !_hero->StatusHero()->IsDashReady() || !_hero->Target()) return;
    DashAsync(_hero->GetNode().Position() + ChooseAutoDirection(), 1).Forget();
    timer = 0;
  });
}

Vec3 HeroDash::ChooseAutoDirection() {
  auto target = _hero->Target();
  Vec3 position = _hero->GetNode().Position(), targetPosition = target->GetNode().Position();
  auto steered = _hero->_control->SteeredDirection();
  Vec3 aim = steered ? position + *steered : targetPosition;
  float gap = DistanceXZ(_hero->Collider()->ClosestPoint(aim), target->Collider()->ClosestPoint(aim));
  // With this setting a pad direction serves one automatic dash. It has been read above, before it
  // is forgotten.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AutoDashPadDirectionReset) == 1) {
    _hero->_control->ForgetSteeredDirection();
  }

  auto back = DashTurn::Sharp(GlobalConfigMaster::GetInt(E_GlobalConfig::DashBackRandomAngle));
  auto type = E_AutoDashType(OptionSaveData::Instance()->DashTypeIndex);
  if (type == E_AutoDashType::Back) return back.Apply(position - aim);
  if (type == E_AutoDashType::Balance && gap < TooCloseFor(*_hero->_dataHero->DataEquipWeapon())) {
    // Backs away from the foe itself, even where the pad points elsewhere.
    return back.Apply(position - targetPosition);
  }
  // Near the aim the turn has a least angle, so the hero swerves; farther off it may run straight.
  bool isClose = gap <= GlobalConfigMaster::GetFloat(E_GlobalConfig::DashRandomAngleCloseCheck);
  auto turn = isClose ? DashTurn::Sharp(GlobalConfigMaster::GetInt(E_GlobalConfig::DashRandomAngleClose))
                      : DashTurn{0, GlobalConfigMaster::GetInt(E_GlobalConfig::DashRandomAngle)};
  // The height is left out, so the dash stays level: from (0, 0, 0) to an aim at (3, 1, 4) it is
  // (3, 0, 4) before the turn.
  return turn.Apply({aim.x - position.x, 0, aim.z - position.z});
}
