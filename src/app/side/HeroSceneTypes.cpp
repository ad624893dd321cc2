/*
 * Adds the component classes of the hero, team edit and lobby scenes to the one shared
 * TypeRegistry, grouped by scene.
 */
#include "app/side/HeroSceneTypes.h"

#include "app/side/LobbyScrollViewMain.h"
#include "app/side/ScCharacterPresenter.h"
#include "app/side/ScLobbyPresenter.h"
#include "app/side/ScTeamEditPresenter.h"
#include "app/side/ScTeamEditView.h"
#include "engine/core/TypeRegistry.h"

void RegisterHeroSceneTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<ScCharacterPresenter, ScCharacterEvolutionAnimationPresenter>();
  types.Add<ScTeamEditPresenter, ScTeamEditDebugPresenter, ScTeamEditView, TeamEditMainCharacterView,
            TeamEditCharacterListView, TeamEditCharacterListViewItem>();
  types.Add<ScLobbyPresenter, ScLobbyMenuView, ScLobbyCharacterView>();
  // LobbyWorld is named beside its base LobbyScrollViewMainItem, so that both page classes are
  // registered.
  types.Add<LobbyScrollViewMain, LobbyScrollViewMainItem, LobbyWorld>();
}
