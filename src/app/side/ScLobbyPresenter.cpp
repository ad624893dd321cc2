/*
 * Puts the two heroes of the team on the lobby's screen and lets the world button start a battle.
 * The team comes from ScTeamEditUseCase, the heroes load one after the other, and the header is
 * filled last.
 */
#include "app/side/ScLobbyPresenter.h"

#include "app/battle/BattleStartUseCase.h"
#include "app/scene/SceneHeaderUseCase.h"
#include "app/side/ScTeamEditModel.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Waits.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> ScLobbyCharacterView::InitializeAsync(Ref<UserCharacterModel> hero) {
  return UIExtension::LoadCharacterImageAsync(_characterImage, hero->DataCharacter());
}

Task<> ScLobbyPresenter::StartBattleAsync() {
  return New<BattleStartUseCase>()->BattleStartAsync(false, false, E_StartPanel::None);
}

Task<> ScLobbyPresenter::InitializeAsync() {
  auto team = ScTeamEditUseCase::GetModel();
  // `at` throws where the scene holds fewer than two character views.
  co_await _characterViews.at(0)->InitializeAsync(team->MainCharacter());
  co_await _characterViews.at(1)->InitializeAsync(team->SubCharacter());
  // The button is wired after both heroes have loaded, so a click before that starts nothing.
  _mainMenuView->OnClickWorld().Subscribe(this, [] { return StartBattleAsync(); });

  auto header = New<SceneHeaderUseCase>()->GetModel(*this);
  co_await InitializeSceneHeaderView(header);
  co_await _header->ActivateUserInfoPanel(header);
  co_await NextFrame();
}
