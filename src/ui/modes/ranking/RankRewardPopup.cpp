/*
 * Shows which rewards each tier of ranks wins. Open turns the master rows into display data and
 * hands them to ShowAsync, which fills the list before the window appears.
 */
#include "ui/modes/ranking/RankRewardPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"

void RankRewardPopupListViewItem::UpdateData(const Ref<DataRankReward>& tier) {
  // A band passes 0, for which RankMark has no medal, so its words show: ranks 1001 to 5000 read
  // 1,001, ~ and 5,000 on three lines. A tier of one rank passes that rank and may get a medal.
  _rank->Show(tier->IsUniqueRank() ? tier->RankMin() : 0,
              Format("{0:N0}\n~\n{1:N0}", tier->RankMin(), tier->RankMax()));
  _rewards->InitializeAsync(tier->Rewards()->RewardsForDisplay()).Forget();
}

Task<> RankRewardPopup::Open(const List<Ref<RankRewardMaster>>& tiers) {
  return OpenWindow<RankRewardPopup>(Localize::Get(E_Localize::RankRewardPopupTitle),
                                     tiers.Select([](auto& row) { return New<DataRankReward>(row); }),
                                     Localize::Get(E_Localize::RankRewardPopupTip), std::string());
}

Task<> RankRewardPopup::ShowAsync(std::string title, List<Ref<DataRankReward>> tiers, std::string tip,
                                  std::string desc) {
  UIExtension::Set(_title, title);
  UIExtension::Set(_tip, tip);
  UIExtension::SetOrHide(_desc, desc);
  _listView->Initialize();
  _listView->SetList(tiers);

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
