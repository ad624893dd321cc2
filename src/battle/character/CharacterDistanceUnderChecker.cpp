/*
 * Compares, every frame, each team member's distance with a limit and sends only the changes, with
 * `_activeList` holding the last answer for each character.
 */
#include "battle/character/CharacterDistanceUnderChecker.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"

void CharacterDistanceUnderChecker::Start(E_Team targetTeam, Handle<Node> parent, float checkDistance) {
  _dispose = EveryFrame().Subscribe(parent.get(), [=, this] {
    // A receiver may drop the last reference to this checker, which must outlive the loop.
    Ref<CharacterDistanceUnderChecker> keep(this);
    for (auto character : BattleManager::Instance()->Util()->GetTeamManager(targetTeam)->Characters()) {
      // A receiver may also call `Dispose` midway; going on would fill the emptied list again.
      if (!character || !_dispose.IsActive()) continue;
      bool isInside = !character->IsDie() && Distance(character->Position(), parent->Position()) <= checkDistance;
      // A new entry starts as false, so somebody first seen outside causes no event.
      if (std::exchange(_activeList.Ensure(character), isInside) != isInside)
        (isInside ? _subjectActive : _subjectRelease).Send(character);
    }
  });
}

void CharacterDistanceUnderChecker::Dispose() {
  _dispose.Dispose();
  // The list is swapped out before sending, so a receiver that calls `Dispose` again finds it
  // empty.
  for (auto& [character, isInside] : std::exchange(_activeList, {})) {
    if (character) _subjectRelease.Send(character);
  }
}
