/*
 * Lists the modes that are unlocked, lets the player choose one, and opens its entry panel.
 * OpenModes builds the list anew on each call, and the popup, the public button list and the mark
 * on the side button all draw on it, so they follow the same unlocks and counts. The ways into a
 * panel meet in ShowEntryPanel, which listens for the chosen battle, moves to its scene, and ends
 * when the panel's ShowAsync does.
 */
#include "ui/modes/dungeon/DungeonMenu.h"

#include <functional>
#include <set>

#include "base/App.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/dungeon/ChallengeTowerPanel.h"
#include "ui/modes/dungeon/DefenceDungeonPanel.h"
#include "ui/modes/dungeon/DungeonBattlePanel.h"
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/FarmingDungeonPanel.h"
#include "ui/modes/dungeon/ModeTickets.h"
#include "ui/modes/dungeon/NoDieBossPanel.h"
#include "ui/modes/dungeon/StartConfirmPopups.h"

namespace {
// Keeps a row of the popup together with what it opens, so that the index the popup returns is
// enough to go on.
struct ModeChoice {
  SelectButtonEntity Row;
  std::function<Task<>()> Open;
  std::string Sign;  // that of its panel
};

using Prizes = List<Ref<DataRewardItem>>;

/// With how often the player may still enter.
SelectButtonEntity RowOf(std::string name, Prizes prizes, const char* label, int64_t entries, int32_t most) {
  // The sprite stays null until ChooseModeAsync has loaded the atlas. With 2 entries of 3 the row
  // is marked and its text ends in "2/3"; with 0 it is unmarked.
  return {std::move(name), nullptr, entries > 0, Format("{0} {1}/{2}", Localize::Get(label), entries, most),
          std::move(prizes)};
}

SelectButtonEntity RowOf(std::string name, Prizes prizes, int32_t ticketId) {
  const ModeTickets tickets(ticketId, 1);
  // Tickets without a refill limit are shown against 1.
  return RowOf(std::move(name), std::move(prizes), "EntriesToday", tickets.Model()->Count(),
               tickets.RefillLimit().value_or(1));
}

int32_t CaveEntries() {
  return New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon)->GetPointByTimeElapsed();
}

void AddDungeonChoices(List<ModeChoice>& choices) {
  auto points = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon);
  choices.Add({RowOf(Localize::Get(E_Localize::MenuFarmingDungeon), FarmingDungeonPanel::Prizes(), "Entries",
                     points->GetPointByTimeElapsed(), points->MaxPoint()),
               DungeonMenu::ShowFarmingDungeon, "cave-entrance"});

  // A group has a row for each of its levels, but gets one choice: rows of groups 1, 1, 2 give two
  // at most. The first row in table order supplies the prizes, ticket and icon. The insertion
  // stands before the unlock test, so a locked group is asked about once.
  std::set<int32_t> groups;
  for (auto& row : DungeonBattleMaster::GetList()) {
    const int32_t group = row->GroupKey;
    if (!groups.insert(group).second || !App::Session()->Contents()->IsUnlock(Format("Dungeon_{0}", group))) continue;
    choices.Add({RowOf(Localize::Get(Format("DungeonTitle_{0}", group)),
                       New<DataDungeonBattle>(row)->RewardsForDisplay(), row->EntryItem),
                 [group] { return DungeonMenu::ShowDungeon(group); }, row->Icon});
  }
}

// The order of the additions is the order of the rows in the popup.
List<ModeChoice> OpenModes() {
  List<ModeChoice> choices;
  if (PlaySession::IsUnlock(E_Contents::Dungeon)) AddDungeonChoices(choices);
  if (PlaySession::IsUnlock(E_Contents::DefenceDungeon)) {
    choices.Add(
        {RowOf(Localize::Get(E_Localize::MenuDefence), DefenceDungeonPanel::Prizes(), DefenceDungeonPanel::TicketId()),
         DungeonMenu::ShowDefenceDungeon, "castle"});
  }
  if (PlaySession::IsUnlock(E_Contents::NoDieBoss)) {
    choices.Add({RowOf(Localize::Get(E_Localize::MenuNoDieBoss), NoDieBossPanel::Prizes(), NoDieBossPanel::TicketId()),
                 DungeonMenu::ShowNoDieDungeonDungeon, "crowned-skull"});
  }
  if (PlaySession::IsUnlock(E_Contents::Challenge)) {
    const int32_t key = ChallengeTowerPanel::MainKey();
    const auto tower = New<UserChallengeUseCase>(PlaySession::CurrentUser())->GetModel(key);
    // The tower has no count of entries, so just the text and prizes are set. Without a model for
    // the key the prizes are empty, and the row is still offered.
    choices.Add({{.Text = Localize::Get(Format("ChallengeBattleTitle_{0}", key)),
                  .Prizes = tower ? ChallengeTowerPanel::Prizes(*tower) : Prizes()},
                 [key] { return DungeonMenu::ShowChallengeTowerOf(key); },
                 "stone-tower"});
  }
  return choices;
}

// The choices are built after the introduction has ended, so they show the counts of that moment.
Task<> ChooseModeAsync() {
  co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Dungeon);
  auto choices = OpenModes();
  // If the atlas doesn't load, the popup opens without signs.
  if (auto signs = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/CommonIcon"))
    for (auto& choice : choices) choice.Row.Sprite = signs->Find(choice.Sign);
  // The rows are handed over in the order of choices, because the answer is used as an index into
  // it. A negative answer opens nothing.
  const int32_t chosen = co_await OpenWindow<SelectButtonPopup>(
      Localize::Get(E_Localize::DungeonSelectPopupTitle), choices.Select([](auto& choice) { return choice.Row; }), -1);
  // The started task may outlive choices and the captures in it. The lambdas therefore aren't
  // coroutines themselves: they pass their key by value to the function that is.
  if (chosen >= 0) choices[chosen].Open().Forget();
}

Task<> MoveToBattle(const Ref<WorldMaster>& world) {
  return IScreenMoves::Current().MoveToSceneForSpecialWorld(world->World);
}
Task<> MoveToBattle(const Ref<DataDungeonBattle>& level) {
  return IScreenMoves::Current().MoveToSceneForDungeonBattle(level);
}

// Battle of the panel picks the MoveToBattle overload. The arguments are taken by value, so they
// last across the waits.
template <class Panel, class... Arguments>
Task<> ShowEntryPanel(E_Contents mode, Arguments... arguments) {
  Handle<Panel> panel = PanelManager::Instance()->GetPanel<Panel>();
  co_await PanelManager::UntilUncoveredAsync();
  // Tested after the wait, during which the panel may have gone or been opened by another call.
  if (!panel || panel->IsShow()) co_return;
  PlaySession::LookAt(mode);
  // Has to stand before ShowAsync, which doesn't come back until the panel has closed and would
  // let the choice pass unheard.
  const Subscription battle = panel->OnBattle().SubscribeOnce(
      &*panel, [](const typename Panel::Battle& chosen) { MoveToBattle(chosen).Forget(); });
  co_await panel->ShowAsync(arguments...);
}
}  // namespace

void DungeonMenu::RegisterTypes() {
  TypeRegistry::Shared()
      .Add<PrizeRow, PrizeList, DungeonBattlePanel, FarmingDungeonPanel, DefenceDungeonPanel, NoDieBossPanel,
           ChallengeTowerPanel, ChallengeTowerPanelListView, ChallengeTowerPanelListViewItem, TicketButtons,
           FastClearButton, SeasonRecordView, BattleStartConfirmPopup, FastClearConfirmPopup>();
}

void DungeonMenu::Wire(BattleUI& ui) {
  ui.Side("dungeon").Wire(ChooseModeAsync);
  // One marked row is enough to mark the side button.
  auto markEntries = [&ui] {
    ui.Side("dungeon").SetNew(std::ranges::any_of(GetDungeonSelectButtonList().Items(), &SelectButtonEntity::IsNew));
  };
  ui.OnBattlePost().Subscribe(&ui, markEntries);
  ui.User()->OnNewDay().Subscribe(&ui, markEntries);
  // An entry of the cave returns within hours, and one idle stage may last longer.
  Interval(1, Clock::Real).Subscribe(&ui, [markEntries, known = CaveEntries()](int64_t) mutable {
    const int32_t before = std::exchange(known, CaveEntries());
    if (known > before) markEntries();
  });
}

// The rows come without sprites, which are loaded for the popup alone.
List<SelectButtonEntity> DungeonMenu::GetDungeonSelectButtonList() {
  return OpenModes().Select([](auto& choice) { return choice.Row; });
}

// The cave is also the answer to a mode that has no case here.
Task<> DungeonMenu::Show(E_Contents mode) {
  switch (mode) {
    case E_Contents::Dungeon_1: return ShowDungeon(1);
    case E_Contents::Dungeon_2: return ShowDungeon(2);
    case E_Contents::DefenceDungeon: return ShowDefenceDungeon();
    case E_Contents::NoDieBoss: return ShowNoDieDungeonDungeon();
    case E_Contents::Challenge: return ShowChallengeTowerOf(ChallengeTowerPanel::MainKey());
    default: return ShowFarmingDungeon();
  }
}

Task<> DungeonMenu::ShowFarmingDungeon() {
  co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Dungeon);
  co_await ShowEntryPanel<FarmingDungeonPanel>(E_Contents::Dungeon, PlaySession::CurrentUser());
}

Task<> DungeonMenu::ShowDungeon(int32_t groupKey) {
  co_await PanelManager::Instance()->IntroduceAsync(E_Contents::Dungeon);
  // Group 2 becomes Dungeon_2, so a new group needs an enumerator of that name. The unlock test in
  // AddDungeonChoices builds its key the same way.
  const E_Contents mode = ParseEnum<E_Contents>(Format("Dungeon_{0}", groupKey));
  co_await ShowEntryPanel<DungeonBattlePanel>(mode, PlaySession::CurrentUser(), groupKey);
}

Task<> DungeonMenu::ShowDefenceDungeon() {
  return ShowEntryPanel<DefenceDungeonPanel>(E_Contents::DefenceDungeon, PlaySession::CurrentUser());
}
Task<> DungeonMenu::ShowNoDieDungeonDungeon() {
  return ShowEntryPanel<NoDieBossPanel>(E_Contents::NoDieBoss, PlaySession::CurrentUser());
}

Task<> DungeonMenu::ShowChallengeTower(Ref<UserChallengeModel> data) {
  // Worked out before data is moved from in the next statement. A missing model counts as one of
  // an event, and so does a key other than the main one.
  const bool isOfEvent = !data || data->Key() != ChallengeTowerPanel::MainKey();
  return ShowEntryPanel<ChallengeTowerPanel>(isOfEvent ? E_Contents::Unknown : E_Contents::Challenge, std::move(data));
}

// If there is no model for the key, null is passed on.
Task<> DungeonMenu::ShowChallengeTowerOf(int32_t key) {
  return ShowChallengeTower(New<UserChallengeUseCase>(PlaySession::CurrentUser())->GetModel(key));
}
