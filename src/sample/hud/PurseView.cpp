#include "sample/hud/PurseView.h"

#include "sample/hud/Purse.h"

void PurseView::Start() {
  Purse::Current().Coins.Subscribe(this, [this](int64_t coins) { _coins->Show(coins); });
  Purse::Current().Gems.Subscribe(this, [this](int64_t gems) { _gems->Show(gems); });
}
