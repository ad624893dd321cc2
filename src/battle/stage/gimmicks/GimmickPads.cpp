/*
 * Makes floor pads act on characters that touch them: a fan pushes, a slowing tile applies an
 * effect, a jump pad throws and a teleport moves the player's hero. Each initializer subscribes to
 * the node's contact handler, and without one the pad does nothing. The callbacks outlive the
 * initializer, so they hold its arguments by value. They check the team of the collider before
 * they look for its character. The fan works on every stay, the others on entry, which is why the
 * slowing tile has to renew its contacts.
 */
#include "battle/stage/gimmicks/GimmickPads.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacter.h"
#include "engine/core/Waits.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Collider.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"

namespace {

// Tints the sign red for half a second and then white, whatever it was before. The handle is
// tested again because the pad may be gone after the wait.
Task<> FlashPadAsync(Handle<SpriteRenderer> sign) {
  sign->Color = {1, 0, 0, 1};
  co_await DelayMs(500);
  if (sign) sign->Color = {1, 1, 1, 1};
}

}  // namespace

Task<> GoGimmickFan::InitializeAsync(E_Direction4 direction, int32_t speed, int32_t length, E_Team team) {
  auto contacts = Get<CollisionEventHandler>();
  if (!contacts) co_return;
  auto reach = float(length);
  Vec3 wind = ConstExtension::ConvertWorldVector(direction);
  Get<BoxCollider>()->SetSize({1, 1, reach});
  // The box begins half a cell behind the pad's middle, at the edge of its cell: length 5 gives a
  // centre of 2 and covers -0.5 to 4.5.
  Get<BoxCollider>()->SetCenter({0, 0, reach * 0.5f - 0.5f});
  if (_fx) _fx->SetLocalScale({1, 1, reach / 9});
  GetNode().SetForward(wind);

  contacts->OnStay().Subscribe(this, [=, this](Collider& other) {
    auto side = TeamOf(other);
    // A neutral fan blows at every team, another only at its own. Colliders without a team are
    // left alone.
    auto character = side && (team == E_Team::Neutral || side == team) ? CharacterOf(other) : nullptr;
    if (!character) return;
    float away = InverseLerp(0, reach, Distance(GetNode().Position(), other.GetNode().Position()));
    // Speed is in tenths, and the wind weakens with distance down to half. At speed 500 and reach
    // 5 it is 40 at distance 1, and at distance 4 the floor holds it at 25.
    character->SetWindVelocity(wind * float(speed) * 0.1f * std::max(1 - away, 0.5f));
  });
  // Takes the wind back from whoever leaves, without asking for the team, as zero does no harm to
  // one who had none.
  contacts->OnExit().Subscribe(this, [](Collider& other) {
    if (auto character = LeaverOf(other)) character->SetWindVelocity(Vec3(0));
  });
}

Task<> GoGimmickFan::CreateTileAsync(int32_t length) {
  // Starts at 1 because the fan itself stands on the first cell: length 5 adds four tiles.
  for (int32_t i = 1; i < length; ++i) {
    auto tile = co_await MakeAsync("TestFanTile", &GetNode());
    tile->SetLocalPosition(Forward * float(i));
  }
}

Task<> GoGimmickSlowTile::InitializeAsync(E_Team team, E_Direction4 direction, int32_t, float radius) {
  _eventHandler = Get<CollisionEventHandler>();
  if (!_eventHandler) co_return;
  _collider->SetRadius(radius);
  // The radius is doubled to a diameter, so radius 0.5 leaves the effect at scale 1.
  if (_fxRoot) _fxRoot->SetLocalScale(radius * 2);
  GetNode().SetForward(ConstExtension::ConvertWorldVector(direction));

  auto slow = New<DataTimeEffect>(TimeEffectMaster::Get("MoveSpeedDownSlowTile"), 1, nullptr, 0);
  _eventHandler->OnEnterTrigger().Subscribe(this, [=](Collider& other) {
    auto side = TeamOf(other);
    // Refuses a character only if its team differs and neither side is neutral. So a neutral
    // character is slowed by a tile of any team, which the fan's test wouldn't allow.
    if (!side || (side != team && side != E_Team::Neutral && team != E_Team::Neutral)) return;
    if (auto character = CharacterOf(other)) character->ApplyTimeEffect(slow);
  });
}

// An entry is reported once per visit, so about every 0.3 seconds of battle time the collider is
// switched briefly to apply the effect again. Nothing happens while there is no handler.
void GoGimmickSlowTile::Update() {
  if (!_eventHandler || (_sinceRenewal += BattleTime::DeltaTime()) <= 0.3f) return;
  _sinceRenewal = 0;
  _eventHandler->ColliderOnOffTimer(0.01f);  // all who stand on it enter anew
}

Task<> GoGimmickJump::InitializeAsync(Vec3 target, Handle<GimmickCreatorJump> settings) {
  auto contacts = Get<CollisionEventHandler>();
  if (!contacts) co_return;
  contacts->OnEnterTrigger().Subscribe(this, [=, this](Collider& other) {
    auto character = TeamOf(other) ? CharacterOf(other) : nullptr;
    if (!character || character->Data()->MoveType() == E_MoveType::Flying) return;
    // Longer throws take longer: with distances 3 to 10 and times 1 to 2, a target 6.5 away is
    // reached in 1.5 seconds. The distance counts from where the character stands at the touch.
    float far = InverseLerp(settings->DistanceMin, settings->DistanceMax, Distance(character->Position(), target));
    FlashPadAsync(_spriteRenderer).Forget();
    character->Throw(target, Lerp(settings->TimeMin, settings->TimeMax, far));
  });
}

Task<> GoGimmickTeleport::InitializeAsync(Vec3 target) {
  auto contacts = Get<CollisionEventHandler>();
  if (!contacts) co_return;
  contacts->OnEnterTrigger().Subscribe(this, [=, this](Collider& other) {
    // A supporter of the hero's side stays behind, and mustn't take the hero along.
    if (TeamOf(other) == E_Team::Player && dynamic_cast<GoCharacterHero*>(CharacterOf(other).get()))
      CarryAsync(target).Forget();
  });
}

// Moves the hero under control, whichever hero touched the pad. Control and sight are taken away
// before the position changes, so the jump itself isn't seen and no input acts on it during the
// second of waiting.
Task<> GoGimmickTeleport::CarryAsync(Vec3 target) {
  FlashPadAsync(_spriteRenderer).Forget();
  Handle<BattleManager> battle = BattleManager::Instance();
  auto hero = battle->PlayerManager()->ControlHero();
  battle->Util()->CreateEffectAsync("fx_spawncircle", hero->Position(), 2).Forget();
  hero->ControlOff();
  hero->HideCharacter();
  hero->GetNode().SetPosition(target);
  battle->Util()->CreateEffectAsync("fx_spawncount", target + Up * 0.1f, 2).Forget();
  co_await DelayMs(1000);
  // The hero may have been removed during the wait.
  if (!hero) co_return;
  // Shown again even if it died or the battle is ending meanwhile; only the return of control
  // depends on that.
  hero->ShowCharacter();
  // Its revival and the next stage give control back themselves.
  if (!hero->IsDie() && battle->Phase() < BattlePhase::Ending) hero->ControlOn(battle->Controller());
}
