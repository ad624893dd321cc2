/*
 * Draws the two heroes of the team and the list to choose from, and turns clicks into events that
 * carry a hero. Each change of a hero goes through ChangeAsync, which updates the status and the
 * panel together.
 */
#include "app/side/ScTeamEditView.h"

#include "base/motion/WaitForAnimatorTransition.h"
#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/team/UserTeamModel.h"
#include "engine/core/Format.h"
#include "ui/kit/icons/UICharacter3DView.h"

Task<> TeamEditMainCharacterView::InitializeAsync(Ref<UserCharacterModel> hero) {
  // Set before the first wait, so a click during loading already sends the new hero.
  _data = hero;
  UIExtension::Set(_name, hero->DataCharacter()->Name());
  UIExtension::Set(_level, Format("Lv.{0}", hero->Level()));
  // The first hero creates the 3D view; later ones are loaded into that same view.
  if (_character3DView) co_return co_await _character3DView->InitializeAsync(hero->DataCharacter(), _rawImage);
  _character3DView = co_await UIExtension::Create3dViewAsync(_rawImage, hero->DataCharacter());
}

void TeamEditCharacterListView::Initialize(const List<Ref<UserCharacterModel>>& heroes) {
  for (size_t i = 0; auto& cell : _cells.Resize(_template, heroes.size())) {
    // A copy for each cell, which its click handler keeps after the loop and the list are gone.
    const Ref<UserCharacterModel> hero = heroes[i++];
    cell->UpdateData(hero);
    cell->OnClick().Subscribe(this, [this, hero] { _subjectClick.Send(hero); });
  }
}

Task<> ScTeamEditView::InitializeAsync(Hero main, Hero sub, List<Hero> heroes) {
  // Hidden without an animation: nobody has asked for a change yet.
  UIExtension::SetActive(_characterListView, false);
  co_await ChangeMainAsync(main);
  co_await ChangeSubAsync(sub);
  for (auto& panel : {_main, _sub}) {
    // The hero is read at the click, not now, so the subscription stays right after an exchange.
    // The handle is captured by value because the list this loop runs over ends with it.
    panel->OnClickInfo().Subscribe(this, [this, panel] { _subjectInfo.Send(panel->Data()); });
    panel->OnClickChange().Subscribe(this, [this, panel] { _subjectChange.Send(panel->Data()); });
  }
  _characterListView->Initialize(heroes);
}

Task<> ScTeamEditView::ChangeAsync(Handle<TeamEditMainCharacterView> panel, Handle<CharacterStatusView> stats,
                                   Hero hero) {
  // This is no coroutine, so the status is set at the call itself, before anyone waits for the
  // panel.
  stats->Initialize(hero->DataCharacter());
  return panel->InitializeAsync(hero);
}

Task<> ScTeamEditView::UpdateTeamAsync(Ref<UserTeamModel> team) {
  co_await ChangeMainAsync(team->Main());
  co_await ChangeSubAsync(team->Sub());
}

Task<> ScTeamEditView::MoveListAsync(bool shows) {
  // The list is switched at once in both directions: it is there when "Show" begins, and gone
  // already when "Hide" begins. The task lasts as long as the animator's transition.
  UIExtension::SetActive(_characterListView, shows);
  shows ? _bottomAnimator->SetTrigger("Show") : _bottomAnimator->SetTrigger("Hide");
  return WaitForAnimatorTransition(_bottomAnimator);
}
