#pragma once
#include <vector>

#include "battle/stage/teams/ITeamManager.h"

/// Several teams as one, such as all that a side fights. It keeps none of them alive and always tells their present
/// members, so one of these serves a whole battle. On equal distances the earlier team wins.
class MultiTeamManager : public ITeamManager {
public:
  explicit MultiTeamManager(std::vector<Handle<ITeamManager>> teams);

  /// Good until the next call.
  const Members& Characters() const override;
  Handle<GoCharacterBase> GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const override;
  Handle<GoCharacterBase> GetClosestCharacter(Handle<GoCharacterBase> self,
                                              Handle<GoCharacterBase> exclusive = {}) const override;
  Handle<GoCharacterHero> GetMainHero() const override;

private:
  template <class Ask>
  Handle<GoCharacterBase> ClosestAnswer(Vec3 pos, Ask ask) const;

  std::vector<Handle<ITeamManager>> _teams;
  Subscriptions _relays;
  Members _joined;
};
