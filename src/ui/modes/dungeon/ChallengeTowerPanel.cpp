/*
 * Lists the floors of one challenge and sends the chosen one out as a battle. ShowAsync checks the
 * period, fills the list from the player's progress and waits until the panel closes. A press
 * travels from the floor's button through the shared context to EnterAsync, which checks again,
 * closes the panel and then signals the battle.
 */
#include "ui/modes/dungeon/ChallengeTowerPanel.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/world/DataChallenge.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/core/Waits.h"
#include "engine/ui/lists/ScrollSnapOptions.h"
#include "engine/ui/widgets/Image.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/PanelManager.h"

namespace {
bool IsTowerRetryOff() { return GlobalConfigMaster::GetInt(E_GlobalConfig::DisableChallengeRetry) == 1; }
std::string TowerTitle(int32_t key) { return Localize::Get(Format("ChallengeBattleTitle_{0}", key)); }

/// Of a limited one that has ended the panel may still show, or be about to after a battle.
bool CheckOpen(const DataChallenge& challenge) {
  // The message isn't waited for; callers get false and leave at once.
  if (challenge.IsActive(App::Ntp()->UnixTime())) return true;
  PopupExtension::ShowOk(App::Popup(), E_Localize::RankingEventPeriodEnd).Forget();
  return false;
}

List<Ref<WorldMaster>> FloorsOf(int32_t key) {
  return WorldMaster::GetList().Where(
      [key](auto& row) { return row->WorldType == "Challenge" && DataWorld::GetChallengeKey(row) == key; });
}
}  // namespace

void ChallengeTowerPanelListViewItem::OnCreated(const ChallengeTowerPanelListData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Reads _data at the time of the press, so a view that UpdateData has given another floor sends
  // that one.
  ButtonClickEventHelper::OnClickEvent(_battleStart).Subscribe(this, [this] { Context()->SubjectClick.Send(_data); });
}

void ChallengeTowerPanelListViewItem::UpdateData(const ChallengeTowerPanelListData& data) {
  _data = data;
  UIExtension::Set(_title, E_Localize::ChallengeStageFormat, Context()->Title, data.Master->Index);
  UIExtension::Set(_subTitle, E_Localize::ChallengeSubStageFormat, data.Master->Index);
  _complete->SetActive(data.IsComplete);
  _lockMark->SetActive(data.IsLock);
  // A locked floor has no button. A cleared one keeps it, in another colour, unless the config
  // turns retries off.
  UIExtension::SetActive(_battleStart, !data.IsLock && !(data.IsComplete && IsTowerRetryOff()));
  _battleStart->Get<Image>()->SetColor(data.IsComplete ? Palette::Other : Palette::Yes);
  _rewards->InitializeAsync(data.RewardGroup->RewardsForDisplay()).Forget();
}

Task<> ChallengeTowerPanelListView::InitializeAsync(Ref<UserDataModel> user, int32_t key,
                                                    List<Ref<WorldMaster>> masters, int32_t index) {
  _shared->Title = TowerTitle(key);
  Initialize(_shared);
  SetList(masters.Select([last = user->GetLastChallenge(key)](const Ref<WorldMaster>& floor) {
    // With floor 4 as the last cleared, floors 1 to 4 are complete, 5 is open and 6 onwards are
    // locked, since 4 + 1 < 6.
    return ChallengeTowerPanelListData{floor, New<DataRewardGroup>(floor->FirstClearReward), last + 1 < floor->Index,
                                       last >= floor->Index};
  }));
  // Gives the list a frame with its new items before it is scrolled.
  co_await NextFrame();
  UpdateSelection(index, {.Mode = ScrollSnapMode::TopLeft});
}

int32_t ChallengeTowerPanel::MainKey() { return GlobalConfigMaster::GetInt(E_GlobalConfig::ChallengeTowerMainKey); }

List<Ref<DataRewardItem>> ChallengeTowerPanel::Prizes(const UserChallengeModel& challenge) {
  // Stage() is the last floor cleared, so a stage of 4 finds the prizes of floor 5.
  const auto next = FloorsOf(challenge.Key()).Find([&](auto& floor) { return floor->Index == challenge.Stage() + 1; });
  if (!next) return {};
  return New<DataRewardGroup>(next->FirstClearReward)->RewardsForDisplay();
}

Task<> ChallengeTowerPanel::ShowAsync(Ref<UserChallengeModel> model) {
  if (!model || !model->Data() || !CheckOpen(*model->Data())) co_return;
  const int32_t key = model->Key();
  // ShowStartPanel reads this to reopen the same tower after the battle.
  App::FlashMemory()->ChallengeKey = key;

  // Has to come before the subscription below, as it empties _dispose.
  Begin();
  _challenge = model->Data();
  const DataChallenge& challenge = *_challenge;
  _timer->SetActive(challenge.IsPeriod());
  if (challenge.IsPeriod())
    UIExtension::Set(_remainText, ProjectUtil::GetRemainTimeShort(challenge.GetEndTime(), App::Ntp()->UtcNow()));
  UIExtension::Set(_title, TowerTitle(key));
  UIExtension::Set(_tip, Localize::Get(Format("ChallengeBattleTip_{0}", key)));
  // The list index counts from 0 and floors from 1. At stage 5 the index is 4, so with rows in
  // floor order the last cleared floor is on top and the next one right below it.
  co_await _listView->InitializeAsync(PlaySession::CurrentUser(), key, FloorsOf(key), model->Stage() - 1);

  co_await NextFrame();
  co_await FadeInAsync();
  // Made after the fade-in and kept in _dispose, so a later showing doesn't answer one press
  // twice. RunAloneAsync holds the panel open while the question in EnterAsync is up.
  _dispose.Add(_listView->OnClick().Subscribe(this, [this](const ChallengeTowerPanelListData& floor) {
    return RunAloneAsync([this, floor] { return EnterAsync(floor); });
  }));
  Cover();
  // The story is for the main tower, and the condition lets it find out whether the player has
  // left meanwhile.
  if (key == MainKey())
    PanelManager::Instance()->ShowStoryAnimation(E_StoryStamp::FirstChallenge, [this] { return IsOpen(); }).Forget();
  co_await WaitForCloseAsync();
}

// Takes the floor by value, as it is still needed after the question has been answered.
Task<> ChallengeTowerPanel::EnterAsync(ChallengeTowerPanelListData floor) {
  // The period may have run out while the panel was open, which ends the showing.
  if (!CheckOpen(*_challenge)) co_return Close();
  if (floor.IsComplete) {
    // A no leaves the panel open. With retries off a cleared floor is passed over without a
    // question.
    if (IsTowerRetryOff() || !co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskChallengeEntryNoReward))
      co_return;
  }
  // Closed first, so further presses are already dropped when listeners start the battle.
  Close();
  _subjectBattle.Send(floor.Master);
}
