/*
 * Runs the entry screen of one dungeon group: it gathers the group's levels, lets the player
 * choose one, and spends tickets on a battle or a sweep. ShowAsync sets the user, levels and
 * tickets that the other methods read, so it has to come first. A battle goes out through
 * _subjectBattle once the tickets are taken and the panel is told to close. A sweep stays in the
 * panel and is settled by FastClear.
 */
#include "ui/modes/dungeon/DungeonBattlePanel.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/modes/dungeon/FastClear.h"

namespace {
// Added to the group key, so that groups don't share an advert id: group 2 gets 1002.
constexpr int32_t firstDungeonAdvertId = 1000;

Ref<WorldMaster> WorldOfDungeon(const Ref<DataDungeonBattle>& level) {
  if (!level) return nullptr;
  return WorldMaster::GetList().Find([&](auto& row) { return row->World == level->Master()->WorldKey; });
}

/// What the player's best run brought. Of the levels below its one nothing is noted, but all have been won.
List<Ref<DataRewardItem>> RewardOfBestRun(const DataDungeonBattle& level, const UserDungeonScore& best) {
  // With a best run at stage 5, level 3 pays in full here. Level 5 goes on to the lines below: by
  // score if Clear is 1, otherwise by score and BossHp, where 250 becomes 0.25. MayFastClear has
  // already turned away levels above the best stage.
  if (level.Index() < best.Stage) return level.GetClearReward(level.Master()->RewardCheckMax);
  if (best.Clear == 1) return level.GetClearReward(best.Score);
  return level.GetGameOverReward(float(best.BossHp) * 0.001f, best.Score);
}
}  // namespace

void DungeonBattlePanel::Awake() {
  TicketPanel::Awake();
  OnPress(_fast->Button(), [this] { return FastClearAsync(); });
}

Task<> DungeonBattlePanel::ShowAsync(Ref<UserDataModel> userDataModel, int32_t groupkey) {
  _user = userDataModel;
  _groupKey = groupkey;
  _dungeon =
      DungeonBattleMaster::GetList().Where([&](auto& row) { return row->GroupKey == groupkey; }).Select([](auto& row) {
        return New<DataDungeonBattle>(row);
      });
  // A group without rows ends here, since the code below reads the first and last level unchecked.
  if (_dungeon.empty()) co_return;
  _dungeon.SortBy([](auto& level) { return level->Index(); });
  App::FlashMemory()->DungeonKey = groupkey;

  Begin();
  UIExtension::Set(_title, Localize::Get(Format("DungeonTitle_{0}", groupkey)));
  UIExtension::Set(_rewardTip, Localize::Get(Format("DungeonRewardTip_{0}", groupkey)));
  UIExtension::Set(_gametip, Localize::Get(Format("DungeonGameTip_{0}", groupkey)));
  UIExtension::LoadCommonIconAsync(_symbolIcon, _dungeon.First()->Master()->Icon).Forget();
  UIExtension::LoadCharacterImageAsync(_foe, Format("Dungeon{0}", groupkey)).Forget();
  // Goes one past the last stage, capped at the top level: stage 4 of 10 gives 5, stage 10 stays
  // 10. The cap relies on the sorting above.
  _levels->Open(Format("LastDungeon{0}", groupkey),
                std::min(_user->GetLastDungeonStage(groupkey) + 1, _dungeon.Last()->Index()));
  _tickets =
      ModeTickets(FindLevel(Level())->Master()->EntryItem,
                  GlobalConfigMaster::GetInt(E_GlobalConfig::DungeonTicketNeedCount), firstDungeonAdvertId + groupkey);
  _entry->Initialize(_tickets);
  _fast->Initialize(_tickets);
  co_await RunAsync();
}

DungeonBattlePanel::Battle DungeonBattlePanel::FindLevel(int32_t index) const {
  return _dungeon.Find([index](auto& level) { return level->Index() == index; });
}

void DungeonBattlePanel::ShowLevel(int32_t) {
  _rewards->InitializeAsync(FindLevel(Level())->RewardsForDisplay()).Forget();
}

bool DungeonBattlePanel::MayFastClear() const {
  return _user->GetLastDungeon(_groupKey)->Stage >= Level() && _tickets.HasEnough() && FastClear::Item()->Count() > 0;
}

void DungeonBattlePanel::UpdateButtons() {
  TicketPanel::UpdateButtons();
  _fast->UpdateView(MayFastClear(), _tickets.CountText());
}

// The checks come before the tickets are taken, so a missing world or a failed inventory check
// costs nothing.
Task<> DungeonBattlePanel::EnterAsync() {
  const Battle level = FindLevel(Level());
  if (!WorldOfDungeon(level) || !CheckTickets(E_Localize::NotEnoughDungeonTicket)) co_return;
  if (!UserEquipUseCase::CheckInventoryCount(true)) co_return;

  _tickets.TakeForBattle();
  Close();
  _subjectBattle.Send(level);
  IBattleProgress::Current().SaveInPassing().Forget();
}

Task<> DungeonBattlePanel::FastClearAsync() {
  const auto record = _user->GetLastDungeon(_groupKey);
  const auto world = WorldOfDungeon(FindLevel(record->Stage));
  // The button shows the state of the last update, so the press tests it again.
  if (!MayFastClear() || !world || !FastClear::CheckNetwork()) co_return;

  const Battle level = FindLevel(Level());
  auto run = New<FastClear>(world, level);
  auto rewards = run->Roll();
  // Joined into one list, so that SettleAsync grants, logs and shows both kinds together.
  rewards.AddRange(RewardOfBestRun(*level, *record));
  _tickets.Take();
  co_await run->SettleAsync(rewards, E_LogEvent::DungeonResultFast, E_Localize::FastClearDefenceDungeonTitle);
  UpdateButtons();
}
