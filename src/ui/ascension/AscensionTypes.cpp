/*
 * Connects the ascension screens to the rest of the game: one function registers their component
 * types, the other gives the side button its action.
 */
#include "ui/ascension/AscensionTypes.h"

#include "base/App.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/E_Contents.h"
#include "ui/ascension/AscendPopup.h"
#include "ui/ascension/AscendPopupShopView.h"
#include "ui/ascension/AscendRewardView.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/ascension/AscendUpgradeInfoPopup.h"
#include "ui/ascension/ExchangePopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"

// A new component of this folder has to be added here too, or prefabs that name it can't find its
// type.
void RegisterAscensionTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<AscendPopup, AscendConfirmPopup, AscendRewardView, ExchangePopup>();
  types.Add<AscendPopupShopView, AscendShopPopup, AscendShopPopupItem>();
  types.Add<AscendUpgradeInfoPopup, AscendUpgradeInfoPopupItem, AscendStatusUpPopup>();
}

void WireAscension(BattleUI& ui) {
  ui.Side("ascend").Wire([]() -> Task<> {
    co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Ascend);
    // Read after the introduction has ended, so the popup opens for the stage the player is on at
    // that moment.
    const Ref<DataWorld> world = App::Session()->SceneParam()->DataWorld;
    co_await OpenWindow<AscendPopup>(world->World(), world->StageIndex());
  });
}
