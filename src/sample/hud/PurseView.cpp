/*
 * Passes the coins and gems of Belongings on to the two counting numbers.
 */
#include "sample/hud/PurseView.h"

#include "sample/saves/Belongings.h"

void PurseView::Start() {
  Belongings::Current().Coins.Subscribe(this, [this](int64_t coins) { _coins->Show(coins); });
  Belongings::Current().Gems.Subscribe(this, [this](int64_t gems) { _gems->Show(gems); });
}
