#pragma once
#include <string>

#include "domain/data/social/DataRank.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/modes/ranking/RankMark.h"

enum class E_Localize : int32_t;

struct RankingPopupListData {
  Ref<DataRank> Data;
  bool IsMe = false;
};

struct RankingPopupListContext : Object {
  Subject<Ref<DataRank>> SubjectClick;
};

class RankingPopupListViewItem : public ListItemViewAnimation<RankingPopupListData, RankingPopupListContext> {
public:
  void OnCreated(const RankingPopupListData& data, int32_t index) override;
  void UpdateData(const RankingPopupListData& data) override;

private:
  Ref<DataRank> _data;

  Handle<Node> _meFrame;
  Handle<PlainText> _name;
  Handle<Text> _score;
  Handle<RankMark> _rank;
  Handle<CharacterIconView> _icon;
  Maybe<Button> _button;
  FIELDS(_meFrame, _name, _score, _rank, _icon, _button)
};

class RankingPopupListView : public VerticalListView<RankingPopupListViewItem> {
public:
  /// In the order given. It has ended when it returns.
  Task<> InitializeAsync(List<Ref<DataRank>> ranks);
  Observable<Ref<DataRank>>& OnClick() { return _shared->SubjectClick; }

private:
  Ref<RankingPopupListContext> _shared = New<RankingPopupListContext>();
};

/// Any ranking, with the player's own rank and score below it.
class RankingPopup : public PopupBase {
public:
  /// The tip of this key, which tells how often rankings are made.
  static std::string RefreshTip(E_Localize key);
  /// Tells the player where there are no rows.
  static bool CheckAny(const List<Ref<DataRank>>& ranks);
  /// Dashes for null.
  static void ShowOwnRow(const Handle<Text>& rank, const Handle<Text>& score, const Ref<DataRank>& myRank);

  /// Ends when the window has closed. `myRank` may be null.
  Task<> ShowAsync(std::string title, std::string tip, List<Ref<DataRank>> ranks, Ref<DataRank> myRank,
                   bool isShowSeasonRankingTip);
  void ShowSeasonTip() { _seasonRankingRoot->SetActive(true); }
  Observable<Ref<DataRank>>& OnClick() { return _listView->OnClick(); }
  const Handle<Button>& CloseButton() const { return _close; }

private:
  Handle<RankingPopupListView> _listView;
  Handle<Text> _title, _tip, _myRank, _myScore;
  Handle<Node> _seasonRankingRoot;
  Handle<Button> _close;
  FIELDS(_listView, _title, _tip, _myRank, _myScore, _seasonRankingRoot, _close)
};
