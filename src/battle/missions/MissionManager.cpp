/*
 * Runs the player's missions through one battle scene: which are issued, which have a handler, and
 * what follows a claim. InitializeAsync brings the stored missions up to date and then builds
 * handlers from the store, so issuing must come before MakeHandlers. Start sets the handlers
 * counting. Later, a new day or a resumed app repeats the issuing and building through
 * CheckMissionByTime, while CompleteAsync marks a mission as claimed and moves its quest or group
 * on. These paths share the list _caches and may wait in between, so they copy it or look again
 * afterwards.
 */
#include "battle/missions/MissionManager.h"

#include <unordered_map>

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/missions/MissionHandler.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/time/TimeUtility.h"
#include "framework/util/FlagScope.h"
#include "master/PassingMessage.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/mission/MissionMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"

namespace {
constexpr const char *questCategory = "Quest", *eventCategory = "Period";

/// The missions of one event share a hundred of ids.
int32_t PeriodKeyOf(const DataMission& mission) { return mission.MissionId() / 100; }

E_MissionCategory CategoryOf(const Ref<MissionHandler>& handler) { return handler->Model()->Data()->Category(); }

/// Whether an event of years ago or to come, of which the table has thousands.
bool IsEventOfAnotherTime(const MissionMaster& row, int64_t unixMs) {
  // The start belongs to the event and the end doesn't: from 1000 to 2000, the times 1000 to 1999
  // are inside. An end of 0 means that there is none.
  return row.Category == eventCategory && (unixMs < row.Start || (row.End > 0 && row.End <= unixMs));
}

bool AwaitsClaim(const UserMissionModel& model) { return model.IsComplete() && !model.IsRewarded(); }

/// Nobody can claim it after its end, though it stays in the save.
bool IsClaimable(const UserMissionModel& model) {
  return AwaitsClaim(model) && !model.IsTimeOver(App::Ntp()->UtcNow());
}

/// The player keeps challenges and the missions of the first weeks, and those of an event to come, which only a wrong
/// clock has issued.
bool IsOverForGood(const UserMissionModel& model, DateTime utc) {
  switch (model.Data()->Category()) {
    case E_MissionCategory::Daily:
    case E_MissionCategory::Weekly: return model.IsTimeOver(utc);
    case E_MissionCategory::Period: return model.Data()->IsEnd(utc.UnixMs());
    default: return false;
  }
}

/// What other missions have counted of the same deed needn't be done again.
void CreditWhatIsDone(const Ref<UserMissionModel>& quest, const List<Ref<MissionHandler>>& counting) {
  const DataMission& asked = *quest->Data();
  for (auto& handler : counting) {
    const UserMissionModel& other = *handler->Model();
    const bool isSameDeed = other.Data()->Mission() == asked.Mission() && other.Data()->Param() == asked.Param();
    // Capped at the target: a daily mission at 14 gives a quest that asks for 10 just 10. The
    // quest may be in the list itself, where the strict comparison passes over it.
    if (isSameDeed && other.Current() > quest->Current()) quest->Set(std::min(other.Current(), asked.TargetValue()));
  }
}

Task<> UntilServerTimeIsKnown() {
  // There is no time limit, so a caller must check afterwards that its battle is still there.
  if (!App::Ntp()->IsCached()) co_await Until([] { return App::Ntp()->IsCached(); });
}
}  // namespace

// ---- Setting up

Task<> MissionManager::InitializeAsync(Handle<BattleManager> battle, Ref<UserDataModel> userDataModel) {
  Clear();
  _battle = battle;
  _userDataMdel = userDataModel;
  _useCase = New<UserMissionUseCase>();
  auto stored = _useCase->GetAll();

  if (GlobalConfigMaster::GetInt(E_GlobalConfig::MissionCheckWaitTime) == 1 &&
      !co_await ProjectUtil::CheckInternetTime(false)) {
    // The message isn't awaited: setting up goes on with the time that the clock gives now.
    ShowPassingMessage(App::Popup(), ToText(E_Localize::CheckInternetTimeByMission), [] {
      return App::Ntp()->IsCached();
    }).Forget();
  }

  // One moment serves both the issuing and the watching. If midnight passes in between, the
  // watcher still holds the old day and notices the change.
  const DateTime utc = App::Ntp()->UtcNow();
  IssueFirstQuest(stored);
  IssueByCalendar(stored, utc);
  MakeHandlers();
  WatchCalendar(utc);
  _dispose.Add(RepositoryStoreLocal::OnSaving().Subscribe([this] { SaveRepository(); }));
  _dispose.Add(battle->OnReleased().Subscribe([this] {
    SaveRepository();  // the player may have gone on until the screen was covered, after the battle's save
    Clear();
  }));
}

void MissionManager::IssueFirstQuest(const List<Ref<UserMissionModel>>& stored) {
  // Any stored quest, whatever its state, means that the chain is under way. The category test
  // below keeps an id that belongs to another kind of mission from being issued as a quest.
  if (stored.Find([](auto& model) { return model->Data()->Category() == E_MissionCategory::Quest; })) return;
  auto row = MissionMaster::Get(_userDataMdel->LastQuestIndex() + 1);
  if (row && row->Category == questCategory) _useCase->Add(row->MissionId);
}

void MissionManager::IssueByCalendar(const List<Ref<UserMissionModel>>& stored, DateTime utc) {
  std::unordered_map<int32_t, Ref<UserMissionModel>> held;
  for (auto& model : stored) held.emplace(model->MissionId(), model);

  std::vector<int32_t> periods;  // stamped at the end, so that all missions of one are issued together
  for (auto& row : MissionMaster::GetList()) {
    if (row->Category == questCategory) continue;
    auto found = held.find(row->MissionId);
    const Ref<UserMissionModel> model = found == held.end() ? nullptr : found->second;
    // A stored mission stays until its time is over, and a row that isn't stored is passed over
    // when its event isn't running. What goes on from here is either to be renewed or to be issued
    // for the first time.
    if (model ? !model->IsTimeOver(utc) : IsEventOfAnotherTime(*row, utc.UnixMs())) continue;

    auto mission = model ? model->Data() : New<DataMission>(row);
    const E_MissionCategory category = mission->Category();
    if (model) {
      if (category == E_MissionCategory::Challenge || category == E_MissionCategory::CreateTime) continue;
      if (utc.UnixMs() < mission->Start()) continue;  // the clock was set back, and it is never issued again
      // Must be asked before the model is removed; TellOfMissedRewards tells the player later.
      _hasMissedRewards |= AwaitsClaim(*model);
      _useCase->Remove(model);
    }
    Issue(mission, utc);
    if (category == E_MissionCategory::Period) periods.push_back(PeriodKeyOf(*mission));
  }
  // Missions 70101 and 70102 share the key 701. Stamping it right after the first would make
  // CheckValid refuse the second.
  for (int32_t period : periods) _userDataMdel->AddMissionPeriodId(period);
}

void MissionManager::Issue(const Ref<DataMission>& mission, DateTime utc) {
  // The end is tested here too, because a stored event mission gets this far after its event has
  // closed, and must then be removed without being issued again.
  if (!mission->IsEnd(utc.UnixMs()) && CheckValid(mission, utc)) _useCase->Add(mission->MissionId());
}

bool MissionManager::CheckValid(const Ref<DataMission>& mission, DateTime utc) const {
  // The remote switch governs the stamps of days and weeks only; an event's key is looked up
  // regardless. With the switch off, a daily or weekly mission is valid even if its stamp exists.
  auto checksStamps = [] { return App::Firebase()->Remote()->CheckMissionValid(); };
  switch (mission->Category()) {
    case E_MissionCategory::Period: return !_userDataMdel->MissionPeriodIds().Contains(PeriodKeyOf(*mission));
    case E_MissionCategory::Weekly:
      return !checksStamps() || !_userDataMdel->WeekLoginStamp().Contains(TimeUtility::GetWeekOfYearWithYear(utc));
    case E_MissionCategory::Daily: {
      const int32_t day = TimeUtility::GetTimeStringToInt(utc);
      return !checksStamps() || day == 0 || !_userDataMdel->DailyLoginStamp().Contains(day);
    }
    default: return true;
  }
}

void MissionManager::MakeHandlers() {
  List<Ref<UserMissionModel>> counting;
  Map<int32_t, List<Ref<UserMissionModel>>> groups;
  for (auto& model : _useCase->GetAll()) {
    const int32_t group = model->Data()->Master()->Group;
    if (group == 0) counting.Add(model);
    // The category is part of the key, so group 3 of category 2 becomes 2003 and stays apart from
    // group 3 of category 1, which becomes 1003. This holds for group numbers below 1000.
    if (group > 0) groups.Ensure(group + 1000 * int32_t(model->Data()->Category())).Add(model);
  }
  for (auto& [_, group] : groups) {
    group.SortBy([](auto& model) { return model->Data()->Index(); });
    // Only one mission of a group counts at a time: the first by index that isn't claimed. When
    // all are claimed the last one keeps a handler, since GetList shows nothing without one.
    auto open = group.Find([](auto& model) { return !model->IsRewarded(); });
    counting.Add(open ? open : group.Last());
  }

  for (auto& model : counting) {
    // Missions that already have a handler are passed over, so a later call only appends new ones;
    // CheckMissionByTime relies on that order.
    if (HandlerOf(model->MissionId()) || !AddHandler(model)) continue;
    WatchCompletion(model);
    // A mission that was complete when it was loaded may get no further update, so it is announced
    // here.
    NotifyIfComplete(model);
  }
  _currentQuest = _caches.Find([](auto& handler) { return CategoryOf(handler) == E_MissionCategory::Quest; });
}

/// A scene may last for days, and the clock may be corrected meanwhile.
void MissionManager::WatchCalendar(DateTime utc) {
  auto check = [this] { CheckMissionByTime().Forget(); };
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [check, day = utc.Date()](int64_t) mutable {
    // The second taken off moves the change to just after midnight: at 00:00:00 the date is still
    // yesterday's, at 00:00:01 it is the new one. Any difference triggers the check, also a clock
    // that was set back.
    const DateTime today = (App::Ntp()->UtcNow() - TimeSpan::FromSeconds(1)).Date();
    if (std::exchange(day, today) != today) check();
  }));
  if (auto& watcher = App::Watcher()) _dispose.Add(watcher->OnAppResume().Subscribe(check));
}

Ref<MissionHandler> MissionManager::AddHandler(const Ref<UserMissionModel>& model) {
  auto handler = MissionHandler::Get(model);
  if (handler) _caches.Add(handler);
  return handler;
}

void MissionManager::WatchCompletion(const Ref<UserMissionModel>& model) {
  // The plain pointer keeps the model from holding a reference to itself through its own
  // subscriber; a counted one is made for the call.
  _dispose.Add(
      model->OnUpdate().Subscribe([this, sender = model.get()](int32_t, int32_t) { NotifyIfComplete(Ref(sender)); }));
}

void MissionManager::NotifyIfComplete(const Ref<UserMissionModel>& model) const {
  if (IsClaimable(*model) && !IsHidden(model->Data()->Mission())) _subjectNotifyMissionComplete.Send(model);
}

// ---- While the battle runs

void MissionManager::Start() {
  for (auto& handler : _caches) handler->Start();  // some look up what was done before anybody counted it
  // Comes after the loop, so that counts which the handlers have just read from the player's state
  // are credited too.
  if (_currentQuest) CreditWhatIsDone(_currentQuest->Model(), _caches);  // new tables may ask for something else now
  TellOfMissedRewards();
}

void MissionManager::TellOfMissedRewards() {
  if (std::exchange(_hasMissedRewards, false))
    App::SystemTextCanvas()->ShowIntervalAuto(Localize::Get("MissionRenewed"), 0).Forget();
}

void MissionManager::Clear() {
  for (auto& handler : _caches) handler->Release();
  _caches.Clear();
  _dispose.Dispose();
  // CheckMissionByTime looks at this after its wait to learn that the battle has gone.
  _battle = nullptr;
}

void MissionManager::SaveRepository() {
  for (auto& handler : _caches) handler->UpdateRepository();
}

Task<> MissionManager::CheckMissionByTime() {
  // A new day and a resumed app can ask at the same time; the second call leaves while the first
  // still waits.
  if (_checkMissionTime) co_return;
  const FlagScope checking(_checkMissionTime);
  co_await UntilServerTimeIsKnown();
  if (!_battle) co_return;  // it has ended meanwhile, and nothing can count
  const DateTime utc = App::Ntp()->UtcNow();

  // Expired handlers must go before new missions are issued. A daily mission comes back under its
  // old id, and a handler left in the list would make MakeHandlers pass over the new model. The
  // copy allows removal during the loop.
  for (auto& handler : _caches.Copy()) {
    if (!IsOverForGood(*handler->Model(), utc)) continue;
    handler->Release();
    _caches.Remove(handler);
  }
  IssueByCalendar(_useCase->GetAll(), utc);

  const size_t kept = _caches.size();
  MakeHandlers();
  // Those before `kept` are listening already; only the appended ones need a start.
  for (size_t i = kept; i < _caches.size(); ++i) _caches[i]->Start();
  _hasMissedRewards |=
      _caches.size() > kept && _subjectRefresh.HasSubscribers();  // who looks at them reads why they go
  TellOfMissedRewards();
  if (_caches.size() > kept) _subjectRefresh.Send();
}

Task<> MissionManager::CheckMissionByManual() {
  // A claim or a new day may change the list during any of the waits, hence the copy and the
  // second look.
  for (auto& handler : _caches.Copy()) {
    if (!_caches.Contains(handler)) continue;  // gone while an earlier one was asked
    if (handler->IsReady() && handler->Model()->IsActive()) co_await handler->CheckManual();
  }
}

// ---- Questions

List<Ref<UserMissionModel>> MissionManager::GetList(E_MissionCategory category) const {
  // Built from the handlers, so a mission without one, such as a later member of a group, isn't
  // listed. IsHidden asks the battle, which must still be set.
  auto isListed = [&](const Ref<MissionHandler>& handler) {
    auto& mission = *handler->Model()->Data();
    if (mission.Category() != category || !handler->IsReady() || IsHidden(mission.Mission())) return false;
    return category != E_MissionCategory::Period || mission.IsPeriod();
  };
  return _caches.Where(isListed).Select([](auto& handler) { return handler->Model(); });
}

bool MissionManager::IsHidden(E_Mission mission) const {
  auto isLocked = [this](E_Contents contents) {
    // A content without a control entry counts as open.
    auto control = _battle->Contents()->GetContentsControl(contents);
    return control && !control->IsUnlock();
  };
  switch (mission) {
    case E_Mission::PlayRaid: return isLocked(E_Contents::Raid);
    case E_Mission::PlayLeague: return isLocked(E_Contents::League) || !App::Platform().IsForSeveral();
    case E_Mission::RaidJoin: return !App::Platform().IsForSeveral();  // nobody else opens a room there
    case E_Mission::UpgradeEquipRubyLevel: return !_battle->Contents()->IsUnlock(E_Contents::EquipRubySystem);
    default: return false;
  }
}

bool MissionManager::IsCompleteAny(E_MissionCategory category) const {
  return bool(GetList(category).Find([](auto& mission) { return mission->IsActive() && IsClaimable(*mission); }));
}

Ref<MissionHandler> MissionManager::HandlerOf(int32_t missionId) const {
  return _caches.Find([&](auto& handler) { return handler->Model()->MissionId() == missionId; });
}

// ---- Claims

Task<bool> MissionManager::CompleteAsync(Ref<UserMissionModel> model) {
  if (!AwaitsClaim(*model)) co_return false;
  if (!App::Ntp()->IsCached() && GlobalConfigMaster::GetInt(E_GlobalConfig::MissionRewardNetTimeCheck) == 1) {
    // Nothing else can be tapped meanwhile. What isn't claimed now waits for the next tap.
    if (!co_await ProjectUtil::CheckInternetTime(true)) co_return false;
    if (model->IsRewarded()) co_return false;  // by another claim that has waited too
  }
  if (model->IsTimeOver(App::Ntp()->UtcNow())) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::MissionRewardErrorExpired,
                           "The mission period has ended. Please restart the app and check again.")
        .Forget();
    co_return false;
  }
  auto handler = HandlerOf(model->MissionId());
  // A mission that doesn't count now can't be claimed, even if its model is complete.
  if (!handler) co_return false;

  // Listening ends first, and the claim is written before the caller hears that the reward is due.
  // A second claim of the same model then stops at AwaitsClaim.
  handler->Release();
  model->Rewarded();
  _useCase->Update(model);
  if (model->Data()->Category() == E_MissionCategory::Quest) {
    if (!MoveQuestOn(handler)) co_return false;
  } else if (model->Data()->Master()->Group > 0) {
    MoveGroupOn(handler);
  }
  App::Firebase()->Event()->MissionClear(model->Data());
  co_return true;
}

bool MissionManager::MoveQuestOn(const Ref<MissionHandler>& finished) {
  _caches.Remove(finished);
  _useCase->Remove(finished->Model());
  const int32_t index = finished->Model()->Data()->Index();
  // The quest after index 41 is the one with index 42. If there is none the chain ends, and the
  // subscribers get null.
  auto next = MissionMaster::By<&MissionMaster::Category>(questCategory).Find([&](auto& row) {
    return row->index == index + 1;
  });
  if (next && !_useCase->Add(next->MissionId)) return false;

  _userDataMdel->UpdateQuestLastIndex(next ? next->MissionId : index);
  New<UserDataUseCase>()->Update(_userDataMdel);
  _currentQuest = next ? AddHandler(_useCase->GetModel(next->MissionId)) : nullptr;
  if (_currentQuest) {
    // Crediting changes only the model, so the write follows. Start comes last: a handler that
    // uses RaiseTo keeps the credited count unless the player's state gives a higher one.
    CreditWhatIsDone(_currentQuest->Model(), _caches);
    _currentQuest->UpdateRepository();
  }
  if (_currentQuest) _currentQuest->Start();
  _subjectUpdateQuest.Send(_currentQuest ? _currentQuest->Model() : nullptr);
  return true;
}

void MissionManager::MoveGroupOn(const Ref<MissionHandler>& finished) {
  auto next = _useCase->GetNext(finished->Model());
  // The last of a group keeps its released handler in the list, so it is still shown as claimed;
  // MakeHandlers makes the same choice when the scene is set up again.
  if (!next) return;
  _caches.Remove(finished);
  auto handler = AddHandler(next);
  if (!handler) return;
  handler->Start();
  WatchCompletion(next);
  _subjectNextMission.Send(next);
}
