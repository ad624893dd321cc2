/*
 * Calls Fighter::Rise _seconds after each fall, which fills the health and enters the arena again.
 */
#include "sample/battle/RiseAgain.h"

#include "engine/core/Waits.h"

void RiseAgain::Awake() {
  auto fighter = Get<Fighter>();
  fighter->OnFall().Subscribe(this,
                              [this, fighter] { Timer(_seconds).Subscribe(this, [fighter] { fighter->Rise(); }); });
}
