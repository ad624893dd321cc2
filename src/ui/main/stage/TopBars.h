#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseText.h"
#include "ui/kit/price/CurrencyViewItem.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/UserInfoView.h"

class BattleManager;
class DataWorld;

/// The head of the main screen: the player, the currencies, the hero's level, and one bar for each kind of battle.
class TopBars : public Component {
public:
  enum class Bar { None, Idle, Fight, League, Raid, Defence, NoDieBoss };

  /// Follows the player's numbers from now on, and shows the bar of the battle's mode.
  Task<> InitializeAsync(Handle<BattleManager> battle);
  /// This one alone, with what belongs to it: only the idle stage has room for the player's badge.
  void Show(Bar bar);
  /// The idle bar, or that of the world's mode, if it has one.
  void ShowBarOf(const DataWorld& world);
  /// Explains a clock that runs so many times as fast as the fight; 1 needs no word.
  void ExplainClock(float rate);
  /// While the squad waits for the boss, the difficulty is that of the boss to come.
  void UpdateWorldText(const DataWorld& world);

  // The flow writes the goals of the modes.
  const Handle<Node>& DefenceNextLevelRoot() const { return _defenceNextLevelRoot; }
  const Handle<Text>& TextDefenceNextLevelTip() const { return _defenceNextLevelTip; }
  const Handle<Text>& TextDefenceNextLevelKill() const { return _defenceNextLevelKill; }
  const Handle<Node>& NoDieBossNextLevelRoot() const { return _noDieBossNextLevelRoot; }
  const Handle<Slider>& NoDieBossNextLevelSlider() const { return _noDieBossNextLevelSlider; }
  const Handle<Text>& TextNoDieBossScore() const { return _txtNoDieBossScore; }
  const Handle<Text>& TextNoDieBossNextLevelTip() const { return _noDieBossNextLevelTip; }
  const Handle<Text>& TextNoDieBossNextLevelScore() const { return _noDieBossNextLevelScore; }

  /// The league puts its own view here.
  const Handle<Node>& ForLeague() const { return _topForLeague; }
  const Handle<UserInfoView>& UserInfo() const { return _userInfoView; }
  const Handle<Node>& Currencies() const { return _mainCurrencyRoot; }

  const Handle<Text>& Kills() const { return _survivorMonKillText; }
  const Handle<Text>& CountDown() const { return _countDownText; }
  const Handle<Text>& PlayTime() const { return _playTimeText; }
  const Handle<Text>& Dps() const { return _dpsText; }
  const Handle<Text>& Debug() const { return _debugText; }

private:
  void FollowCurrencies(const BattleManager& battle);
  void FollowHeroLevel(const BattleManager& battle);
  void FollowDefence(Handle<BattleManager> battle);

  Handle<UserInfoView> _userInfoView;
  Handle<Node> _mainCurrencyRoot;
  Handle<CurrencyViewItem> _currencyCoin, _currencyGem, _currencyRuby;
  Handle<Slider> _expSlider;
  Handle<Text> _expLevel, _expMaxLevel;
  Handle<Node> _topForBattle, _topForBattleSurvivor, _topForLeague, _topForRaid, _topForDefence, _topForNoDieBoss;
  Handle<Button> _pauseButtonForLeague;
  Handle<Text> _stageText, _survivorStageText, _survivorMonKillText;
  Handle<Text> _countDownText, _clockNote, _playTimeText, _dpsText, _debugText;
  Handle<EaseText> _score;
  Handle<Node> _defenceNextLevelRoot, _noDieBossNextLevelRoot;
  Handle<Text> _defenceNextLevelTip, _defenceNextLevelKill, _txtNoDieBossScore, _noDieBossNextLevelTip,
      _noDieBossNextLevelScore;
  Handle<Slider> _noDieBossNextLevelSlider;
  FIELDS(_userInfoView, _mainCurrencyRoot, _currencyCoin, _currencyGem, _currencyRuby, _expSlider, _expLevel,
         _expMaxLevel, _topForBattle, _topForBattleSurvivor, _topForLeague, _topForRaid, _topForDefence,
         _topForNoDieBoss, _pauseButtonForLeague, _stageText, _survivorStageText, _survivorMonKillText, _countDownText,
         _clockNote, _playTimeText, _dpsText, _debugText, _score, _defenceNextLevelRoot, _noDieBossNextLevelRoot,
         _defenceNextLevelTip, _defenceNextLevelKill, _txtNoDieBossScore, _noDieBossNextLevelTip,
         _noDieBossNextLevelScore, _noDieBossNextLevelSlider)
};
