#pragma once
#include "battle/Battle.h"
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/ui/Box.h"
#include "engine/ui/widgets/Button.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/main/MainPanelSwitch.h"

enum class E_CommonMenu : int32_t;
enum class E_TipType : int32_t;
class ActiveSkillButtonManager;
class AutoBossBattleButton;
class BattleManager;
class BattlePauseView;
class BattleSupporterGroupView;
class Canvas;
class CharacterTimeEffectView;
class ChatView;
class ComboKillView;
class CommonMenuButtonView;
class DataWorld;
class EventTriggerHandler;
class FieldOverlay;
class FillAmountRecoveryTimerView;
class GoCharacterSupporter;
class MonsterComboView;
class PanelManager;
class PatrolButtonView;
class QuestMissionView;
class ServerEventView;
class SideBadges;
class SideButton;
class SideEquipBoxView;
class SideMenu;
class SideNotificationView;
class SideSubMenuBox;
class Slider;
class StageCover;
class StageProgressInfoView;
class SystemTextView;
class ToggleButton;
class TopBars;
class TouchControlView;
class TreasureInfoViewManager;
class UserCharacterModel;
class UserDataModel;

/// The main screen: all that lies over the field. Each battle scene has one, the prefab UI/BattleUI. It shows what it
/// is told; when a layout applies and what the boss button does is the business of the battle's flow.
///
/// Features wire their own buttons and tabs, each with one line in `WireFeatures`.
class BattleUI : public Component {
public:
  BattleUI();
  ~BattleUI() override;

  /// Empty outside a battle scene.
  static const Handle<BattleUI>& Instance() { return _instance; }

  /// Builds the screen, when the battle has its managers and before it has a hero. It becomes the battle's screen,
  /// overlay and row of effects, and from then on follows by itself: currencies, experience, mana, supporters, the row
  /// of skills, the screen mode and the main menu.
  Task<> InitailzeAsync(Handle<BattleManager> battle);
  /// Sets the badges, when the characters exist.
  Task<> InitializeBattlePost();
  Observable<>& OnBattlePost() { return _subjectBattlePost; }

  // ---- Whom it shows
  const Handle<BattleManager>& Battle() const { return _battle; }
  Ref<UserDataModel> User() const;
  Ref<UserCharacterModel> Hero() const;

  // ---- Side buttons and tabs
  SideButton& Side(const std::string& id) const;
  MainPanelSwitch& Tabs() const { return *_mainPanelSwitch; }
  SideBadges& Badges() const { return *_badges; }
  Task<> ShowMainPanelAsync(E_CommonMenu menu) { return Tabs().ShowMainPanelAsync(menu); }
  const List<Handle<BattlePanelBase>>& MainPanels() const { return Tabs().MainPanels(); }
  /// A main panel or a full-screen one is up.
  bool IsPanelShow() const;
  /// By a panel or the screen saver. Windows only darken it.
  bool IsFieldCovered() const;
  /// Switches the field's camera and sounds on again, unless something still lies over it.
  void UncoverField() const;
  Handle<Button> ReviewButton() const;
  Handle<Button> RaidButton() const;
  Handle<Button> AscendButton() const;
  Handle<Button> LabAbilityButton() const;
  Handle<Button> FarmingButton() const;

  // ---- Layouts. Each sets only what it is about.
  void SetBossStage();
  void SetSurvivorStage();
  void SetBossStageForSameScene();
  void SetNormalStageForSameScene();
  void ScreenshotMode(bool enable);
  bool IsScreenshotMode() const;
  /// After the option for steering has changed.
  void UpdateTouchMode();

  // ---- Lines. An empty text clears one.
  void UpdateWorldText(const DataWorld& world);
  void UpdateMonsterKill(int32_t kills);
  void SetPlayTimeText(std::string text);
  /// `isText`: words, not a number.
  void SetCountDownText(std::string text, bool isText);
  void SetDpsText(std::string text);
  void SetDebugText(std::string text);

  // ---- Covers. A fade that another one takes over ends at once.
  Task<> FadeIn(bool showTip, E_TipType tip);
  Task<> FadeOut();
  Task<> SceneInAnimation(Vec3 worldPosition);
  Task<> SceneOutAnimation(Vec3 worldPosition);
  Task<> ShowBossWarning();
  /// For so many real seconds it can't be hidden.
  void ShowScreenSaver(float ignoreTouchTime);
  void HideScreenSaver();

  // ---- Views
  const Handle<::Canvas>& Canvas() const { return _canvas; }
  const Handle<Node>& IngameRoot() const { return _ingameRoot; }
  const Handle<EventTriggerHandler>& TouchEventHandler() const { return _touchEventHandler; }
  const Handle<FieldOverlay>& Overlay() const { return _overlay; }
  const Handle<PanelManager>& Panel() const { return _panel; }
  /// With the scores and goals of the modes.
  const Handle<::TopBars>& TopBars() const { return _topBars; }
  const Handle<CommonMenuButtonView>& CommonMenu() const { return _commonMenu; }
  const Handle<BattlePauseView>& Pause() const { return _pause; }
  const Handle<SystemTextView>& SystemText() const { return _systemText; }
  const Handle<SystemTextView>& SystemTextSub() const { return _systemTextSub; }
  const Handle<StageProgressInfoView>& StageProgress() const { return _stageProgress; }
  const Handle<QuestMissionView>& QuestView() const { return _questView; }
  const Handle<::ChatView>& ChatView() const { return _chatView; }
  const Handle<SideNotificationView>& SideNotification() const { return _sideNotificationView; }
  const Handle<::SideEquipBoxView>& SideEquipBoxView() const { return _sideEquipBoxView; }
  const Handle<::SideSubMenuBox>& SideSubMenuBox() const;
  const Handle<::PatrolButtonView>& PatrolButtonView() const { return _patrolButtonView; }
  const Handle<ServerEventView>& SeverEventView() const { return _serverEventView; }
  const Handle<::ComboKillView>& ComboKillView() const { return _comboKillView; }
  const Handle<::MonsterComboView>& MonsterComboView() const { return _monsterComboView; }
  const Handle<BattleSupporterGroupView>& SupporterView() const { return _supporterView; }
  const Handle<CharacterTimeEffectView>& TimeEffectView() const { return _timeEffectView; }
  const Handle<ActiveSkillButtonManager>& ActiveSkillView() const { return _activeSkillButtonView; }
  const Handle<AutoBossBattleButton>& AutoBattleButton() const { return _autoBattleButton; }
  const Handle<ToggleButton>& AutoSkillButton() const { return _autoSkillButton; }
  const Handle<FillAmountRecoveryTimerView>& EnergyView() const { return _energyView; }
  const Handle<Slider>& ManaSlider() const { return _manaSlider; }
  const Ref<TreasureInfoViewManager>& TreasureInfo() const { return _treasureInfo; }

  // ---- Pointers of the tutorial, hidden at first. They pulse while they are active.
  const Handle<Node>& FirstTutorialBossButtonFocus() const { return _tutorialBossButton; }
  const Handle<Node>& TutorialAutoSkillFocus() const { return _tutorialAutoSkill; }
  const Handle<Node>& TutorialAutoBattleFocus() const { return _tutorialAutoBoss; }
  const Handle<Node>& TutorialQuestFocus() const { return _tutorialQuest; }
  const Handle<Node>& TutorialAscendFocus() const { return _tutorialAscend; }

protected:
  void Awake() override { _instance = this; }

private:
  Task<> ConnectFieldAsync();
  void FollowSquad();
  Task<> InitializeChatAsync();
  void ApplyFirstLayout();
  void ShowFirstLook();
  void WireToggles();
  Task<> WireOwnButtonsAsync();
  void WireFeatures();
  void ShowMenu(bool shows);
  void ApplyChatButton() const;

  static inline Handle<BattleUI> _instance;

  Handle<BattleManager> _battle;
  Ref<SideBadges> _badges;
  Ref<TreasureInfoViewManager> _treasureInfo;
  Subject<> _subjectBattlePost;
  Subscription _disposeScreenSaverTouchTime;
  bool _ignoreHideScreenSaver = false;

  Handle<::Canvas> _canvas;
  Handle<Node> _ingameRoot;
  Handle<EventTriggerHandler> _touchEventHandler;
  Maybe<TouchControlView> _touchControlView;
  Handle<FieldOverlay> _overlay;
  Handle<Node> _treasureLabel, _treasureRoot;
  Handle<::TopBars> _topBars;
  Handle<SideMenu> _sideMenu;
  Handle<MainPanelSwitch> _mainPanelSwitch;
  Handle<StageCover> _cover;
  Handle<PanelManager> _panel;
  Handle<CommonMenuButtonView> _commonMenu;
  Handle<BattlePauseView> _pause;
  Handle<SystemTextView> _systemText, _systemTextSub;
  Handle<StageProgressInfoView> _stageProgress;
  Vec2 _progressPlaceInModes{0};  // below the count-down, which the idle stage has not
  Handle<QuestMissionView> _questView;
  Handle<Node> _questRoot;
  Handle<::ChatView> _chatView;
  Handle<SideNotificationView> _sideNotificationView;
  Handle<::SideEquipBoxView> _sideEquipBoxView;
  Handle<::PatrolButtonView> _patrolButtonView;
  Handle<ServerEventView> _serverEventView;
  Handle<::ComboKillView> _comboKillView;
  Handle<::MonsterComboView> _monsterComboView;
  Handle<BattleSupporterGroupView> _supporterView;
  Handle<CharacterTimeEffectView> _timeEffectView;
  Handle<ActiveSkillButtonManager> _activeSkillButtonView;
  Handle<AutoBossBattleButton> _autoBattleButton;
  Handle<ToggleButton> _autoSkillButton, _autoDashButton;
  Handle<FillAmountRecoveryTimerView> _energyView;
  Handle<Slider> _manaSlider;
  Handle<Node> _tutorialBossButton, _tutorialAutoSkill, _tutorialAutoBoss, _tutorialQuest, _tutorialAscend;
  std::vector<Handle<Node>> _forScreenshot, _firstLookHide;

public:
  // Out of line, so that this header needn't include each view.
  void VisitFields(FieldVisitor& visitor) override;
};
