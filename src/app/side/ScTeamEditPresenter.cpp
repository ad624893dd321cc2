/*
 * Joins the model and the view in a circle. A click on a panel's change button opens the list, a
 * click in the list changes the model, and the model's events redraw the panels concerned. The
 * click handlers never redraw a hero themselves.
 */
#include "app/side/ScTeamEditPresenter.h"

#include "app/scene/SceneHeaderUseCase.h"
#include "app/scene/SceneMove.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/team/UserTeamModel.h"

Task<> ScTeamEditPresenter::InitializeAsync() {
  using Hero = ScTeamEditModel::Hero;
  _model = ScTeamEditUseCase::GetModel();
  co_await InitializeSceneHeaderView(New<SceneHeaderUseCase>()->GetModel(*this));
  co_await _view->InitializeAsync(_model->MainCharacter(), _model->SubCharacter(), _model->Characters());
  _view->TeamSlotButtonView()->Toggle(_model->CurrentTeam()->Index());

  _view->OnClickInfo().Subscribe(this, [](const Hero& hero) { SceneMove::ToCharacter(hero->Uid()); });
  _view->OnClickChange().Subscribe(this, [this](const Hero& hero) {
    // Has to be noted before the list opens, as a click there brings just the hero who comes, not
    // the one who goes.
    _currentSelect = hero;
    return _view->ShowListAsync();
  });
  _view->OnClickListCharacter().Subscribe(this, [this](const Hero& hero) {
    // Where the player picks the same hero again, the model does nothing and the list just closes.
    _model->ChangeCharacter(_currentSelect, hero);
    return _view->HideListAsync();
  });
  _model->OnChangedMain().Subscribe(this, [this](const Hero& hero) { return _view->ChangeMainAsync(hero); });
  _model->OnChangedSub().Subscribe(this, [this](const Hero& hero) { return _view->ChangeSubAsync(hero); });
}
