/*
 * Fills and runs a window with a ranking and the player's own result. `ShowAsync` hands the rows
 * to the list view, which marks those with the player's own id, then opens the window, waits for
 * input and hides it again. A click on a row goes from the item into the context that the whole
 * list shares, and from there to the subscribers of `OnClick`. The static helpers need no open
 * window.
 */
#include "ui/modes/ranking/RankingPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/session/NetworkErrorHandler.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/modes/OtherPlayer.h"

void RankingPopupListViewItem::OnCreated(const RankingPopupListData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // The handler reads `_data` at the click, so a row that has been filled anew sends its current
  // entry. A row without a button sends nothing.
  if (_button)
    ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { Context()->SubjectClick.Send(_data); });
}

void RankingPopupListViewItem::UpdateData(const RankingPopupListData& data) {
  _data = data.Data;
  _meFrame->SetActive(data.IsMe);
  UIExtension::Set(_score, _data->ScoreForDisplay());
  // Zero or less asks for no special size and leaves the text as it is.
  if (_data->CustomFontSize() > 0) _score->SetFontSize(float(_data->CustomFontSize()));
  // Ranks count from 1: rank 3 gets the text "3", rank 0 an empty one.
  _rank->Show(_data->Rank(), _data->Rank() < 1 ? "" : std::to_string(_data->Rank()));
  OtherPlayer::ShowName(_name, _data->NickForDisplay());
  OtherPlayer::ShowHero(_icon, _data->HeroId());
}

Task<> RankingPopupListView::InitializeAsync(List<Ref<DataRank>> ranks) {
  // The context goes in before the rows, whose click handlers send through it.
  Initialize(_shared);
  SetList(ranks.Select(
      [me = Ranker::Uid()](const Ref<DataRank>& rank) { return RankingPopupListData{rank, rank->Uid() == me}; }));
  co_return;
}

std::string RankingPopup::RefreshTip(E_Localize key) {
  return Localize::GetWithArgs(key, GlobalConfigMaster::GetInt(E_GlobalConfig::RankingRefreshTime));
}

bool RankingPopup::CheckAny(const List<Ref<DataRank>>& ranks) {
  if (ranks && !ranks.empty()) return true;
  // An empty list may just mean that there is no connection, so that is told apart first. The
  // notice is not awaited: the caller gets its false at once.
  const bool isCutOff = !ProjectUtil::IsNetworkable() || NetworkErrorHandler::IsLineDead();
  PopupExtension::ShowOk(App::Popup(), isCutOff ? ToText(E_Localize::NEED_NETWORK_FUNC) : "Empty").Forget();
  return false;
}

void RankingPopup::ShowOwnRow(const Handle<Text>& rank, const Handle<Text>& score, const Ref<DataRank>& myRank) {
  UIExtension::Set(rank, E_Localize::MyRank, myRank ? std::to_string(myRank->Rank()) : "-");
  UIExtension::Set(score, E_Localize::MyScore, myRank ? myRank->ScoreForDisplay() : "-");
}

Task<> RankingPopup::ShowAsync(std::string title, std::string tip, List<Ref<DataRank>> ranks, Ref<DataRank> myRank,
                               bool isShowSeasonRankingTip) {
  UIExtension::Set(_title, title);
  UIExtension::SetOrHide(_tip, tip);
  _seasonRankingRoot->SetActive(isShowSeasonRankingTip);
  // The rows are in place before the window opens.
  co_await _listView->InitializeAsync(ranks);
  ShowOwnRow(_myRank, _myScore, myRank);

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
