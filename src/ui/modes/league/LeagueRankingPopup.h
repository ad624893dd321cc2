#pragma once
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/league/MyScore.h"
#include "domain/data/social/DataRank.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/modes/ranking/RankMark.h"

/// One row of the league's ranking.
class LeagueRankViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<DataRank> score);
  /// The player's own, with a score that may be ahead of the ranking, or null.
  Task<> InitializeAsync(Ref<MyScore> myScore, Ref<DataRank> serverRank);

private:
  void Show(const std::string& nick, int64_t score, int32_t rank, int32_t heroId);

  Handle<PlainText> _name;
  Handle<Text> _score;
  Handle<RankMark> _rank;
  Handle<CharacterIconView> _characterIcon;
  Maybe<Text> _unranked;  // shows until there is a rank
  FIELDS(_name, _score, _rank, _characterIcon, _unranked)
};

class LeagueRankingPopupListViewItem : public ListItemViewAnimation<Ref<DataRank>> {
  Handle<Node> _meFrame;
  Handle<LeagueRankViewItem> _rankView;
  FIELDS(_meFrame, _rankView)

public:
  void UpdateData(const Ref<DataRank>& rank) override;
};

class LeagueRankingPopupListView : public VerticalListView<LeagueRankingPopupListViewItem> {};

/// One week's ranking.
class LeagueRankingPopup : public PopupBase {
  Handle<LeagueRankingPopupListView> _listView;
  Handle<Text> _tip;
  Handle<Button> _close;
  FIELDS(_listView, _tip, _close)

public:
  /// The best first.
  static List<Ref<DataRank>> RowsOf(const PvpRankScoreList& scoreList);
  /// Ends when the window has closed.
  Task<> ShowAsync(Ref<PvpRankScoreList> scoreList);
};
