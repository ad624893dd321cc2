/*
 * Works out what the player earns and announces it through the battle's subjects. Coins and
 * experience are raised by their bonuses and go into the user's models, while score, combo and
 * treasures are held here. Stage progress turns a kill count into a share of the target and
 * decides when the boss may be called. Several methods first check the battle's phase or the team,
 * so late arrivals change nothing.
 */
#include "battle/rules/BattleTally.h"

#include "base/App.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"

namespace {
/// Asked for each coin: an event begins and ends while one idle stage goes on for a night.
float ServerCoinRate() {
  // With no current server there is no event bonus.
  const auto server = App::Firebase()->Remote()->GetCurrentSever();
  return server ? server->GetEventBonusCoin() : 0;
}
}  // namespace

void BattleTally::AddCoin(int32_t coin, float addRate) {
  if (_battle->Phase() == BattlePhase::Left) return;  // they still fly to the hero, but all has been saved
  if (!Ascension::PaysCoins()) return;
  auto& user = _battle->SceneParam()->UserModel;
  float account = float(_battle->AccountSkill()->Coin()) * 0.001f;
  float hero = float(_battle->PlayerManager()->ControlHero()->DataHero()->Coin()) * 0.001f;
  // Only the bonus goes through the carry; the base coins are paid whole. With bonuses of 0.25 in
  // sum, 10 coins add 2.5: 12 are paid and 0.5 is kept, so the next 10 pay 13.
  _coinFloat += (account + ((hero + user->GetAdsBuffCoin()) + ServerCoinRate()) + addRate) * float(coin);
  int32_t whole = ToInt32(std::floor(_coinFloat));
  _coinFloat -= float(whole);
  user->AddCoin(coin + whole);
  _battle->_subjectGetCoin.Send(coin + whole);
}

void BattleTally::AddScore(int32_t score) {
  if (_battle->PlayerManager()->IsAllDie()) return;  // what still flies to a fallen hero isn't in the result either
  _score += score;
  _battle->_subjectGetScore.Send(score);
}

void BattleTally::AddExp(int32_t exp) {
  // Sent on each call, before the experience is added and whether or not a level is gained.
  _battle->_subjectGetHeroExp.Send();
  auto& param = *_battle->SceneParam();
  float rate = param.UserModel->GetAdsBuffExp();
  if (param.BattleTimeAccelMode) {
    auto key = _battle->DataWorld()->Difficulty() > 0 ? E_GlobalConfig::BattleTimeAccelExpDifficulty
                                                      : E_GlobalConfig::BattleTimeAccelExp;
    rate += float(GlobalConfigMaster::GetInt(key)) * 0.001f;
  }
  // The bonuses add up instead of multiplying: 0.2 from ads and 0.5 from acceleration turn 10 into
  // 17.
  if (!param.CharacterModel->AddExp(RoundEven(rate * float(exp) + float(exp)))) return;

  _battle->SendCharacterLevelUp(param.CharacterModel->Level());
  Vec3 feet = _battle->PlayerManager()->ControlHero()->GetNode().Position();
  _battle->Util()->CreateEffectAsync("fx_levelup", feet + Up * 3.0f, 2).Forget();
  _battle->Util()->CreateEffectAsync("fx_chest_get", feet + Up, 2).Forget();
}

List<Ref<DataRewardItem>> BattleTally::GetDropItems() {
  _battle->FieldDrop()->PickUpTreasures();
  return FoundItems();
}

List<Ref<DataRewardItem>> BattleTally::FoundItems() const {
  // A copy is extended, so treasures still on the field don't enter the tally itself.
  auto found = _dropTreasures.Copy();
  found.AddRange(_battle->FieldDrop()->Treasures());
  return found.Select([](const Ref<UserTreasureEntity>& treasure) {
    return New<DataRewardItem>(treasure, E_ItemType(treasure->ItemType) != E_ItemType::Item);
  });
}

void BattleTally::UpdateStageProgress(int32_t kill, int32_t targetKill, bool isNextBossBattle) {
  if (_battle->Phase() >= BattlePhase::Moving) return;
  // With no target the boss is ready at once, even while the bar is hidden. This also keeps the
  // division below from a zero divisor.
  if (targetKill == 0) return _subjectBossReady.Send();
  if (!_isProgressShown) return;

  float rate = std::clamp(float(kill) / float(targetKill), 0.0f, 1.0f);
  _battle->_subjectStageProgress.Send(rate);
  // Without a boss to follow, only the bar moves; the saved kills and the boss signal are left
  // alone.
  if (!isNextBossBattle) return;
  _battle->SceneParam()->UserModel->UpdateLastStage(_battle->DataWorld(), kill);  // a visit to a dungeon keeps them
  if (rate >= 1) _subjectBossReady.Send();
}

void BattleTally::SetCombo(int32_t combo) {
  _monsterKillCombo = combo;
  _battle->_subjectMonsterCombo.Send(combo);
}
