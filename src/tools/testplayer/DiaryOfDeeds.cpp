/*
 * Counts what the player does in battles and weighs what is claimed in minutes of idle play. Deeds
 * are kept under a quest's own kind and parameter, so that a new quest can be checked against what
 * was done before it came. Claims come from the log, from patrols and from finished quests, and
 * all go through NoteClaim. That needs the coins a minute which LookAtTheClaims measures on idle
 * stages; until there is such a rate, claims are dropped.
 */
#include "base/App.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataPatrolReward.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Mission.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "master/shop/RecoveryMaster.h"
#include "master/shop/ShopMaster.h"
#include "tools/testplayer/Diary.h"

// What the player has done and claimed, for the quests' sake.
namespace {
/// Empty for what is no claim.
std::string ClaimOf(E_LogEvent event) {
  // Quests and patrols aren't taken from the log: NoteQuest and the patrol's event hand in their
  // claims themselves.
  switch (event) {
    case E_LogEvent::Mission: return "mission";
    case E_LogEvent::EventPass: return "pass";
    default: return "";
  }
}

List<Ref<Item>> LinesOf(const List<Ref<DataRewardItem>>& rewards) {
  // Brings rewards into the form of the log's lines, so that MinutesFor can weigh both alike.
  return rewards.Select([](auto& reward) { return reward->ToLogItem(nullptr, nullptr); });
}

/// What the shop takes for one; 0 for what it doesn't sell so. Gear stands for the chest that holds it.
double GemsFor(const Item& line) {
  const RecoveryMaster& energy = *RecoveryMaster::Get("Energy");
  if (line.Tp == int32_t(E_ItemType::Gem)) return 1;
  if (line.Tp == int32_t(E_ItemType::Energy)) return double(energy.RecoveryGem) / energy.RecoveryGemPoint;
  constexpr int32_t gearTicket = 1001;
  const int32_t ticket = line.Tp == int32_t(E_ItemType::Equip)  ? gearTicket
                         : line.Tp == int32_t(E_ItemType::Item) ? line.Id
                                                                : 0;
  // A row that takes exactly one ticket gives the price of one. Lines of other types have ticket
  // 0, which is ruled out below even if a row without a ticket matches it.
  auto chest = ShopMaster::GetList().Find([&](auto& row) { return row->TicketId == ticket && row->TicketCount == 1; });
  return chest && ticket > 0 ? chest->price_value : 0;
}

double MinutesFor(const List<Ref<Item>>& lines, double coinsAMinute) {
  auto setting = [](E_GlobalConfig key) { return double(GlobalConfigMaster::GetInt(key)); };
  // So many gems buy one patrol, which stands for a minute.
  const double gemsAMinute = setting(E_GlobalConfig::PatrolFastGem) * setting(E_GlobalConfig::PatrolCanRewardTime) /
                             setting(E_GlobalConfig::PatrolFastMin);
  // At 200 coins and 5 gems a minute, 1000 coins and 10 gems make 5 + 2 = 7 minutes. Lines without
  // a price add nothing.
  double minutes = 0;
  for (auto& line : lines) {
    const bool isCoin = line->Tp == int32_t(E_ItemType::Coin) || line->Tp == int32_t(E_ItemType::CoinStage);
    const double gems = isCoin ? 0 : GemsFor(*line);
    const double count = line->Tp == int32_t(E_ItemType::Equip) ? 1 : double(line->Cnt);  // else its level
    minutes += count * (isCoin ? 1 / coinsAMinute : gems / gemsAMinute);
  }
  return minutes;
}
}  // namespace

/// With eyes of its own: the game's missions may have missed the same deeds as the quest.
void Diary::WatchDeeds(BattleManager& battle) {
  using enum E_Mission;
  // The handlers take the deed by value, since they run long after this method has returned.
  auto count = [this](E_Mission deed, int32_t param = 0) {
    return [this, deed, param](auto&&...) { ++_deeds[{deed, param}]; };
  };
  auto sum = [this](E_Mission deed) { return [this, deed](int32_t amount) { _deeds[{deed, 0}] += amount; }; };
  battle.OnUpgradeEquip().Subscribe(this,
                                    [this](E_EquipSlot slot, int32_t) { ++_deeds[{UpgradeEquip, int32_t(slot)}]; });
  battle.OnCharacterLevel().Subscribe(this, count(CharacterLevelUp));
  battle.OnEquipFusion().Subscribe(this, sum(FusionEquip));
  battle.OnEquipRewnewal().Subscribe(this, count(UseEquipRenewal));
  battle.OnUpgradeEquipRubyLevel().Subscribe(this, count(UpgradeEquipRubyLevel));
  battle.OnVarkelUpgrade().Subscribe(this, count(VarkelUpgrade));
  battle.OnLookAt().Subscribe(this, [this](E_Contents contents) { ++_deeds[{LookAt, int32_t(contents)}]; });
  battle.OnAscend().Subscribe(this, [this](int32_t stage) {
    ++_deeds[{Ascend, 0}];
    // An ascension from world 3 counts for the targets 1, 2 and 3, so a quest that asks for a
    // lower world is met as well.
    for (int32_t world = 1; world <= DataWorld::GetStageToWorld(stage).World; ++world) ++_deeds[{AscendTarget, world}];
  });
  battle.OnBuyShop().Subscribe(this, [this](const Ref<DataShop>& shop) {
    const E_ShopItemType type = shop->ShopItemType();
    if (type == E_ShopItemType::EquipPack) _deeds[{UseShopEquip, 0}] += shop->CustomValue();
    if (type == E_ShopItemType::SkillPack) _deeds[{UseShopSkill, 0}] += shop->CustomValue();
  });
  battle.OnGameStart().Subscribe(this,
                                 [this, battle = Handle(&battle)] { NoteEntry(*battle->SceneParam()->DataWorld); });
  battle.OnFastClear().Subscribe(this, [this](const Ref<DataWorld>& world) { NoteEntry(*world); });
  // The skill event belongs to one hero, so this runs now for the present one and again whenever
  // the hero changes.
  auto watchHero = [this, count, squad = &*battle.PlayerManager()](auto&&...) {
    squad->ControlHero()->OnActiveSkill().Subscribe(this, count(UseSkill));
  };
  watchHero();
  battle.PlayerManager()->OnChangeHero().Subscribe(this, watchHero);
  // Bound to the battle's Mono and not to the diary: where the user model outlasts a battle,
  // subscriptions of earlier battles would otherwise count the same patrol again.
  battle.SceneParam()->UserModel->OnPatrolStamp().Subscribe(
      &*battle.Mono(), [this, user = &*battle.SceneParam()->UserModel] {
        ++_deeds[{Patrol, 0}];
        const int32_t stage = user->BestRecordStageIndex() + user->StagesWonOnHard();
        const int32_t shortest = GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolCanRewardTime);
        // Valued as one patrol of the shortest time that is rewarded, however long it really took.
        NoteClaim("patrol", LinesOf(New<DataPatrolReward>(user->BestRecordWorld(), stage)->GetReward(shortest, 1)));
      });
  battle.SceneParam()->UserModel->OnPatrolFast().Subscribe(&*battle.Mono(), count(Patrol));
}

void Diary::NoteEntry(const DataWorld& world) {
  static const std::map<E_WorldType, E_Mission> deeds = {
      {E_WorldType::FarmingDungeon, E_Mission::PlayDungeon}, {E_WorldType::Dungeon, E_Mission::PlayDungeonGroup},
      {E_WorldType::Challenge, E_Mission::PlayChallenge},    {E_WorldType::Defence, E_Mission::PlayDefence},
      {E_WorldType::NoDieBoss, E_Mission::PlayNoDieBoss},    {E_WorldType::Raid, E_Mission::PlayRaid}};
  // An entry may count twice: under its world type as the parameter, and under a deed of its own
  // where the table has one.
  ++_deeds[{E_Mission::PlayWorldType, int32_t(world.WorldType())}];
  if (auto deed = deeds.find(world.WorldType()); deed != deeds.end()) ++_deeds[{deed->second, 0}];
}

bool Diary::IsDoneBefore(const UserMissionModel& quest) const {
  const auto seen = _deeds.find({quest.Data()->Mission(), quest.Data()->Param()});
  return seen != _deeds.end() && seen->second >= quest.Data()->TargetValue();
}

/// The idle stage of the moment is the measure, or the last one on which the hero has stayed for a while.
void Diary::LookAtTheClaims(const BattleManager& battle, double passed) {
  constexpr double secondsToTell = 20;
  const DataWorld& world = *battle.DataWorld();
  const bool isIdle = world.WorldType() == E_WorldType::Normal && world.IsParkingStage();
  // Moving to another idle stage or leaving for a fight starts the measure anew, but the last rate
  // stays in use until a new one is found.
  if (const int32_t stage = isIdle ? world.CurrentStage() : 0; std::exchange(_idleStage, stage) != stage) {
    _idleSeconds = 0;
    _idleCoins = 0;
  }
  _idleSeconds += passed;
  // 300 coins in 30 seconds make 600 a minute. Shorter stays are too few seconds to go by.
  if (isIdle && _idleSeconds > secondsToTell) _coinsAMinute = double(_idleCoins) / _idleSeconds * 60;

  const auto& log = App::LogRepository()->GetItemAll();
  for (int32_t index = log.IndexOf(_lastGain) + 1; index < log.Count(); ++index) {
    const std::string kind = ClaimOf(E_LogEvent(log[index]->Ev));
    if (!kind.empty()) NoteClaim(kind, log[index]->It);
  }
  // Moves on even if NoteClaim has dropped the lines, so claims from before the first rate aren't
  // made up for later.
  _lastGain = log.empty() ? nullptr : log.Last();
}

void Diary::NoteClaim(const std::string& kind, const List<Ref<Item>>& lines) {
  // Without a rate MinutesFor would divide by 0.
  if (_coinsAMinute == 0) return;
  if (const double minutes = MinutesFor(lines, _coinsAMinute); minutes > 0) _journey.Claims.push_back({kind, minutes});
}

void Diary::LookAtTheQuest(const BattleManager& battle) {
  auto& handler = battle.Mission()->CurrentQuest();
  if (!handler) return;
  // Comes first, so that the last of Quests is the current one when its time is noted.
  NoteQuest(*handler->Model());
  auto& card = _journey.Quests.back();
  if (!card.Took && handler->Model()->IsComplete()) card.Took = _journey.End.Played - card.Came.Played;
}

/// Several may come and go between two looks.
void Diary::NoteQuest(const UserMissionModel& quest) {
  // Both the event and the looks report a quest; by its id the second report of the same one does
  // nothing.
  if (std::exchange(_quest, quest.MissionId()) == quest.MissionId()) return;
  auto& quests = _journey.Quests;
  // The last quest may have ended unseen between two looks; then it ends when its successor comes.
  if (!quests.empty() && !quests.back().Took) quests.back().Took = _journey.End.Played - quests.back().Came.Played;
  quests.push_back({.Came = _journey.End,
                    .Text = quest.Data()->Desc(),
                    .IsOld = !quest.IsComplete() && IsDoneBefore(quest),
                    .LeadsTo = ToText(quest.Data()->Contents())});
  if (quest.IsComplete()) quests.back().Took = 0;
  // _questPay still holds the pay of the quest before, which counts as claimed once the next one
  // appears. Only then may it be replaced.
  if (_questPay) NoteClaim("quest", LinesOf(_questPay));
  _questPay = quest.Data()->RewardGroup()->Rewards();
}
