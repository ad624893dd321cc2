/*
 * Decides whether the event buttons are offered and marked as new, and what a press on them opens.
 * The offer comes from the passes and challenges that run now; the mark asks each pass and each
 * running challenge whether it is new. ShowEventPassSelect lists the passes first and the
 * challenges after them, and turns the chosen row back into an entry by that order. Opening a pass
 * records it as seen and then works out the mark anew.
 */
#include "ui/main/side/EventSelection.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/EventPassHandler.h"
#include "battle/missions/EventPassManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/world/DataChallenge.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Format.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/MissionEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/dungeon/ChallengeTowerPanel.h"
#include "ui/modes/dungeon/DungeonMenu.h"
#include "ui/shop/passes/EventPassPanel.h"

namespace {

/// The growth pass has a button of its own.
bool IsOffered(const Ref<EventPassHandler>& pass) {
  return pass->Model()->Data()->EventPassType() != E_EventPassType::UserLevel && pass->IsReady();
}

List<Ref<EventPassHandler>> OfferedPasses(const BattleUI& ui) {
  return ui.Battle()->EventPassManager()->GetAll().Where(IsOffered);
}

List<Ref<UserChallengeModel>> OpenChallenges(const BattleUI& ui) {
  int64_t now = App::Ntp()->UnixTime();
  // The query and the filter below share one reading of the clock, so a challenge that is just
  // ending isn't judged by two different times.
  auto all = New<UserChallengeUseCase>(ui.User())->GetAll(now);
  return all.Where(
      [now](auto& challenge) { return challenge->Data()->IsPeriod() && challenge->Data()->IsActive(now); });
}

/// It hasn't been looked at yet, or a reward waits there, also when its last step has been reached.
bool IsNewPass(const Ref<EventPassHandler>& pass) {
  // IsEventNew is true for a pass whose key AddEventNew has recorded, hence the negation. Only the
  // second case asks IsOffered: waiting rewards of a UserLevel pass raise no mark here, since that
  // pass isn't in the list.
  return (pass->IsActive() && pass->IsLimited() && !App::NewFlag()->IsEventNew(pass->Model()->Key())) ||
         (IsOffered(pass) && !pass->Model()->WaitingRewards().empty());
}

/// No beginner is sent there: the first floor beats anybody of the first minutes.
bool IsNewChallenge(const Ref<UserChallengeModel>& challenge) {
  const int32_t beginnerQuests = GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex);
  // The limit itself already counts as enough: with a setting of 10, a user at quest 9 gets no
  // mark and one at 10 does.
  return challenge->Stage() == 0 && BattleUI::Instance()->User()->LastQuestIndex() >= beginnerQuests;
}

/// What it is about, or what lies there already.
std::string NoteOf(const UserEventPassModel& pass) {
  const int32_t waiting = pass.WaitingRewards().Count();
  return waiting > 0 ? Format(Localize::Get("EventPassWaiting"), waiting) : pass.Data()->Tip();
}

void MarkEventButtons(const BattleUI& ui, bool isNew) {
  ui.Side("passes").SetNew(isNew);
  ui.Side("events").SetNew(isNew);
}

Task<> OpenPassAsync(Ref<UserEventPassModel> pass) {
  // The key has to be recorded before the check, because IsNewPass reads it; the other way round,
  // the pass that is being opened would count as new once more.
  App::NewFlag()->AddEventNew(pass->Key());
  EventSelection::CheckEventNew(*BattleUI::Instance());  // which may be another by now
  // Needs a name to live until the panel's Open has finished; an unnamed temporary would end on
  // this line.
  const Connecting sign;
  co_await EventPassPanel::Open(pass);
}

}  // namespace

void EventSelection::Wire(BattleUI& ui) {
  bool isInMenu = GlobalConfigMaster::GetInt(E_GlobalConfig::ShowMenuInEventButton) == 1;
  ui.Side("passes").Wire(ShowEventPassSelect).SetOffered(isInMenu);
  ui.Side("events").Wire(ShowEventPassSelect).SetOffered(IsExistEvent(ui));
  // Challenges begin and end by the clock, so offer and mark can change without a touch. The
  // passes button isn't offered anew here, as its offer hangs on the setting alone.
  ui.User()->OnNewDay().Subscribe(&ui, [&ui] {
    ui.Side("events").SetOffered(IsExistEvent(ui));
    CheckEventNew(ui);
  });
}

bool EventSelection::IsExistEvent(const BattleUI& ui) {
  return !OfferedPasses(ui).empty() || !OpenChallenges(ui).empty();
}

void EventSelection::CheckEventNew(const BattleUI& ui) {
  MarkEventButtons(
      ui, ui.Battle()->EventPassManager()->GetAll().Find(IsNewPass) || OpenChallenges(ui).Find(IsNewChallenge));
}

Task<> EventSelection::ShowEventPassSelect() {
  const BattleUI& ui = *BattleUI::Instance();
  auto passes = OfferedPasses(ui);
  auto challenges = OpenChallenges(ui);
  // Opening the list counts as having seen it, so the marks go off even while single rows are
  // still new. The next CheckEventNew may set them again.
  MarkEventButtons(ui, false);

  const auto signs = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/EventPassIcon");
  // Without the atlas each row gets a null sign, and the rows are built all the same.
  auto signOf = [&](const std::string& name) { return signs ? signs->Find(name) : nullptr; };
  List<SelectButtonEntity> rows;
  for (auto& pass : passes) {
    auto& data = *pass->Model()->Data();
    rows.Add({data.Name(), signOf(ToText(data.EventPassType())), IsNewPass(pass), NoteOf(*pass->Model()),
              pass->Model()->NextPrizes()});
  }
  for (auto& challenge : challenges)
    rows.Add({challenge->Data()->Title(), signOf("Challenge"), IsNewChallenge(challenge), "",
              ChallengeTowerPanel::Prizes(*challenge)});
  if (rows.empty()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::EventNothing).Forget();

  int32_t row = co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::EventSelectPopupTitle), rows, -1);
  if (row < 0) co_return;
  // Rows keep the order in which they were added. With 3 passes and 2 challenges, rows 0 to 2 are
  // passes, and row 4 is challenges[4 - 3], the second challenge.
  if (row < passes.Count()) co_return co_await OpenPassAsync(passes[row]->Model());
  co_await DungeonMenu::ShowChallengeTower(challenges[row - passes.Count()]);
}
