#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "master/mode/PvpLeagueMaster.h"

/// Where a week's score stands between its league and the next. Its piece is `LeagueProgress`.
class LeagueProgressView : public Component {
public:
  /// Null above the last league.
  static Ref<PvpLeagueMaster> GetLeagueByScore(int32_t score);

  Task<> InitializeAsync(int32_t score);
  Task<> UpdateLeagueIcon();
  /// Moves up to a league that the score reaches, never down.
  void UpdateProgress(int32_t score);

private:
  Ref<PvpLeagueMaster> Neighbour(int32_t step) const;

  Ref<PvpLeagueMaster> _league;

  Handle<Slider> _slider;
  Handle<Text> _txtProgress, _txtCurrentGrade, _txtNextGrade;
  Handle<Image> _iconCurrent, _iconNext;
  FIELDS(_slider, _txtProgress, _txtCurrentGrade, _txtNextGrade, _iconCurrent, _iconNext)
};
