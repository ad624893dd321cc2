#include "ui/modes/raid/RaidPanel.h"

#include <map>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/raid/DataRaidUser.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/DateTime.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/raid/RaidEnding.h"

namespace {
/// How many cards stand in each row; no rows for a number of stages that has no pattern.
std::vector<int32_t> CardsPerRow(int32_t stages) {
  static const std::map<int32_t, std::vector<int32_t>> patterns{
      {4, {1, 2, 1}}, {5, {2, 1, 2}},     {6, {3, 2, 1}},  {7, {2, 3, 2}},     {8, {3, 2, 1, 2}},
      {9, {4, 3, 2}}, {10, {4, 3, 2, 1}}, {11, {4, 3, 4}}, {12, {4, 3, 2, 3}}, {13, {3, 4, 3, 2, 1}}};
  auto pattern = patterns.find(stages);
  return pattern != patterns.end() ? pattern->second : std::vector<int32_t>();
}

std::string RaidTimeUntil(DateTime moment) { return ProjectUtil::GetRemainTimeSimple(moment, App::Ntp()->UtcNow()); }
DateTime SecondsAfter(const DataRaidBattleNodeLog& log, int32_t seconds) {
  return DateTime::FromUnixMs(log.Time) + TimeSpan::FromSeconds(seconds);
}
}  // namespace

void RaidPanel::Awake() {
  ModePanel::Awake();
  OnPress(_playButton, [] { return App::Raid()->StartRaid(); });
  ButtonClickEventHelper::OnClickEvent(_publicButton).Subscribe(this, [this] {
    if (!_timeoutRoot->IsSelfActive() && !_clearRoot->IsSelfActive()) App::Raid()->SetPublic().Forget();
  });
  OnPress(_copyButton, [this] {
    Device::Copy(_data->RoomId());
    return PopupExtension::ShowOk(App::Popup(), E_Localize::RaidRoomIdCopyComplete);
  });
  _bossBattleView->OnClick().Subscribe(this, [this] {
    if (_data->IsClosed()) return PopupExtension::ShowOk(App::Popup(), E_Localize::RaidClosed);
    return RunAloneAsync([this] { return BattleProcess(_bossBattleView->Data()); });
  });
  _bossBattleView->OnClickLock().Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::RaidBossNeedStageClear); });
}

Task<> RaidPanel::ShowAsync(Ref<DataRaidRoom> data) {
  _data = data;
  Begin();
  const bool isOwner = App::Raid()->IsOwner();
  UIExtension::Set(_roomid, E_Localize::RaidPanelRoomFormat, data->RoomId());
  UIExtension::Set(_readyTip, isOwner ? E_Localize::RaidReadyTip : E_Localize::RaidWaitForOnwerStart);
  UIExtension::SetActive(_playButton, isOwner);
  for (auto& block : {_readyRoot, _timeoutRoot, _endProgressRoot, _battleCooltimeRoot}) block->SetActive(false);
  CheckBattleCoolTime();

  co_await _chatView->InitializeAsync(App::Raid()->Chat());
  _chatView->FullMode();
  _chatView->SetFocusHeight(768);
  UpdateRoomInfo();
  BuildCards();
  _bossBattleView->Initialize(data);
  ShowProgress();
  ShowMembers();
  FollowRaid();
  if (data->IsClear()) EndAsync(true).Forget();
  _chatView->ShowLastBugfix();

  co_await FadeInAsync();
  Cover();
}

void RaidPanel::BuildCards() {
  for (auto& row : std::exchange(_rows, {})) row->Destroy();
  auto stages = _data->BattleRooms().Where([](auto& room) { return !room->IsRaidBoss(); });
  size_t next = 0;
  for (const int32_t cards : CardsPerRow(stages.Count())) {
    _rows.push_back(_battleRoomRoot->CopyTo(*_battleRoomRoot->Parent()));
    _rows.back()->SetActive(true);
    for (int32_t i = 0; i < cards; ++i) {
      auto card = _battleRoomTemplate->GetNode().CopyTo(*_rows.back())->Get<RaidPanelBattleRoomItem>();
      card->Initialize(stages[next++]);
      card->OnClick().Subscribe(
          &*card, [this, room = card->Data()] { return RunAloneAsync([this, room] { return BattleProcess(room); }); });
    }
  }
}

void RaidPanel::ShowMembers() {
  auto& users = App::Raid()->Users();
  auto cells = _members.Resize(_userTemplate, users.size());
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->Initialize(users[i]);
}

void RaidPanel::ShowProgress() {
  auto& rooms = _data->BattleRooms();
  _raidSlider->SetValue(1 -
                        float(rooms.Where([](auto& room) { return room->IsClear(); }).Count()) / float(rooms.Count()));
}

void RaidPanel::FollowRaid() {
  RaidManager& raid = *App::Raid();
  _following.Dispose();
  _following.Add(raid.OnUserEnter().Subscribe(this, [this](const Ref<DataRaidUser>&) { ShowMembers(); }));
  _following.Add(raid.OnRoomInfoUpdate().Subscribe(this, [this](const Ref<DataRaidRoom>&) { UpdateRoomInfo(); }));
  _following.Add(
      raid.OnBattleLog().Subscribe(this, [this](const Ref<DataRaidBattleNodeLog>& log) { HearBattle(*log); }));

  DismissOnResume();
  if (!App::Watcher()) return;
  _dispose.Add(App::Watcher()->OnAppPause().SubscribeOnce(this, [this] {
    _following.Dispose();
    TimeDisposeAll();
  }));
}

void RaidPanel::HearBattle(const DataRaidBattleNodeLog& log) {
  if (log.StatusEnum() == E_RaidBattleStatus::Clear) {
    ShowProgress();
    _bossBattleView->SetLock(!_data->IsBossUnlock());
    CheckBattleCoolTime();
  }
  if (_data->IsClear()) {
    UpdateRoomInfo();
    return EndAsync(true).Forget();
  }
  if (!_data->IsClosed()) return;

  const bool isTooLate = log.IsStart() && ProjectUtil::IsCloseTime(_data->CloseTime() + TimeSpan::FromSeconds(10));
  if (!isTooLate) CloseProgress().Forget();
}

void RaidPanel::UpdateRoomInfo() {
  if (_data->StartTs() == 0 && ProjectUtil::IsCloseTime(_data->AutoStartTime())) _data->ForceStartByAuto();
  _clearRoot->SetActive(_data->IsClear());
  UIExtension::SetActive(_publicButton, App::Raid()->IsOwner() && !_data->IsPublic());
  UIExtension::Set(_roomPublicState, _data->IsPublic() ? E_Localize::RoomPublic : E_Localize::RoomPrivate);
  _readyRoot->SetActive(_data->StartTs() < 1 && !_data->IsClear());

  if (_data->IsClear()) {
    for (auto& block : {_timeoutRoot, _endProgressRoot, _battleCooltimeRoot}) block->SetActive(false);
    return UIExtension::Set(_remainTime, E_Localize::PERIOD_EXPIRED);
  }
  if (_data->IsClosed()) return CloseProgress().Forget();
  _timeoutRoot->SetActive(false);
  _timeDispose = Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { TickRoom(); });
  TickRoom();
}

void RaidPanel::TickRoom() {
  if (_data->StartTs() < 1) {
    UIExtension::Set(_remainTime, ProjectUtil::GetRemainTimeSimple(TimeSpan::FromSeconds(_data->Master()->Timeout)));
    UIExtension::Set(_autoStartTime, RaidTimeUntil(_data->AutoStartTime()));
    if (_data->StartTs() == 0 && ProjectUtil::IsCloseTime(_data->AutoStartTime())) UpdateRoomInfo();
    return;
  }
  UIExtension::Set(_remainTime, RaidTimeUntil(_data->CloseTime()));
  if (!_data->IsClosed() || _data->IsClear()) return;
  _timeDispose.Dispose();
  CloseProgress().Forget();
}

void RaidPanel::CheckBattleCoolTime() {
  if (_data->IsClosed() || _data->IsClear()) return;
  auto start = App::Raid()->LatestBattleStartLog();
  _battleCooltimeRoot->SetActive(start && App::Raid()->IsBattleReadyByCoolTime());
  if (!_battleCooltimeRoot->IsSelfActive()) return;

  auto show = [this, end = SecondsAfter(*start, GlobalConfigMaster::GetInt(E_GlobalConfig::RaidBattleCoolTime, 60))] {
    UIExtension::Set(_battleCooltime, E_Localize::RaidReEntryCoolTimeFormat, RaidTimeUntil(end));
    if (!ProjectUtil::IsCloseTime(end)) return;
    _battleCooltimeRoot->SetActive(false);
    _battleCoolDispose.Dispose();
  };
  _battleCoolDispose = Interval(1, Clock::Real).Subscribe(this, [show](int64_t) { show(); });
  show();
}

void RaidPanel::TimeDisposeAll() {
  _battleCoolDispose.Dispose();
  _timeDispose.Dispose();
  _endProgressDispose.Dispose();
}

Task<> RaidPanel::BattleProcess(Ref<DataRaidBattleRoom> room) {
  if (room->IsClear() || _data->IsClear()) co_return;
  const bool isTaken = !room->IsRaidBoss() && room->IsBattleIng();
  const std::string question =
      Localize::Get(isTaken ? E_Localize::AskRaidBattleAnotherUserPlaying : E_Localize::AskRaidBattle);
  if (!co_await OpenWindow<RaidBattleReadyPopup>(_data, room, question) || _data->IsClosed() || _data->IsClear())
    co_return;

  TimeDisposeAll();
  _following.Dispose();
  const FlagScope leaving(_isLeaving);
  co_await App::Raid()->BattleStart(room);
}

Task<> RaidPanel::CloseProgress() {
  {
    const Connecting connecting;  // results of the last second may still be on their way
    co_await DelayMs(RoundEven(GlobalConfigMaster::GetFloat(E_GlobalConfig::RaidCloseProcessWaitTime, 3) * 1000),
                     Clock::Real);
  }
  if (IsDestroyed() || !IsShow() || _data->IsClear()) co_return;
  UIExtension::Set(_remainTime, E_Localize::PERIOD_EXPIRED);

  auto running = App::Raid()->GetLogByBattlePlaying();
  if (running.empty()) co_return Fail();
  _endProgressRoot->SetActive(true);
  running.SortBy([](auto& log) { return log->Time; });
  const int32_t patience = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidCloseWaitBattleUserSec, 65);
  const double wait = (SecondsAfter(*running.Last(), patience) - App::Ntp()->UtcNow()).TotalSeconds();
  _endProgressDispose =
      Timer(float(std::clamp(wait, 0.0, double(patience))), Clock::Real).Subscribe(this, [this] { Fail(); });
}

void RaidPanel::Fail() {
  _battleCooltimeRoot->SetActive(false);
  _endProgressRoot->SetActive(false);
  _timeoutRoot->SetActive(true);
  TimeDisposeAll();
  EndAsync(false).Forget();
}

Task<> RaidPanel::EndAsync(bool isClear) {
  if (_data->IsClear() != isClear || App::Raid()->IsRewarded() || _endProcess) co_return;
  const FlagScope ending(_endProcess);
  TimeDisposeAll();
  auto end = New<RaidEnding>(_data);
  co_await (isClear ? end->ClearAsync() : end->FailAsync());
}

// Leaving the raid in the middle of its ending would forget what the reward is reckoned from.
void RaidPanel::Dismiss() {
  if (!_endProcess && !_isLeaving) HideAsync().Forget();
}

Task<> RaidPanel::HideAsync() {
  if (!IsShow()) co_return;
  _following.Dispose();
  TimeDisposeAll();
  co_await ModePanel::HideAsync();
  if (IsShow() || !App::Raid()->IsRaidEntered() || !App::Raid()->IsRewarded()) co_return;
  App::Raid()->Chat()->SendSystem(E_LocalizeForFixed::ChatRaidUserOut, PlaySession::CurrentUser()->NickName(), "raid");
  App::Raid()->ReleaseCurrentRaid(true);
}
