/*
 * Shows a score as a slider between the point where its league begins and the point where the next
 * one does. InitializeAsync chooses the league and has to come first, as UpdateProgress returns at
 * once without one. A null league stands for a score above the last league and gives a full slider
 * with no next icon.
 */
#include "ui/modes/league/LeagueProgressView.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "engine/core/Format.h"
#include "ui/kit/UIExtensionIcons.h"

Ref<PvpLeagueMaster> LeagueProgressView::GetLeagueByScore(int32_t score) { return UserPvpModel::LeagueOf(score); }

// Reads _league unchecked, so callers rule out null first. Gives null where no league has that
// grade, as at either end of the list.
Ref<PvpLeagueMaster> LeagueProgressView::Neighbour(int32_t step) const {
  return PvpLeagueMaster::GetList().Find([grade = _league->Grade + step](auto& row) { return row->Grade == grade; });
}

Task<> LeagueProgressView::InitializeAsync(int32_t score) {
  _league = GetLeagueByScore(score);
  co_await UpdateLeagueIcon();
  UpdateProgress(score);
}

Task<> LeagueProgressView::UpdateLeagueIcon() {
  constexpr const char* topIcon = "icon_pvp_rank";
  if (!_league) {
    UIExtension::Set(_txtCurrentGrade, "");
    UIExtension::Set(_txtNextGrade, "MAX");
    UIExtension::Set(_txtProgress, "");
    _slider->SetValue(1);
    UIExtension::SetActive(_iconNext, false);
    co_return co_await UIExtension::LoadCommonIconAsync(_iconCurrent, topIcon);
  }

  const auto next = Neighbour(1);
  UIExtension::SetActive(_iconNext, true);
  UIExtension::Set(_txtCurrentGrade, _league->LeagueIndex);
  UIExtension::Set(_txtNextGrade, next ? next->LeagueIndex : "");
  co_await UIExtension::LoadCommonIconAsync(_iconCurrent, _league->Icon);
  co_await UIExtension::LoadCommonIconAsync(_iconNext, next ? next->Icon : topIcon);
}

void LeagueProgressView::UpdateProgress(int32_t score) {
  if (_league && score >= _league->NextLeague) {
    _league = GetLeagueByScore(score);
    // The icons load in their own time, so the slider and the text below needn't wait for them.
    UpdateLeagueIcon().Forget();
  }
  if (!_league) return;

  const auto previous = Neighbour(-1);
  // A league begins where the one before it ends, and the first at 0. With 1000 as the previous
  // NextLeague and 2000 as this one, a score of 1250 gives 250 / 1000, a quarter of the slider,
  // while the text reads 1250/2000.
  const int32_t entry = previous ? previous->NextLeague : 0;
  _slider->SetValue(float(score - entry) / float(_league->NextLeague - entry));
  UIExtension::Set(_txtProgress, Format("{0}/{1}", score, _league->NextLeague));
}
