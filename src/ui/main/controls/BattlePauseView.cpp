#include "ui/main/controls/BattlePauseView.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleBreakEventHandler.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/ui/InterfaceTweens.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr float PauseFadeSeconds = 0.2f;

E_StartPanel PanelAfterGivingUp(E_WorldType world) {
  if (world == E_WorldType::FarmingDungeon) return E_StartPanel::Farming;
  return world == E_WorldType::Raid ? E_StartPanel::Raid : E_StartPanel::None;
}

void ReturnToIdleStage(const Ref<UserDataModel>& user, const Ref<DataWorld>& world) {
  world->SetParkingStage();
  user->UpdateLastStage(world, user->LastStageKill());
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::GameOverToDifficultyZero, 1) == 1) user->SetDifficulty(0);
  New<UserDataUseCase>()->Update(user);
  App::FlashMemory()->BattleFail();  // or the boss would be called again at once
}
}  // namespace

void BattlePauseView::VisitFields(FieldVisitor& visitor) {
  Component::VisitFields(visitor);
  EACH(FIELDS_ONE, _canvasGroup, _showButton, _hideButton, _exitButton, _setting, _damageMeter,
       _randomAbilityInventoryView)
}

void BattlePauseView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_showButton).Subscribe(this, [this] { return ShowAsync(); });
  ButtonClickEventHelper::OnClickEvent(_hideButton).Subscribe(this, [this] { return HideAsync(); });
  ButtonClickEventHelper::OnClickEvent(_exitButton).Subscribe(this, [this] { return GiveUpAsync(); });
  GetNode().SetActive(false);
}

Observable<>& BattlePauseView::WireSetting() {
  _setting->GetNode().SetActive(true);
  return ButtonClickEventHelper::OnClickEvent(_setting);
}

Observable<>& BattlePauseView::WireDamageMeter() {
  _hasDamageMeter = true;
  return ButtonClickEventHelper::OnClickEvent(_damageMeter);
}

Task<> BattlePauseView::ShowAsync() {
  if (std::exchange(_flagShow, true)) co_return;
  _damageMeter->GetNode().SetActive(_hasDamageMeter && App::Firebase()->Remote()->GlobalInt()->HideDamageMeter == 0);
  _subjectPause.Send(true);
  GetNode().SetActive(true);
  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(_hideButton);

  co_await _randomAbilityInventoryView->InitiailzeAsync(PlaySession::CurrentHero(), true);
  if (_flagShow) co_await FadeTo(_canvasGroup, 1, PauseFadeSeconds).On(Clock::Real);
}

Task<> BattlePauseView::HideAsync() {
  if (!std::exchange(_flagShow, false)) co_return;
  ButtonExtensionForAndroidBackButton::UnsetAndroidBackButton(_hideButton);
  _subjectPause.Send(false);

  co_await FadeTo(_canvasGroup, 0, PauseFadeSeconds).On(Clock::Real);
  if (!_flagShow) GetNode().SetActive(false);
}

Task<> BattlePauseView::GiveUpAsync() {
  if (!_flagShow) co_return;
  Handle<BattleManager> battle = BattleManager::Instance();
  Ref<DataWorld> world = battle->DataWorld();
  bool isNormal = world->WorldType() == E_WorldType::Normal;
  auto question =
      isNormal && world->Difficulty() > 0 ? E_Localize::BattleQuitConfirmDifficulty : E_Localize::BattleQuitConfirm;
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(), Localize::Get(question))) co_return;
  co_await HideAsync();
  if (!battle->Enter(BattlePhase::Ending)) co_return;  // it has found its own end, which is being settled

  Ref<UserDataModel> user = battle->SceneParam()->UserModel;
  New<BattleBreakUseCase>()->Delete();
  New<UserCharacterUseCase>()->Update(battle->SceneParam()->CharacterModel);
  bool wasHard = user->LastDifficulty() > 0;
  if (isNormal) ReturnToIdleStage(user, world);
  New<UserLogUseCase>()->Log(E_LogEvent::BattleGiveUp, {world->World(), world->StageIndex(), world->Difficulty()});

  co_await (wasHard ? battle->SaveToCloud() : battle->SaveInPassing());
  IScreenMoves::Current().MoveToSceneForNormalStage(true, PanelAfterGivingUp(world->WorldType())).Forget();
}
