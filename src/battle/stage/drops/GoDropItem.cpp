/*
 * Throws a drop in an arc, waits until the hero is near or touches it, flies it to him and then
 * raises _subjectGet; removing the drop is left to the listener. The same object can be thrown
 * again, so OnDisable raises _throw, and a coroutine that carries an older number ends after its
 * next wait. _isSent allows one flight at a time.
 */
#include "battle/stage/drops/GoDropItem.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/ChaseMoveHelper.h"
#include "battle/stage/teams/PlayerManager.h"
#include "engine/core/Easing.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "engine/scene/NodeTweens.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SceneNames.h"

namespace {

void ShowPart(const Handle<Node>& part, bool shows) {
  if (part) part->SetActive(shows);
}

}  // namespace

void GoDropItem::OnEnable() {
  if (ActiveEnable()) Play();
}

void GoDropItem::OnDisable() {
  // Ends any flight still waiting from this throw.
  ++_throw;
  _isSent = false;
  _timerDispose.Dispose();
  StopWatching();
  StopFalling();
  if (_rotationRoot) Tween::KillAll(_rotationRoot.get());
}

void GoDropItem::SetPhase(Phase phase) {
  ShowPart(_groundRoot, phase == Phase::Grounded);
  // Lying on the ground only adds a part: the default one stays visible until the flight begins.
  if (phase == Phase::Grounded) return;
  ShowPart(_defaultRoot, phase == Phase::Drop);
  ShowPart(_moveRoot, phase == Phase::MoveToPlayer);
  if (_trail && phase == Phase::MoveToPlayer) _trail->SetEnabled(true);
}

void GoDropItem::Play() {
  GetNode().SetActive(true);
  SetPhase(Phase::Drop);
  if (_trail) {
    _trail->Clear();
    _trail->SetEnabled(false);
  }
  StopFalling();
  GetNode().SetRotation(Euler(Vec3(0)));  // its last flight has turned it
  _isGrounded = false;
  Throw();
  WatchForHero();
}

void GoDropItem::Throw() {
  auto& random = Random::Shared();
  Handle<Node> node = &GetNode();
  Vec3 start = node->Position(), offset(0, _mesh ? _mesh->WorldBounds().Extents().y : 0.25f, 0);
  offset.x = random.Range(-1.0f, 1.0f);
  offset.z = random.Range(-1.0f, 1.0f);
  // Also from one who was slain in the middle of a leap.
  Vec3 landing = BattleManager::Instance()->Util()->GetNearestPosition(start * Vec3(1, 0, 1) + offset);
  // Power 0 gives two legs of 1 second and an apex at height 1; power 1 gives legs of 1.5 seconds
  // and height 4.
  float power = random.Range(0.0f, 1.0f), leg = (power + 2) * 0.5f;
  Vec3 apex = start + (landing - start) * 0.5f;
  apex.y = 1 + 3 * power;

  Sequence fall(this);
  fall.Append(MoveTo(node, apex, leg).OnEnd([this] { OnFallDownStart(); }));
  fall.Append(MoveTo(node, landing, leg).Ease(Easing::OutBounce));
  _dropSequence = fall.Ease(Easing::OutExpo).OnEnd([this] { OnGrounded(); });
  // Half of the total time, yet the drop is practically down: with OutExpo over the whole sequence
  // about 97% of it has played by then. From here on the drop may fly to the hero.
  _timerDispose = Timer(leg).Subscribe(this, [this] {
    _isGrounded = true;
    SetPhase(Phase::Grounded);
  });
  if (!_rotationRoot) return;
  Vec3 angles = _rotationRoot->LocalAngles();
  RotateTo(_rotationRoot, {angles.x, angles.y, 1080}, power + 2).Ease(Easing::OutExpo);
}

void GoDropItem::StopFalling() {
  if (_dropSequence) _dropSequence->Kill();
  Tween::KillAll(&GetNode());
}

void GoDropItem::WatchForHero() {
  StopWatching();
  // With a collider, touch alone picks the drop up, without a flight. Otherwise _awaitedHero is
  // set, and Update measures the distance.
  if (Get<Collider>()) {
    _touchDispose = GetNode().Ensure<CollisionEventHandler>()->OnEnterTrigger().Subscribe([this](Collider& other) {
      if (other.GetNode().HasTag(Const::TAG_Player)) _subjectGet.Send(this);
    });
    return;
  }
  _awaitedHero = BattleManager::PlayersHero();
  // The config holds hundredths of a unit: 150 becomes 1.5.
  _range = float(GlobalConfigMaster::GetInt(E_GlobalConfig::BaseItemRange)) * 0.01f;
  _frameSkip = GlobalConfigMaster::GetInt(E_GlobalConfig::DropItemFrameSkipCount);
  _framesSkipped = 0;
}

void GoDropItem::StopWatching() {
  _awaitedHero = nullptr;
  _touchDispose.Dispose();
}

void GoDropItem::Update() {
  if (!_awaitedHero || _awaitedHero->IsDie() || BattleManager::Instance()->Phase() == BattlePhase::Ending) return;
  // A count of 3 measures on every third frame, 0 or 1 on each frame.
  if (++_framesSkipped < _frameSkip) return;
  _framesSkipped = 0;
  // The hero's ItemRange is a share on top: a range of 1.5 with 0.2 reaches 1.8.
  float reach = _range + _range * _awaitedHero->StatusHero()->ItemRange();
  if (Distance(_awaitedHero->GetNode().Position(), GetNode().Position()) <= reach) MoveToPlayerAsync().Forget();
}

Task<> GoDropItem::MoveToPlayerAsync() {
  if (std::exchange(_isSent, true)) co_return;
  int32_t number = _throw;
  _awaitedHero = nullptr;  // a touch still counts
  // Waits a frame even for a drop that already lies there, and callers that loop over drops rely
  // on it.
  do {
    co_await NextFrame();
    if (number != _throw || IsDestroyed()) co_return;
  } while (!_isGrounded);

  // Cleared again, because Play may have run during the wait and set it anew, as it does for icon
  // drops that are sent before they are thrown.
  _awaitedHero = nullptr;
  StopFalling();
  OnStartMoveToPlayer();
  co_await FlyAsync(number);
}

Task<> GoDropItem::FlyAsync(int32_t number) {
  // If the hero is gone, _isSent is cleared so that the drop can be sent again later. On an older
  // throw number the flag isn't touched, as it then belongs to the newer throw.
  auto goesOn = [&] { return number == _throw && (_isSent = bool(BattleManager::PlayersHero())); };
  co_await Delay(Random::Shared().Range(0.0f, 0.25f));
  if (!goesOn()) co_return;

  SetPhase(Phase::MoveToPlayer);
  Handle<Node> node = &GetNode();
  // Taken before the hop upwards; it serves as the first heading of the chase.
  Vec3 direction = BattleManager::PlayersHero()->GetNode().Position() - node->Position();
  co_await MoveTo(node, node->Position() + Vec3(0, 2, 1), 0.25f);
  if (!goesOn()) co_return;

  // Speed 20 is already the maximum, so only the turn rate grows: from 5 to 20 after half a
  // second.
  ChaseMoveHelper chase(node, direction, 20, 5);
  node->SetForward({direction.x, 0, direction.z});
  // Follows the hero's current position. The check after each wait ensures that he exists when the
  // condition is evaluated again.
  while (chase.Update(BattleTime::DeltaTime(), BattleManager::PlayersHero()->GetNode().Position())) {
    co_await NextFrame();
    if (!goesOn()) co_return;
  }
  // Must stay last, since listeners may return the node to its pool or destroy it.
  _subjectGet.Send(this);
}
