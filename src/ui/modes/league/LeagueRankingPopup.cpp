/*
 * Fills the rows of the league's ranking and the window that lists them. A row made from a ranking
 * entry and the player's own row both go through Show, so the two are drawn alike. The window
 * sorts and binds its list before it opens, then waits for input and hides.
 */
#include "ui/modes/league/LeagueRankingPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/modes/OtherPlayer.h"
#include "ui/modes/ranking/RankingPopup.h"

Task<> LeagueRankViewItem::InitializeAsync(Ref<DataRank> score) {
  // In the player's own entry the stored hero takes the place of the ranked one, which keeps it
  // the same as in the row made from MyScore.
  Show(score->Nick(), score->Score(), score->Rank(),
       score->Uid() == Ranker::Uid() ? Ranker::StoredHeroId(true) : score->HeroId());
  co_return;
}

Task<> LeagueRankViewItem::InitializeAsync(Ref<MyScore> myScore, Ref<DataRank> serverRank) {
  Show(PlaySession::CurrentUser()->NickName(), myScore ? myScore->score() : 0, serverRank->Rank(),
       Ranker::StoredHeroId(true));
  // Both the score and its cache may be null, which counts as not having fought. Somebody who has
  // fought but has no rank yet reads when the ranking refreshes, anybody else that they are
  // unranked.
  const bool hasFought = myScore && myScore->cache() && myScore->cache()->battle_count() > 0;
  UIExtension::Set(
      _unranked, hasFought ? RankingPopup::RefreshTip(E_Localize::PVP_RANKING_DESC) : Localize::Get("LeagueUnranked"));
  co_return;
}

void LeagueRankViewItem::Show(const std::string& nick, int64_t score, int32_t rank, int32_t heroId) {
  OtherPlayer::ShowName(_name, nick);
  UIExtension::Set(_score, Format("{0:N0}", score));
  // Rank 0 means no rank: it shows as a dash and turns on the _unranked text.
  _rank->Show(rank, rank == 0 ? "-" : std::to_string(rank));
  UIExtension::SetActive(_unranked, rank == 0);
  OtherPlayer::ShowHero(_characterIcon, heroId);
}

void LeagueRankingPopupListViewItem::UpdateData(const Ref<DataRank>& rank) {
  _meFrame->SetActive(rank->Uid() == Ranker::Uid());
  _rankView->InitializeAsync(rank).Forget();
}

List<Ref<DataRank>> LeagueRankingPopup::RowsOf(const PvpRankScoreList& scoreList) {
  // A ranking without a list gives an empty window, not an error.
  if (!scoreList.list) return {};
  auto rows = scoreList.list.Select([](auto& row) { return New<DataRank>(row->Uid, row); });
  rows.SortBy([](auto& row) { return row->Rank(); });
  return rows;
}

Task<> LeagueRankingPopup::ShowAsync(Ref<PvpRankScoreList> scoreList) {
  UIExtension::Set(_tip, RankingPopup::RefreshTip(E_Localize::PVP_RANKING_DESC));
  _listView->Initialize();
  _listView->SetList(RowsOf(*scoreList));

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
