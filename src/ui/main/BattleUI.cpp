/*
 * Sets up the main screen around a battle and links the two in both directions. `InitailzeAsync`
 * stores the battle, connects the field, then fills menus, chat and buttons step by step;
 * `InitializeBattlePost` needs the badges that are made there. The field reaches the screen
 * through two adapters, which check their handle before they pass a call on. The other way, the
 * battle's subjects drive the views, and the controls act on it through `_battle`. The auto
 * switches and the touch mode share the options in `OptionSaveData`.
 */
#include "ui/main/BattleUI.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/SystemTextView.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/root/IBattleScreen.h"
#include "battle/root/IEffectIcons.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/input/TouchControlView.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/skill/ILinkEquip.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/ToggleButton.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "ui/chat/ChatView.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/recovery/RecoveryTimerView.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ActiveSkillButtonManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/hud/BattleSupporterView.h"
#include "ui/main/hud/CharacterTimeEffectView.h"
#include "ui/main/hud/ComboViews.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/hud/TreasureInfoView.h"
#include "ui/main/side/EventSelection.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SideBadges.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/side/SideSubMenuBox.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/StageCover.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/TopBars.h"
#include "ui/modes/ranking/ServerEventView.h"

namespace {

/// What the field sees of the screen, which it may outlive.
class ScreenForField : public IBattleScreen {
public:
  explicit ScreenForField(Handle<BattleUI> ui) : _ui(std::move(ui)) {}

  Task<> ShowBossWarning() override {
    // The wait ends with the warning, or at once if the screen is gone.
    if (_ui) co_await _ui->ShowBossWarning();
  }
  Task<> ShowTextAsync(E_Localize text, float showTime, E_FrameColor color, bool subLine) override {
    if (_ui) co_await (subLine ? _ui->SystemTextSub() : _ui->SystemText())->ShowTextAsync(text, showTime, color);
  }
  void HideText(E_Localize text) override {
    if (!_ui) return;
    // The caller doesn't say which line has the text, so both are told to hide it.
    for (auto line : {_ui->SystemText(), _ui->SystemTextSub()}) line->HideText(text);
  }
  void SetDpsText(const std::string& text) override {
    if (_ui) _ui->SetDpsText(text);
  }
  // A screen that is gone counts as covered.
  bool IsCovered() const override { return !_ui || _ui->IsFieldCovered(); }

private:
  Handle<BattleUI> _ui;
};

// The same guard for the effect icons: once the view is gone, each call does nothing.
class IconsForField : public IEffectIcons {
public:
  using Character = const Handle<GoCharacterBase>&;
  using Source = const Ref<ILinkEquip>&;

  explicit IconsForField(Handle<CharacterTimeEffectView> view) : _view(std::move(view)) {}

  void Add(Character character, Source link) override {
    if (_view) _view->Add(character, link);
  }
  void Remove(Character character, Source link) override {
    if (_view) _view->Remove(character, link);
  }
  void Set(Character character, Source link, int32_t count) override {
    if (_view) _view->Set(character, link, count);
  }
  void RemoveAll(Source link) override {
    if (_view) _view->RemoveAll(link);
  }
  void Clear() override {
    if (_view) _view->Clear();
  }

private:
  Handle<CharacterTimeEffectView> _view;
};

}  // namespace

BattleUI::BattleUI() = default;
BattleUI::~BattleUI() = default;

// The handles are listed here by hand. One that is added to the class but not to this list isn't
// shown to the visitor.
void BattleUI::VisitFields(FieldVisitor& visitor) {
  Component::VisitFields(visitor);
  EACH(FIELDS_ONE, _canvas, _ingameRoot, _touchEventHandler, _touchControlView, _overlay, _treasureLabel, _treasureRoot,
       _topBars, _sideMenu, _mainPanelSwitch, _cover, _panel, _commonMenu, _pause, _systemText, _systemTextSub,
       _stageProgress, _progressPlaceInModes, _questView, _questRoot, _chatView, _sideNotificationView,
       _sideEquipBoxView, _patrolButtonView, _serverEventView, _comboKillView, _monsterComboView, _supporterView,
       _timeEffectView, _activeSkillButtonView, _autoBattleButton, _autoSkillButton, _autoDashButton, _energyView,
       _manaSlider, _tutorialBossButton, _tutorialAutoSkill, _tutorialAutoBoss, _tutorialQuest, _tutorialAscend,
       _forScreenshot, _firstLookHide)
}

// This and `Hero` go through `_battle`, so neither may be called before `InitailzeAsync` has set
// it.
Ref<UserDataModel> BattleUI::User() const { return _battle->SceneParam()->UserModel; }
Ref<UserCharacterModel> BattleUI::Hero() const { return _battle->SceneParam()->CharacterModel; }

// The ids are plain strings. To rename one in the side menu, change it here too, and in
// `WireOwnButtonsAsync`, which asks for "gear", "more" and "rest".
SideButton& BattleUI::Side(const std::string& id) const { return _sideMenu->Get(id); }
const Handle<::SideSubMenuBox>& BattleUI::SideSubMenuBox() const { return _sideMenu->SubMenu(); }
Handle<Button> BattleUI::ReviewButton() const { return Side("review").Button(); }
Handle<Button> BattleUI::RaidButton() const { return Side("raid").Button(); }
Handle<Button> BattleUI::AscendButton() const { return Side("ascend").Button(); }
Handle<Button> BattleUI::LabAbilityButton() const { return Side("lab").Button(); }
Handle<Button> BattleUI::FarmingButton() const { return Side("dungeon").Button(); }

bool BattleUI::IsPanelShow() const { return Tabs().IsAnyShow() || _panel->IsFullScreenPanelShow(); }

// The saver may not exist at all, which counts as not shown.
bool BattleUI::IsFieldCovered() const { return IsPanelShow() || (App::ScreenSaver() && App::ScreenSaver()->IsShow()); }

// Can be called whenever something closes: it switches the battle's picture on only if no popup,
// no panel and no screen saver is left over it. With a popup and a panel open, closing one of them
// changes nothing yet.
void BattleUI::UncoverField() const {
  if (_battle && !App::Popup()->IsPopup() && !IsFieldCovered()) _battle->SetBattleScreenMode(true);
}

Task<> BattleUI::InitailzeAsync(Handle<BattleManager> battle) {
  // Must come first, as most steps below reach the player, the hero or the field through it.
  _battle = battle;
  _canvas->SetEnabled(!App::ScreenSaver() || !App::ScreenSaver()->IsShow());  // the saver outlasts scenes
  _treasureInfo = New<TreasureInfoViewManager>(_treasureLabel, _treasureRoot);
  _badges = New<SideBadges>(this);
  // The bar outlasts battles and may still be up from the last one. While a popup is open, it is
  // left alone, since that window may have borrowed it.
  if (!App::Popup()->IsPopup()) CurrencyView::Instance()->HideAsync(true).Forget();
  _monsterComboView->Init();
  _energyView->Initialize(battle->Energy());
  co_await ConnectFieldAsync();

  co_await _commonMenu->InitiailzeAsync(E_CommonMenu::Battle);
  _commonMenu->OnSelect().Subscribe(this, [this](E_CommonMenu menu) { return ShowMainPanelAsync(menu); });
  co_await _supporterView->InitializeAsync();
  co_await _topBars->InitializeAsync(battle);
  // This switch starts from `FlashMemory`; those for dash and skill start from the saved options
  // in `WireToggles`.
  _autoBattleButton->Initialize(App::FlashMemory()->AutoBattle);
  co_await InitializeChatAsync();

  // Called once by hand for the state at the start; the subscription below repeats it at each
  // quest update, so the hidden pieces appear as soon as the player is far enough.
  ShowFirstLook();
  battle->Mission()->OnUpdateQuest().Subscribe(this, [this](const Ref<UserMissionModel>&) {
    ShowFirstLook();
    EventSelection::CheckEventNew(*this);
  });
  _sideMenu->InitializeLocks(*battle);
  ApplyFirstLayout();
  UpdateTouchMode();

  co_await WireOwnButtonsAsync();
  _badges->Watch();
  WireFeatures();
  WireToggles();
  _patrolButtonView->Initialize(User(), Hero());
  co_await _sideMenu->InitializeSubMenuAsync();
}

// Looks for new events and a possible ascend upgrade before it tells the listeners of
// `_subjectBattlePost`, so these find both checks done. The check of the submenu box comes after
// them.
Task<> BattleUI::InitializeBattlePost() {
  EventSelection::CheckEventNew(*this);
  _badges->CheckAscendUpgradeNew(User());
  _subjectBattlePost.Send();
  SideSubMenuBox()->Check();
  co_return;
}

// No coroutine itself: all the links are made during the call, and only the overlay's own setup is
// left to wait for in the task that is returned. The overlay gets the same adapter as the battle.
Task<> BattleUI::ConnectFieldAsync() {
  Ref<IBattleScreen> screen = New<ScreenForField>(this);
  _battle->SetUI(screen);
  _battle->SetTimeEffectView(New<IconsForField>(_timeEffectView));
  _battle->SetOverlay(_overlay);
  // The root of the battle's own controls follows the battle screen, so `UncoverField` brings it
  // back too.
  _battle->OnBattleScreen().Subscribe(this, [this](bool on) { _ingameRoot->SetActive(on); });
  _activeSkillButtonView->Follow(_battle->ActiveSkills());
  FollowSquad();
  return _overlay->InitializeAsync(_battle->Util()->WorldCamera(), _battle->PrefabCache(), screen);
}

void BattleUI::FollowSquad() {
  PlayerManager& squad = *_battle->PlayerManager();
  squad.OnControlHeroMade().Subscribe(this, [this](Handle<GoCharacterHero> hero) {
    // Wired anew for each hero that is made. The hero is the subscriber here, not the screen, and
    // the lambda holds just the bar, so it doesn't depend on `this`.
    hero->StatusHero()->OnManaUpdate().Subscribe(hero.get(), [bar = _manaSlider](float rate) { bar->SetValue(rate); });
  });
  squad.OnSupporterAdded().Subscribe(
      this, [this](Handle<GoCharacterSupporter> supporter) { return _supporterView->AddAsync(supporter); });
  squad.OnSupporterRemoved().Subscribe(
      this, [this](Handle<GoCharacterSupporter> supporter) { _supporterView->Remove(supporter); });
}

// In a raid the chat view gets the raid's chat alone. Elsewhere it gets the selector's channels
// and then the one that was picked.
Task<> BattleUI::InitializeChatAsync() {
  if (_battle->DataWorld()->WorldType() == E_WorldType::Raid) {
    co_return co_await _chatView->InitializeAsync(App::Raid()->Chat());
  }
  // A copy, so that taking out a channel for this screen leaves the selector's own list whole.
  List<Ref<ChatManager>> channels = App::ChatSelector()->Chats().Copy();
  // Notices about raids are left out until the player has unlocked raids.
  if (!_battle->Contents()->IsUnlock(E_Contents::Raid)) channels.Remove(App::RaidNotifyChat());
  co_await _chatView->InitializeAsync(channels);
  // Must follow `InitializeAsync`, which gives the view its channels. An index of 0 keeps the one
  // that the view starts with.
  if (int32_t picked = App::ChatSelector()->CurrentIndex(); picked > 0) _chatView->SetChannel(picked);
}

void BattleUI::ShowFirstLook() {
  // With a limit of 5, the pieces are hidden at a last quest index of 4 and show from 5 on.
  bool isAtHome = User()->LastQuestIndex() >= GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex);
  for (auto& piece : _firstLookHide) piece->SetActive(isAtHome);
}

// Wires the side buttons that belong to the screen itself: the equipment box, the button that
// opens the submenu, and rest. The box is set up before its button is wired, so a press can't
// reach it half made.
Task<> BattleUI::WireOwnButtonsAsync() {
  SideButton& equipBox = Side("gear");
  _sideEquipBoxView->SetNewRoot(equipBox.NewMark());
  co_await _sideEquipBoxView->InitializeAsync();
  Hero()->OnEquipChange().Subscribe(this, [this](auto, auto) { return _sideEquipBoxView->UpdateAsync(); });
  equipBox.Clicks().Subscribe(this, [this] {
    // The submenu closes whether the box is about to open or to close, and nobody waits for it;
    // the task that is returned is that of the box.
    SideSubMenuBox()->HideAsync().Forget();
    return _sideEquipBoxView->IsShow() ? _sideEquipBoxView->HideAsync() : _sideEquipBoxView->ShowAsync();
  });
  // The two boxes would lie over each other.
  Side("more").Button()->OnClick().Subscribe(this, [this] { return _sideEquipBoxView->HideAsync(); });

  Side("rest").Wire(
      [this] { ShowScreenSaver(GlobalConfigMaster::GetFloat(E_GlobalConfig::ScreenSaverIgnoreTouchTime)); });
}

// Both switches start from the saved options. A toggle writes the option, passes it on to the hero
// in the field, saves, and tells the player in the system text what was switched.
void BattleUI::WireToggles() {
  auto& options = OptionSaveData::Instance();
  std::string dash = Localize::Get(E_Localize::AutoDashButton, "AUTO");
  std::string skill = Localize::Get(E_Localize::AutoSkillButton, "AUTO");
  _autoDashButton->Initialize(options->AutoDash, dash, dash);
  _autoSkillButton->Initialize(options->AutoSkill, skill, skill);

  // The switches look like buttons that cast and dash once.
  auto tell = [this](std::string text) {
    _systemText->ShowTextAsync(std::move(text), 2.5f, E_FrameColor::Blue).Forget();
  };
  _autoSkillButton->OnToggle().Subscribe(this, [this, tell](bool on) {
    OptionSaveData::Instance()->AutoSkill = on;
    // Switched on while there is no hero, this is empty and the call below goes to
    // `StopAutoSkill`; the option is stored as on all the same.
    auto hero = on ? _battle->PlayerManager()->ControlHero() : nullptr;
    hero ? _battle->ActiveSkills()->AutoSkill(hero) : _battle->ActiveSkills()->StopAutoSkill();
    OptionSaveData::Instance()->Save();
    _battle->SendAutoSkillToggle(on);
    tell(Localize::Get(on ? "AutoSkillOn" : "AutoSkillOff"));
  });
  _autoDashButton->OnToggle().Subscribe(this, [this, tell](bool on) {
    OptionSaveData::Instance()->AutoDash = on;
    // Without a hero only the option changes.
    if (auto hero = _battle->PlayerManager()->ControlHero()) on ? hero->AutoDash() : hero->StopAutoDash();
    OptionSaveData::Instance()->Save();
    tell(on ? Localize::Get("AutoDashOn") : Localize::Get(E_Localize::Tutorial_Dash));
  });
}

// Moving by touch and the pad exclude each other: the pad's node is active just while `TouchMove`
// is off. Can be called again after the option has changed.
void BattleUI::UpdateTouchMode() {
  auto& options = OptionSaveData::Instance();
  // The remote setting overrules the player's choice by changing the option itself. It stands
  // before the check for the pad, so it also holds on a screen without one.
  if (App::Firebase()->Remote()->GlobalInt()->DisableTouchMove != 0) options->TouchMove = false;
  if (!_touchControlView) return;

  _touchControlView->GetNode().SetActive(!options->TouchMove);
  // A hidden pad has to let go of the controller; when it comes back, `Initialize` below hands it
  // over again.
  if (options->TouchMove) return _touchControlView->ReleaseController();
  _touchControlView->Initialize(float(GlobalConfigMaster::GetInt(E_GlobalConfig::PadRadiusSize)),
                                _battle->Controller());
}
