#pragma once

class UserCharacterModel;
class UserTeamModel;

/// The player's teams while they are edited. Nothing of it is saved.
class ScTeamEditModel : public Object {
public:
  using Hero = Ref<UserCharacterModel>;

  ScTeamEditModel(int32_t currentIndex, const List<Ref<UserTeamModel>>& teams, const List<Hero>& characters);

  const Ref<UserTeamModel>& CurrentTeam() const { return _currentTeam; }
  const Hero& MainCharacter() const { return _main.Character; }
  const Hero& SubCharacter() const { return _sub.Character; }
  const List<Hero>& Characters() const { return _characters; }

  /// `target` takes the place of `current`; where it had the other place, the two change places.
  void ChangeCharacter(Hero current, Hero target);
  void ChangeTeam(int32_t index);

  Observable<Hero>& OnChangedMain() { return _main.Changed; }
  Observable<Hero>& OnChangedSub() { return _sub.Changed; }
  Observable<Ref<UserTeamModel>>& OnChangeTeam() { return _subjectChangeTeam; }

private:
  struct CharacterSet {
    void SetCharacter(const Hero& hero);

    Hero Character;
    Subject<Hero> Changed;
  };

  List<Ref<UserTeamModel>> _teams;
  List<Hero> _characters;
  Ref<UserTeamModel> _currentTeam;
  CharacterSet _main, _sub;
  Subject<Ref<UserTeamModel>> _subjectChangeTeam;
};

struct ScTeamEditUseCase {
  /// The save knows no teams. So there is one: the hero in play, and the first other one, or the same once more.
  static Ref<ScTeamEditModel> GetModel();
};
