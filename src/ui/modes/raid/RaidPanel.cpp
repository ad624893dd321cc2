/*
 * Runs the raid window for one room. ShowAsync keeps the room, builds the cards and members and
 * only then subscribes. After that, room news, battle logs and a one-second tick all lead to
 * Refresh, which draws everything again from the room and RaidManager. A tap on a fight goes
 * through BattleProcess, which asks the player and then checks the raid once more. A Refresh that
 * finds the raid cleared or failed starts EndAsync, and HideAsync gives the raid up only when its
 * reward has been taken.
 */
#include "ui/modes/raid/RaidPanel.h"

#include <map>
#include <optional>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/raid/DataRaidUser.h"
#include "domain/ports/IScenes.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/DateTime.h"
#include "engine/core/Waits.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/StringUtility.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/raid/RaidEnding.h"

namespace {
/// How many cards stand in each row; no rows for a number of stages that has no pattern.
std::vector<int32_t> CardsPerRow(int32_t stages) {
  // The numbers of a pattern must add up to its key, as 3 + 2 + 1 + 2 does for 8. BuildCards takes
  // one stage for each card without looking for the end of the list, so a larger sum would read
  // past it and a smaller one would leave stages without a card.
  static const std::map<int32_t, std::vector<int32_t>> patterns{
      {4, {1, 2, 1}}, {5, {2, 1, 2}},     {6, {3, 2, 1}},  {7, {2, 3, 2}},     {8, {3, 2, 1, 2}},
      {9, {4, 3, 2}}, {10, {4, 3, 2, 1}}, {11, {4, 3, 4}}, {12, {4, 3, 2, 3}}, {13, {3, 4, 3, 2, 1}}};
  auto pattern = patterns.find(stages);
  return pattern != patterns.end() ? pattern->second : std::vector<int32_t>();
}

/// The names of those who have paid for the raid, and whom its end would leave with nothing.
std::string MembersYetToFight() {
  std::string names;
  for (auto& member : App::Raid()->Users()) {
    // A single log under the member's Uid counts as having fought, whatever came of it. The player
    // is left out because they are the one being asked.
    const bool hasFought = bool(App::Raid()->BattleLogs().Find([&](auto& log) { return log->Uid == member->Uid(); }));
    if (hasFought || member->Uid() == Ranker::Uid()) continue;
    names += (names.empty() ? "" : ", ") + StringUtility::NameInText(member->Nick());
  }
  return names;
}
}  // namespace

void RaidPanel::Awake() {
  ModePanel::Awake();
  OnPress(_playButton, [] { return App::Raid()->StartRaid(); });
  ButtonClickEventHelper::OnClickEvent(_publicButton).Subscribe(this, [this] {
    // Refresh leaves this button up for an owner even after the end, so the tap itself looks at
    // the two end signs that Refresh has set.
    if (!_timeoutRoot->IsSelfActive() && !_clearRoot->IsSelfActive()) App::Raid()->SetPublic().Forget();
  });
  OnPress(_copyButton, [this] {
    Device::Copy(_data->RoomId());
    return PopupExtension::ShowOk(App::Popup(), E_Localize::RaidRoomIdCopyComplete);
  });
  // The wiring is done before the view has its room, so Data() is read at the tap and not here.
  _bossBattleView->OnClick().Subscribe(
      this, [this] { return RunAloneAsync([this] { return BattleProcess(_bossBattleView->Data()); }); });
  _bossBattleView->OnClickLock().Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::RaidBossNeedStageClear); });
}

Task<> RaidPanel::ShowAsync(Ref<DataRaidRoom> data) {
  _data = data;
  // Must be reset before Refresh runs below, or an end seen in an earlier showing would keep
  // EndAsync from starting in this one.
  _hasEnded = false;
  Begin();
  const bool isOwner = App::Raid()->IsOwner();
  UIExtension::Set(_roomid, E_Localize::RaidPanelRoomFormat, data->RoomId());
  UIExtension::Set(_readyTip, isOwner ? E_Localize::RaidReadyTip : E_Localize::RaidWaitForOnwerStart);
  UIExtension::SetActive(_playButton, isOwner);

  co_await _chatView->InitializeAsync(App::Raid()->Chat());
  _chatView->FullMode();
  _chatView->SetFocusHeight(768);
  BuildCards();
  _bossBattleView->Initialize(data);
  ShowMembers();
  FollowRaid();
  // Called by hand so that the panel is right before it fades in, without waiting for news or a
  // tick. The boss view must have its room by now, since Refresh sets its lock.
  Refresh();
  _chatView->ShowLastBugfix();

  co_await FadeInAsync();
  Cover();
  // Not awaited, so ShowAsync ends with the panel open while the wait for its closing goes on.
  WaitForCloseAsync().Forget();
}

void RaidPanel::BuildCards() {
  // Takes the old rows out of the list before destroying them, so the row indexes below start at 0
  // again.
  for (auto& row : std::exchange(_rows, {})) row->Destroy();
  // The boss has a view of its own, so it takes no card and doesn't count when the pattern is
  // chosen.
  auto stages = _data->BattleRooms().Where([](auto& room) { return !room->IsRaidBoss(); });
  size_t next = 0;
  std::optional<size_t> rowToFight;
  for (const int32_t cards : CardsPerRow(stages.Count())) {
    _rows.push_back(_battleRoomRoot->CopyTo(*_battleRoomRoot->Parent()));
    _rows.back()->SetActive(true);
    for (int32_t i = 0; i < cards; ++i) {
      if (!rowToFight && !stages[next]->IsClear()) rowToFight = _rows.size() - 1;
      auto card = _battleRoomTemplate->GetNode().CopyTo(*_rows.back())->Get<RaidPanelBattleRoomItem>();
      card->Initialize(stages[next++]);
      card->OnClick().Subscribe(
          &*card, [this, room = card->Data()] { return RunAloneAsync([this, room] { return BattleProcess(room); }); });
    }
  }
  // At least 1, so that having no rows neither wraps the unsigned size around nor divides by zero.
  // With three rows `last` is 2: a first unfinished stage in the middle row gives 1 / 2 = 0.5, and
  // with all of them clear the position is that of the last row, 1.
  const size_t last = std::max<size_t>(_rows.size(), 2) - 1;
  _battleRoomRoot->GetAbove<ScrollView>()->SetVerticalPosition(float(rowToFight.value_or(last)) / float(last));
}

void RaidPanel::ShowMembers() {
  auto& users = App::Raid()->Users();
  auto cells = _members.Resize(_userTemplate, users.size());
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->Initialize(users[i]);
}

void RaidPanel::FollowRaid() {
  RaidManager& raid = *App::Raid();
  // The handlers ignore what they are given and read the raid again, so it doesn't matter which
  // news comes first. The subscriptions go into `_dispose` because each showing adds them anew,
  // unlike the wiring in Awake.
  _dispose.Add(raid.OnUserEnter().Subscribe(this, [this](const Ref<DataRaidUser>&) { ShowMembers(); }));
  _dispose.Add(raid.OnRoomInfoUpdate().Subscribe(this, [this](const Ref<DataRaidRoom>&) { Refresh(); }));
  _dispose.Add(raid.OnBattleLog().Subscribe(this, [this](const Ref<DataRaidBattleNodeLog>&) { Refresh(); }));
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Refresh(); }));
  DismissOnResume();
}

void RaidPanel::Refresh() {
  RaidManager& raid = *App::Raid();
  // Comes before StartTs is read, so that a start made here would show in this same pass.
  _data->ForceStartByAuto();
  const bool isClear = _data->IsClear(), isFailed = raid.IsRaidFailed(), hasStarted = _data->StartTs() > 0;
  _clearRoot->SetActive(isClear);
  _timeoutRoot->SetActive(isFailed);
  // The time is up, but the raid counts neither as cleared nor as failed yet.
  _endProgressRoot->SetActive(_data->IsClosed() && !isClear && !isFailed);
  _readyRoot->SetActive(!hasStarted && !isClear);
  UIExtension::SetActive(_publicButton, raid.IsOwner() && !_data->IsPublic());
  UIExtension::Set(_roomPublicState, _data->IsPublic() ? E_Localize::RoomPublic : E_Localize::RoomPrivate);

  const DateTime now = App::Ntp()->UtcNow();
  UIExtension::Set(_autoStartTime, ProjectUtil::GetRemainTimeSimple(_data->AutoStartTime(), now));
  const DateTime start = hasStarted ? now : _data->AutoStartTime();  // before it the whole time is left
  // A cleared raid that had started measures now against now and so shows no time left. With an
  // automatic start at 12:00 and a close at 13:00, a waiting raid shows one full hour, and a
  // running one what is left from now.
  UIExtension::Set(_remainTime, ProjectUtil::GetRemainTimeSimple(isClear ? now : _data->CloseTime(), start));
  ShowRest();

  const auto& rooms = _data->BattleRooms();
  const int32_t left = rooms.Where([](auto& room) { return !room->IsClear(); }).Count();
  // The boss counts here too: with 2 of 8 fights cleared the slider stands at 0.75 and the text
  // says 6/8. Without the casts the division would give 0 as soon as one fight is cleared.
  _raidSlider->SetValue(float(left) / float(rooms.Count()));
  UIExtension::Set(_fightsLeft, Format("{0}/{1}", left, rooms.Count()));
  _bossBattleView->SetLock(!_data->IsBossUnlock());
  // The flag is set inside EndAsync, so until that has really begun each Refresh tries again, and
  // afterwards none does.
  if ((isClear || isFailed) && !_hasEnded) RunAloneAsync([this] { return EndAsync(); }).Forget();
}

/// Not before the raid's own time runs: two countdowns at once tell nothing.
void RaidPanel::ShowRest() {
  RaidManager& raid = *App::Raid();
  // IsBattleReadyByCoolTime is taken here as true while the player still has to rest.
  const bool rests = _data->StartTs() > 0 && !_data->IsClosed() && !_data->IsClear() && raid.IsBattleReadyByCoolTime();
  _battleCooltimeRoot->SetActive(rests);
  if (!rests) return;
  // Read only past the return above, since without a rest there may be no battle to count from. A
  // battle begun at 12:00:00 with a cool time of 300 seconds gives 12:05:00.
  const DateTime end = DateTime::FromUnixMs(raid.LatestBattleStartLog()->Time)
                           .AddSeconds(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidBattleCoolTime));
  UIExtension::Set(_battleCooltime, E_Localize::RaidReEntryCoolTimeFormat,
                   ProjectUtil::GetRemainTimeSimple(end, App::Ntp()->UtcNow()));
}

Task<> RaidPanel::BattleProcess(Ref<DataRaidBattleRoom> room) {
  if (room->IsClear() || _data->IsClear()) co_return;
  if (_data->IsClosed()) co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::RaidClosed);
  // Only for a stage does the question warn that somebody else is fighting there; the boss gets
  // the plain one.
  const bool isTaken = !room->IsRaidBoss() && room->IsBattleIng();
  std::string question =
      Localize::Get(isTaken ? E_Localize::AskRaidBattleAnotherUserPlaying : E_Localize::AskRaidBattle);
  if (const std::string others = MembersYetToFight(); room->IsRaidBoss() && !others.empty())
    question += "\n" + Localize::WithArgs(Localize::Get("RaidLeavesOut"), others);
  // The raid may end while the window waits for an answer, so a yes counts only if the raid is
  // still open and not cleared.
  if (!co_await OpenWindow<RaidBattleReadyPopup>(_data, room, question) || _data->IsClosed() || _data->IsClear())
    co_return;

  co_await App::Raid()->BattleStart(room);
}

Task<> RaidPanel::EndAsync() {
  // Set before the first await, or the next tick would start a second ending.
  _hasEnded = true;
  if (App::Raid()->IsRewarded()) co_return;
  if (co_await App::Raid()->SettleResultAsync()) {
    auto end = New<RaidEnding>(_data);
    co_await (_data->IsClear() ? end->ClearAsync() : end->FailAsync());
  }
  // Asks whether the reward has arrived, which covers both a failed settling and an ending that
  // didn't get through. On the way to the title no message is shown.
  if (App::Raid()->IsRewarded() || IScenes::Current().IsTitleAhead()) co_return;
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
  Close();  // the next showing asks again
}

Task<> RaidPanel::HideAsync() {
  if (!IsShow()) co_return;
  co_await ModePanel::HideAsync();
  // Looked at again after the await, as the panel may be showing once more. A raid whose reward is
  // still due is kept, so the player can come back for it.
  if (IsShow() || !App::Raid()->IsRaidEntered() || !App::Raid()->IsRewarded()) co_return;
  // Sent before the release, while the raid's chat is still at hand.
  App::Raid()->Chat()->SendSystem(E_LocalizeForFixed::ChatRaidUserOut, PlaySession::CurrentUser()->NickName(), "raid");
  App::Raid()->ReleaseCurrentRaid(true);
}
