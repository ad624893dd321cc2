/*
 * Holds a ranking row with separate texts for display, and makes its icon hero on first request.
 */
#include "domain/data/social/DataRank.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "master/hero/HeroMaster.h"

DataRank::DataRank(std::string uid, const Ref<DTO>& dto)
    : _row(*dto), _scoreForDisplay(Format("{0:N0}", dto->Score)), _nickForDisplay(dto->Nick) {
  _row.Uid = std::move(uid);
}

const Ref<DataCharacterHero>& DataRank::Character() {
  if (_character) return _character;
  // The fallback is written into the row, so HeroId and Dto report it from then on.
  if (_row.HeroId == 0) _row.HeroId = HeroMaster::GetList().First()->id;
  return _character = DataCharacterHero::CreateHeroForIcon(_row.HeroId);
}
