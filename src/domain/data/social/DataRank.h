#pragma once
#include "engine/core/Fields.h"

class DataCharacterHero;

/// One row of a ranking. Whoever knows what its score means may change how score and name are shown.
class DataRank : public Object {
public:
  struct DTO : Record {
    int64_t Score = 0;
    std::string Nick;
    int32_t Rank = 0, HeroId = 0, Server = 0;
    std::string Uid;
    FIELDS(Score, Nick, Rank, HeroId, Server, Uid)
  };

  /// This uid counts, not that of the record.
  DataRank(std::string uid, const Ref<DTO>& dto);
  Ref<DTO> Dto() const { return New<DTO>(_row); }

  const std::string& Uid() const { return _row.Uid; }
  int64_t Score() const { return _row.Score; }
  int32_t Rank() const { return _row.Rank; }
  const std::string& Nick() const { return _row.Nick; }
  int32_t HeroId() const { return _row.HeroId; }
  int32_t Server() const { return _row.Server; }
  /// For the icon; the first of all heroes where the row names none.
  const Ref<DataCharacterHero>& Character();

  const std::string& ScoreForDisplay() const { return _scoreForDisplay; }
  const std::string& NickForDisplay() const { return _nickForDisplay; }
  /// 0 where the view's own will do.
  int32_t CustomFontSize() const { return _customFontSize; }
  void SetScoreString(std::string text) { _scoreForDisplay = std::move(text); }
  void SetNick(std::string text) { _nickForDisplay = std::move(text); }
  void SetCustomFontSize(int32_t size) { _customFontSize = size; }

private:
  DTO _row;
  Ref<DataCharacterHero> _character;
  std::string _scoreForDisplay, _nickForDisplay;
  int32_t _customFontSize = 0;
};
