#pragma once
#include <string>

#include "domain/data/league/RebuiltTeam.h"

struct DataPlayerPVPDTO;

/// Another player's published team.
struct DataPlayerPVP : Object, RebuiltTeam {
  using DTO = DataPlayerPVPDTO;  ///< In "LeagueRecords.h".

  explicit DataPlayerPVP(const Ref<DTO>& dto);
  void Initialize(const Ref<DTO>& dto);

  /// Null where the team has no hero.
  Ref<DataCharacterHero> GetCharacterMain() const;
  /// The hero of the last ascension; null where there was none.
  Ref<DataCharacterHero> GetCharacterShadow() const;

  std::string uid, nick;
  int64_t battle_rate = 0;
  int32_t win = 0, lose = 0;
  int64_t play_time = 0;  ///< Seconds.
};
