/*
 * Fills the head of the battle screen and keeps its numbers current. InitializeAsync writes the
 * first values, subscribes to the models of the user and hero and to the battle, and picks a bar
 * from the world's type. From then on events push changes into the widgets. Show switches the bars
 * as one set, so whoever changes the mode calls it or ShowBarOf, while UpdateWorldText and
 * ExplainClock rewrite single captions.
 */
#include "ui/main/stage/TopBars.h"

#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/UIExtension.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "ui/hero/FightingHero.h"
#include "ui/main/controls/BattlePauseView.h"

Task<> TopBars::InitializeAsync(Handle<BattleManager> battle) {
  FollowCurrencies(*battle);
  FollowHeroLevel(*battle);
  ShowBarOf(*battle->DataWorld());
  if (battle->DataWorld()->WorldType() == E_WorldType::Defence) FollowDefence(battle);
  UpdateWorldText(*battle->DataWorld());
  ButtonClickEventHelper::OnClickEvent(_pauseButtonForLeague).Subscribe(this, [] {
    return BattleUI::Instance()->Pause()->ShowAsync();
  });
  // The total is read anew at each death rather than counted here, so the text can't drift from
  // the manager's.
  battle->EnemyManager()->OnEnemyDieBefore().Subscribe(this, [this, battle](const Handle<GoCharacterBase>&) {
    UIExtension::Set(_survivorMonKillText, battle->EnemyManager()->EnemyKillCount());
  });
  // Everything above is done before this returns; the task stands only for the player's badge.
  return _userInfoView->InitializeAsync(battle->SceneParam()->UserModel, battle->SceneParam()->CharacterModel);
}

void TopBars::FollowCurrencies(const BattleManager& battle) {
  UserDataModel& user = *battle.SceneParam()->UserModel;
  int32_t gemPlus = GlobalConfigMaster::GetInt(E_GlobalConfig::ShowGemPlus);
  _currencyCoin->Initialize(E_PayType::Coin, user.Coin());
  _currencyGem->Initialize(E_PayType::Gem, user.Gem(), gemPlus == 1);
  _currencyRuby->Initialize(E_PayType::Ruby, user.Ruby());
  _currencyGem->OnClick().Subscribe(this, [gemPlus] {
    // A setting of 0 makes a tap on the gems do nothing, as does a shop that is still locked.
    // During a fight the player gets a line of text instead of the shop.
    if (gemPlus == 0 || !PlaySession::IsUnlock(E_Contents::Shop)) return;
    if (!FightingHero::IsOnIdleStage())
      return App::SystemTextCanvas()->ShowIntervalAuto(E_Localize::MissionGuideAfterFight, 0);
    BattleUI::Instance()->CommonMenu()->InvokeButton(E_CommonMenu::Shop);
  });

  user.OnUpdateCoin().Subscribe(this, [this](int64_t coins) { _currencyCoin->SetCount(coins); });
  user.OnUpdateGem().Subscribe(this, [this](int32_t gems) { _currencyGem->SetCount(gems); });
  user.OnUpdateRuby().Subscribe(this, [this](int32_t rubies) { _currencyRuby->SetCount(rubies); });
}

void TopBars::FollowHeroLevel(const BattleManager& battle) {
  Handle<UserCharacterModel> hero = battle.SceneParam()->CharacterModel;
  // `show` holds its own handle to the hero, so both events can redraw everything from the current
  // state. At the top level the bar is simply full.
  auto show = [this, hero] {
    _expSlider->SetValue(hero->IsMaxLevel() ? 1 : hero->GetLevelInfo().Rate);
    UIExtension::Set(_expLevel, hero->Level());
    UIExtension::SetActive(_expMaxLevel, hero->IsMaxLevel());
    UIExtension::Set(_expMaxLevel, E_Localize::CharacterLevelMaxIngameFormat, hero->Level(), hero->MaxLevel());
  };
  show();
  hero->OnUpdateExp().Subscribe(this, [show](int32_t) { show(); });
  hero->OnLevelUp().Subscribe(this, [show](int32_t) { show(); });  // the level rises after that event
}

void TopBars::ExplainClock(float rate) {
  UIExtension::SetActive(_clockNote, rate > 1);
  UIExtension::Set(_clockNote, Format(Localize::Get("ClockHaste"), rate));
}

void TopBars::Show(Bar bar) {
  _topForBattle->SetActive(bar == Bar::Idle);
  _topForBattleSurvivor->SetActive(bar == Bar::Fight);
  _topForLeague->SetActive(bar == Bar::League);
  _topForRaid->SetActive(bar == Bar::Raid);
  _topForDefence->SetActive(bar == Bar::Defence);
  _topForNoDieBoss->SetActive(bar == Bar::NoDieBoss);
  // None hides all six bars but not the currencies: only the league, defence and no-die-boss modes
  // do without them.
  _mainCurrencyRoot->SetActive(bar != Bar::League && bar != Bar::Defence && bar != Bar::NoDieBoss);
  UIExtension::SetActive(_userInfoView, bar == Bar::Idle);
}

void TopBars::ShowBarOf(const DataWorld& world) {
  switch (world.WorldType()) {
    case E_WorldType::League: return Show(Bar::League);
    case E_WorldType::Raid: return Show(Bar::Raid);
    case E_WorldType::Defence: return Show(Bar::Defence);
    case E_WorldType::NoDieBoss: return Show(Bar::NoDieBoss);
    // Normal worlds and modes without a bar of their own come here. Bar::Fight is never picked, so
    // a fight has to ask Show for it.
    default: return Show(world.IsHideTopUI() ? Bar::None : Bar::Idle);
  }
}

void TopBars::FollowDefence(Handle<BattleManager> battle) {
  // In world 5 this looks for rows of world 6; without them the other tip is used.
  const bool hasNext = !WorldMaster::By<&WorldMaster::World>(battle->DataWorld()->World() + 1).empty();
  UIExtension::Set(_defenceNextLevelTip,
                   hasNext ? E_Localize::DefenceNextLevelTip : E_Localize::DefenceNextLevelTipMax);
  battle->OnGetScore().Subscribe(this, [this, battle](int32_t) { _score->SetValue(battle->Score()); });
}

void TopBars::UpdateWorldText(const DataWorld& world) {
  const int32_t difficulty = world.DifficultyOfRoad();
  // Difficulty 0 picks the format without a difficulty, though its name is passed along too; 1
  // looks up WorldDifficulty_1.
  std::string caption = Localize::GetWithArgs(
      difficulty != 0 ? E_Localize::SurvivorWorldTextFormatWithDifficulty : E_Localize::SurvivorWorldTextFormat,
      world.World(), world.StageIndex(), Localize::Get(Format("WorldDifficulty_{0}", difficulty)));
  UIExtension::Set(_survivorStageText, caption);
  // The shown count starts over with the caption; the next death writes the manager's total again.
  _survivorMonKillText->SetText("0");
  UIExtension::Set(_stageText, world.WorldType() == E_WorldType::Normal ? caption : "");
}
