/*
 * Keeps the teams under edit and tells subscribers which place has a new hero. Main and sub are
 * each held in a CharacterSet that sends its own event; ChangeCharacter writes both back to the
 * team afterwards, while ChangeTeam reads them from it.
 */
#include "app/side/ScTeamEditModel.h"

#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/team/UserTeamModel.h"

ScTeamEditModel::ScTeamEditModel(int32_t currentIndex, const List<Ref<UserTeamModel>>& teams,
                                 const List<Hero>& characters)
    : _teams(teams.Copy()), _characters(characters.Copy()), _currentTeam(teams[currentIndex]) {
  _main.Character = _currentTeam->Main();
  _sub.Character = _currentTeam->Sub();
}

void ScTeamEditModel::CharacterSet::SetCharacter(const Hero& hero) {
  // Stored before it is sent, so that a subscriber who asks the model back gets the new hero.
  Character = hero;
  Changed.Send(hero);
}

void ScTeamEditModel::ChangeCharacter(Hero current, Hero target) {
  if (current == target) return;
  // A `current` that isn't the main hero counts as the sub one. Where one hero fills both places,
  // main is the one that changes.
  const bool isMain = _main.Character->Uid() == current->Uid();
  (isMain ? _main : _sub).SetCharacter(target);
  CharacterSet& other = isMain ? _sub : _main;
  // With A as main and B as sub, ChangeCharacter(A, B) first makes main B, then finds B in sub and
  // puts A there. Between the two events both places hold B.
  if (other.Character->Uid() == target->Uid()) other.SetCharacter(current);
  _currentTeam->Update(_main.Character, _sub.Character);
}

void ScTeamEditModel::ChangeTeam(int32_t index) {
  if (_teams[index] == _currentTeam) return;
  _currentTeam = _teams[index];
  _main.SetCharacter(_currentTeam->Main());
  _sub.SetCharacter(_currentTeam->Sub());
  _subjectChangeTeam.Send(_currentTeam);
}

Ref<ScTeamEditModel> ScTeamEditUseCase::GetModel() {
  const uint32_t inPlay = PlaySession::CurrentUser()->CurrentCharacterUid();
  auto heroes = New<UserCharacterUseCase>()->GetAll();
  auto main = heroes.Find([&](Ref<UserCharacterModel>& hero) { return hero->Uid() == inPlay; });
  auto sub = heroes.Find([&](auto& hero) { return hero != main; });
  return New<ScTeamEditModel>(0, List<Ref<UserTeamModel>>{New<UserTeamModel>(0, main, sub ? sub : main)}, heroes);
}
