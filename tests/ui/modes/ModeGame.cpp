#include "ui/modes/ModeGame.h"
#include "base/time/NTP.h"
#include "domain/data/mission/DataMission.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "tools/driver/Screen.h"
#include "ui/main/PanelManager.h"
ModeGame::ModeGame(std::string server, std::string nick)
    : BattleGame(Starts::LateBattle, std::move(server), std::move(nick)) {
  // Stories of other features would come between the taps.
  for (auto& row : ContentsControlMaster::GetList()) User().AddStoryStamp(row->StoryStamp);
  User().Saved().Nickname = GetOptions().Nick;  // the one that the server knows
  App::Repository()->User()->Get()->Nickname = GetOptions().Nick;
  Calm();
}

void ModeGame::SetTickets(int32_t itemId, int64_t count) {
  SetHeld(itemId, count);
  auto items = New<UserItemUseCase>();
  auto refill = items->GetRefill(itemId);
  refill->Day = App::Ntp()->UtcNow().DayOfYear();
  items->Update(refill);
}

int32_t ModeGame::Points(E_RecoveryType type) {
  return New<UserRecoveryUseCase>()->GetModel(type)->GetPointByTimeElapsed();
}

int32_t ModeGame::Counted(E_Mission kind) {
  int32_t sum = 0;
  for (auto& model : New<UserMissionUseCase>()->GetAll()) {
    const auto mission = model->Data();
    if (mission->Mission() == kind && mission->Category() != E_MissionCategory::Tally) sum += model->Current();
  }
  return sum;
}

void ModeGame::Calm() {
  Wait(1);
  DismissUntil(
      [] { return !Ui().Panel()->IsStoryShow() && !Ui().Panel()->IsShowRewardPanel() && !App::Popup()->IsPopup(); });
  Wait(1);  // for the back key, which rests where one has closed by itself
}

void ModeGame::OpenMode(const std::string& titleKey) {
  Tap("dungeon/button");
  Tap(Localize::Get(titleKey));
  Calm();
}

void ModeGame::Enter(E_WorldType mode, const std::string& button) {
  Tap(button);
  WaitUntil([=] { return IsIn(mode); }, 20, "the battle");
  Wait(2);
}

void ModeGame::FightOut(E_WorldType mode, const std::string& panel) {
  WaitUntil([=] { return IsIn(mode); }, 20, "the mode's battle");
  DismissUntil(
      [&] {
        if (auto next = Screen().Find("modeResult/next"); next && !App::Popup()->IsPopup())
          next->Get<Button>()->Click();
        return IsIn(E_WorldType::Normal) && Screen().Find(panel);
      },
      400);
  Wait(1);
}

void ModeGame::GiveUp() {
  Tap(IsIn(E_WorldType::League) ? "leaguePause" : "pause");
  Tap("giveUp");
  if (Shows("yes")) Tap("yes");
  DismissUntil([this] { return App::Popup()->IsPopup() && Shows("window/upgrade"); });
  Tap("window/close");
  Calm();
}

void ModeGame::Kill() {
  Restart();
  Calm();
}

void ModeGame::CreateRaid() {
  Tap("raid/button");
  Tap("create");
  while (TextOf("levels/level") != "Lv.1") Tap("lower");
  DoubleTap("create");
  WaitUntil([this] { return Shows("raidPanel"); }, 20, "the raid's panel");
  Wait(1);
}

void ModeGame::FightInRaid(const std::string& card) {
  Tap("raidPanel/" + card);
  Tap("yes");
  FightOut(E_WorldType::Raid, "raidPanel");
}
