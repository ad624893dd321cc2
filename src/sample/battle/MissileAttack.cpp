/*
 * Rents missiles and launches them in a flat fan towards the foe, or straight ahead when there is
 * none.
 */
#include "sample/battle/MissileAttack.h"

#include "sample/battle/FlyingShot.h"
#include "sample/battle/Props.h"

void MissileAttack::Shoot() {
  auto fighter = Get<Fighter>();
  Vec3 direction = GetNode().Forward();
  if (auto& foe = fighter->Foe()) direction = foe->GetNode().Position() - GetNode().Position();
  direction.y = 0;
  direction = Normalize(direction);

  const Vec3 start = GetNode().Position() + direction * 0.7f + Vec3(0, _height, 0);
  for (int32_t i = 0; i < _count; ++i) {
    // Centres the fan: with a spread of 12, three missiles turn by -12, 0 and 12 degrees, two by
    // -6 and 6.
    const float turn = (float(i) - float(_count - 1) * 0.5f) * _spread;
    Handle<Node> shot = Props::Rent(_missile, start);
    shot->SetForward(Rotate(AngleAxis(turn, Up), direction));
    shot->Get<FlyingShot>()->Launch(fighter, _strength);
  }
}
