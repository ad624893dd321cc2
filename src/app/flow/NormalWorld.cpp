/*
 * Runs the screen of a normal stage: the quest's card, the offer to review the app, the choice of
 * difficulty and the call of the boss. ShowAsync fills the views, and Wire ties their events to
 * the handlers until the stage ends. The handlers wait for windows and the network, and the player
 * may press again meanwhile, so quests, review and boss each have a flag that turns a second press
 * away. Rewards are granted before the window that shows them opens.
 */
#include "app/flow/NormalWorld.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/FightPause.h"
#include "app/flow/StageWiring.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/flow/ending/StageMoves.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/SystemTextView.h"
#include "base/sound/SoundManager.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleChores.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Waits.h"
#include "framework/fader/ScreenFader.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TipType.h"
#include "master/define/MissionEnums.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/mission/MissionGuide.h"

Task<> NormalWorld::ShowAsync() {
  auto progress = _ui->StageProgress();
  progress->Initialize();
  auto quest = _battle->Mission()->CurrentQuest();
  // Called without a quest too, which hides the card.
  co_await ShowQuestAsync(quest ? quest->Model() : nullptr);
  _ui->UpdateWorldText(*World());
  // Offered only while the user's review value is 0, an address to open is known and the record is
  // high enough. With AppReviewStage at 50, a best total of 50 is enough and 49 isn't.
  _ui->Side("review").SetOffered(User()->Review() == 0 && !App::Firebase()->Remote()->AppUrl().empty() &&
                                 GlobalConfigMaster::GetInt(E_GlobalConfig::AppReviewStage) <=
                                     User()->BestRecordStageTotal());

  _flow->Wiring().ShowProgress(World()->IsParkingStage());
  if (!World()->IsParkingStage()) co_return;
  progress->Initialize(*User(), *World(), User()->LastDifficulty());
  // The device has it at once. The cloud may have something to say, which nobody could answer behind the cover.
  BattleChores::CheckRefillItemAsync(true, true).Forget();
}

void NormalWorld::Wire() {
  auto& progress = *_ui->StageProgress();
  ForStage(_ui->QuestView()->OnClick().Subscribe(this, [this] { return PressQuestAsync(); }));
  ForStage(_battle->Mission()->OnUpdateQuest().Subscribe(
      this, [this](Ref<UserMissionModel> quest) { return ShowQuestAsync(quest); }));
  ForStage(_ui->Side("review").Clicks().Subscribe(this, [this] { return ReviewAsync(); }));
  ForStage(User()->OnSelectDifficulty().Subscribe(this, [this](int32_t) {
    _ui->StageProgress()->UpdateDifficultyButton(*User(), *World(), User()->LastDifficulty());
    _ui->UpdateWorldText(*World());
  }));
  // The boss and the difficulty can be chosen only on the idle stage. The quest, the review and
  // the texts above work in a fight too.
  if (!World()->IsParkingStage()) return;

  ForStage(progress.OnClickBoss().Subscribe(this, [this] { return CallBossAsync(); }));
  ForStage(progress.OnClickDifficultLeft().Subscribe(this, [this] { return LowerDifficultyAsync(); }));
  ForStage(progress.OnClickDifficultRight().Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::CantDifficultyUp); }));
}

Task<> NormalWorld::ShowQuestAsync(Ref<UserMissionModel> quest) {
  if (!quest) co_return _ui->QuestView()->GetNode().SetActive(false);
  // A mission of another category leaves the card as it is, while no quest at all hides it.
  if (quest->Data()->Category() != E_MissionCategory::Quest) co_return;
  co_await _ui->QuestView()->InitializeAsync(quest, User());
  _flow->Wiring().ShowQuestIfReady();
}

Task<> NormalWorld::PressQuestAsync() {
  auto handler = _battle->Mission()->CurrentQuest();
  if (!handler || _questProcess) co_return;
  auto quest = handler->Model();
  // An unfinished quest only leads the player to where it can be done, and doesn't take the flag.
  if (!quest->IsComplete()) {
    co_await MissionGuide::MoveAsync(quest);
    co_return;
  }

  // Holds the flag through the claim and the windows after it, so another press can't claim the
  // same quests meanwhile.
  FlagScope claiming(_questProcess);
  _battle->Contents()->StampForDiff();
  const auto [quests, rewards] = co_await ClaimQuestsAsync();
  if (rewards.empty()) co_return;  // without the server's time it can be claimed later
  // Made only after the claim: the fight goes on while the server is asked, and stands still
  // behind the rewards.
  const FightPause paused(_battle);
  co_await _ui->Panel()->ShowRewardMulti(rewards, QuestMissionView::RewardTitle(quests), true);
  if (!_battle->Mission()->CurrentQuest())  // its card has gone for good
    _ui->SystemText()->ShowTextAsync(Localize::Get("QuestsAllDone"), 4, E_FrameColor::Blue).Forget();
  co_await _battle->Contents()->CheckUnlockMessage(true);
}

/// The current one, and with it those behind it that were done before they were asked for. Gives their texts and
/// rewards.
Task<std::pair<std::vector<std::string>, NormalWorld::Rewards>> NormalWorld::ClaimQuestsAsync() {
  const int32_t most = GlobalConfigMaster::GetInt(E_GlobalConfig::TreasureDivideCount);  // that one window shows
  Rewards rewards;
  std::vector<std::string> quests;
  bool isLate = false;
  // The current quest is asked for again on each pass, since completing one brings up the next.
  for (auto next = _battle->Mission()->CurrentQuest(); next && next->Model()->IsComplete();
       next = _battle->Mission()->CurrentQuest()) {
    auto quest = next->Model();
    const int32_t id = quest->MissionId();
    const Rewards ofQuest = quest->Data()->RewardGroup()->Rewards();
    // Keeps all rewards within one window. With room for 10 and 8 collected, a quest that gives 3
    // waits for the next press. The first quest is taken whatever its size, or it could never be
    // claimed.
    if (!rewards.empty() && rewards.Count() + ofQuest.Count() > most) break;
    // If completing fails, the loop ends before this quest's rewards are granted. Those claimed
    // before it stay valid and are saved below.
    if (!co_await _battle->Mission()->CompleteAsync(quest)) break;
    Grant(ofQuest);
    rewards.AddRange(ofQuest);
    quests.push_back(quest->Data()->Desc());
    _battle->AddLog("Mission Complete " + std::to_string(id));
    New<UserLogUseCase>()->GetItem(E_LogEvent::Quest, ofQuest, {id});
    // Overwritten on each pass, so the last quest claimed decides. With the index at 30, claiming
    // 29 and 30 together sends the save to the cloud.
    isLate = id >= App::Firebase()->Remote()->SaveMissionCompleteIndex();
  }
  // One save for all the quests of this press, and none if nothing was claimed.
  if (!rewards.empty()) (isLate ? _battle->SendToCloud() : _battle->SaveInPassing()).Forget();
  co_return std::pair(quests, rewards);
}

Task<> NormalWorld::ReviewAsync() {
  constexpr int32_t accepted = 1, declined = 2;
  // The flag is set only if the user hasn't answered before, and isn't cleared here: one press is
  // enough for this object's life.
  if (User()->Review() > 0 || std::exchange(_reviewProcess, true)) co_return;
  const Rewards rewards = New<DataRewardGroup>(GlobalConfigMaster::GetInt(E_GlobalConfig::AppReviewReward))->Rewards();
  Grant(rewards);
  // Counts as declined until the player answers. It is saved with the reward before the question,
  // so closing the game in between doesn't let the reward be taken twice.
  User()->SetReview(declined);
  StoreUser();
  co_await _battle->SaveToCloud();
  co_await _ui->Panel()->ShowRewardMulti(rewards, "", true);

  const bool wantsTo = co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskReview);
  User()->SetReview(wantsTo ? accepted : declined);
  StoreUser();
  New<UserLogUseCase>()->GetItem(E_LogEvent::Review, rewards, {User()->Review()});
  if (wantsTo) Device::Open(App::Firebase()->Remote()->AppUrl());
  _ui->Side("review").SetOffered(false);
}

Task<> NormalWorld::LowerDifficultyAsync() {
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::WarningDifficultyDown)) co_return;
  // The difficulty is read after the answer, so the step down starts from what is valid then.
  User()->SetDifficulty(User()->LastDifficulty() - 1);
  StoreUser();
}

Task<> NormalWorld::CallBossAsync() {
  // The inventory is asked last, so a press that is ignored anyway doesn't get that far.
  if (_isButtonProcess || _battle->Phase() >= BattlePhase::Moving || !UserEquipUseCase::CheckInventoryCount(true))
    co_return;
  _isButtonProcess = true;
  // The same world and stage index as the idle stage, at the user's last difficulty. It is fixed
  // before the waits, so the preparation, the log and the move in the same scene share one target.
  auto boss = New<DataWorld>(World()->World(), World()->StageIndex(), User()->LastDifficulty(), false);
  App::Sound()->PlaySe("se_title_start");
  co_await PrepareBossAsync(boss);
  // Asked after the preparation, which may have taken a while. Only past this point is the
  // automatic battle stopped and the move logged.
  if (!co_await _flow->Stages().CanLeaveIdleStageAsync()) co_return;

  _flow->Auto().Stop();
  App::ScreenFader()->SetTip(E_TipType::Boss);
  if (IsStageLogged())
    New<UserLogUseCase>()->Log(E_LogEvent::BattleStart, {boss->World(), boss->StageIndex(), boss->Difficulty()});
  if (DataWorld::IsSameSceneMode()) {
    _flow->Stages().MoveToNextStageSameScene(boss, false).Forget();
  } else {
    _flow->Scenes().MoveToSceneForBossStage(User()->LastDifficulty(), false).Forget();
  }
}

Task<> NormalWorld::PrepareBossAsync(Ref<DataWorld> boss) {
  User()->UpdateLastStage(boss, User()->LastStageKill());  // before any wait, in which the player may ascend
  InputBlock block;
  // Optional, so that the handler below can take the sign down before the function ends.
  std::optional<Connecting> sign(std::in_place);
  // Word of a missing network has to be answered.
  Subscription message = App::Popup()->OnShowComplete().Subscribe([&] {
    block.Dispose();
    sign.reset();
  });
  co_await App::Firebase()->Reported(New<UserPvpUseCase>()->AutoUpload());
  App::FlashMemory()->ClearAutoBattleFail();
  _battle->SaveInPassing().Forget();  // the move saves too, and waits where the player is there to answer
}
