/*
 * Keeps the journal of a play test. Each look adds the real time since the last one to the time
 * played and, once a battle runs, compares the game with what was noted before. What happens
 * between two looks comes in through events, to which it subscribes once for each battle it meets.
 * Both ways write into one journey, often into the last entry of a list, so that entry has to be
 * added first. A day must be opened before the first look, or the clock has no start.
 */
#include "tools/testplayer/Diary.h"

#include "base/App.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/BossDeaths.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacter.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/pet/UserPetRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/trees/TreeRunner.h"
#include "master/companion/PetMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Contents.h"
#include "master/define/EquipEnums.h"
#include "master/define/StageEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/item/ItemMaster.h"

namespace {
constexpr double newsSeconds = 5, sampleSeconds = 30, minutesToHold = 5;

/// What money buys, what is used up at once, and what only stands for something else.
bool IsFreeCurrency(const ItemMaster& item) {
  constexpr int32_t experience = 9, advert = 99, mileage = 6;
  if (item.ItemType == "BattleField" || item.ItemType == "Pass" || item.ItemType == "EventPoint") return false;
  return item.id != experience && item.id != advert && item.id != mileage && item.id != Const::ITEM_ID_PAY_GEM;
}

/// How far the modes are that have levels of their own.
std::string LaddersOf(UserDataModel& user) {
  return Format("farming {0}, crypt {1}, forge {2}, defense {3}, undying {4}, raid {5}, tower {6}",
                user.LastFarmnigDungeon(), user.GetLastDungeonStage(1), user.GetLastDungeonStage(2),
                user.LastDefenceDungeon(), user.LastNoDieBossDungeon(), user.LastRaid(), user.GetLastChallenge(1));
}

/// Of a task that is written as "Brute:12: <NcRunForward>".
bool IsAttack(const std::string& task) {
  return std::ranges::any_of(std::array{"Attack", "Shoot", "Skill", "Summon", "JumpTarget", "RunForward"},
                             [&](auto word) { return task.contains(word); });
}

int64_t HeldOf(int32_t item) { return New<UserItemUseCase>()->GetHasCount(New<DataItem>(item, 0)); }

/// Hard begins wherever a run stands, so a stage is reached there only by a victory before it.
int32_t ReachedOnHard(int32_t won) {
  // With 100 normal stages, no victory gives 0, one gives 102, and 100 give 200, since no stage
  // follows the last.
  const int32_t normal = DataWorld::GetStageTotalCount();
  return won > 0 ? normal + std::min(won + 1, normal) : 0;
}
/// Who ends a fight that lasts too long is no boss of the stage.
bool IsReaper(const GoCharacterBase& character) {
  auto* enemy = dynamic_cast<const GoCharacterEnemy*>(&character);
  return enemy && enemy->DataEnemy()->IsReaper();
}
}  // namespace

std::string Journey::NameOf(int32_t stage) {
  // Hard stages are numbered on from the normal ones: with 100 of those, 103 is hard and has the
  // world and index of stage 3. A number below 1 is read as stage 1.
  const int32_t normal = DataWorld::GetStageTotalCount();
  const bool isHard = stage > normal;
  auto [world, index] = DataWorld::GetStageToWorld(std::max(stage - (isHard ? normal : 0), 1));
  return Format("{0}{1}-{2}", isHard ? "hard " : "", world, index);
}

Journey::Moment Diary::Now() const {
  // Adds what has passed since the last look without storing it, so an event between two looks
  // gets its own time and the next look still counts the whole span once.
  return {_journey.End.Day, _journey.End.Played + Time::Now(Clock::Real) - _lookedAt};
}

void Diary::Open(int32_t day) {
  _journey.End.Day = day;
  _lookedAt = Time::Now(Clock::Real);
}

void Diary::Look() {
  // The same reading ends this span and begins the next, so no time is lost or counted twice. Time
  // without a battle counts too, which is why this stands before the return.
  const double now = Time::Now(Clock::Real), passed = now - std::exchange(_lookedAt, now);
  _journey.End.Played += passed;
  auto& battle = BattleManager::Instance();
  if (!battle || battle->Phase() == BattlePhase::Preparing) return;
  // The order matters: LookAtTheRoad adds the stage and CountCurrencies the holdings that
  // TakeSample reads at the end.
  Watch(*battle);
  LookAtTheRoad(*battle);
  LookAtTheQuest(*battle);
  NoteAttacks();
  LookAtTheClaims(*battle, passed);
  CountCurrencies();
  if (_journey.End.Played >= _newsAt) LookForNews(*battle);
  if (_journey.End.Played >= _sampledAt) TakeSample();
}

void Diary::Watch(BattleManager& battle) {
  // A battle that is already watched ends here; otherwise each look would subscribe again and
  // kills would count several times.
  if (std::exchange(_watched, &battle) == &battle) return;
  _kills += battle.EnemyManager()->EnemyKillCount();
  battle.EnemyManager()->OnEnemyDieBefore().Subscribe(this, [this](const auto& enemy) {
    ++_kills;
    if (enemy == _newBoss) NoteBossEnd(true);
  });
  battle.EnemyManager()->OnSpawned().Subscribe(this, [this, battle = Handle(&battle)](const auto& enemy) {
    if (IsLadderBoss(enemy) && !IsReaper(*enemy)) NoteBoss(enemy, *battle);
  });

  WatchDeeds(battle);
  battle.Mission()->OnUpdateQuest().Subscribe(this, [this](const Ref<UserMissionModel>& quest) {
    if (quest) NoteQuest(*quest);
  });

  // The player's own looks come in bursts, and seldom while the hero fights alone.
  Interval(1).Subscribe(this, [this, battle = Handle(&battle)](int64_t) {
    if (battle) LookAtTheHero(*battle);
  });

  // Makes a handler for events with whatever arguments, which notes the time of the first and
  // ignores the rest. The reference points into the diary's own journey, so it outlasts this
  // method.
  auto notesFirst = [this](std::optional<double>& first) {
    return [this, &first](auto&&...) {
      if (!first) first = _journey.End.Played;
    };
  };
  battle.OnUpgradeEquip().Subscribe(this, notesFirst(_journey.FirstUpgrade));
  battle.OnSelectRandomAbility().Subscribe(this, notesFirst(_journey.FirstAbility));
  battle.OnGetCoin().Subscribe(this, [this](int32_t coins) { _idleCoins += coins; });
  battle.OnBattleClear().Subscribe(this, [this, battle = Handle(&battle)] { NoteVictory(*battle->DataWorld()); });
  battle.OnGameOver().Subscribe(this, [this, battle = Handle(&battle)] { NoteDefeat(*battle); });
  battle.OnAscend().Subscribe(this, [this](int32_t stage) {
    // A run is measured to its last new stage, not to the ascension: begun at 1000 with a new
    // stage at 1600 it took 600 seconds, but 0 if the last new stage came at 900, before it began.
    const double reached = _journey.Stages.empty() ? 0 : _journey.Stages.back().Reached.Played;
    _journey.Ascensions.push_back({.At = _journey.End,
                                   .Stage = stage,
                                   .Run = std::max(reached, _runBeganAt) - _runBeganAt,
                                   .FirstUnwon = New<UserDataUseCase>()->GetModel()->BestRecordStageTotal() + 1});
    _runBeganAt = _journey.End.Played;
    _hasJustAscended = true;
  });
}

void Diary::NoteVictory(const DataWorld& world) {
  if (world.WorldType() != E_WorldType::Normal || world.Difficulty() == 0) return;
  if (world.CurrentStage() >= DataWorld::GetStageTotalCount() && !_journey.RoadEnd) _journey.RoadEnd = Now();
  // The next LookAtTheRoad makes a new stage of this; it reads the stored record just once, so
  // later victories have to be added here.
  _bestOnHard = std::max(_bestOnHard.value_or(0), ReachedOnHard(world.CurrentStage()));
}

void Diary::NoteBoss(const Handle<GoCharacterBase>& boss, const BattleManager& battle) {
  const int32_t stage = battle.DataWorld()->CurrentStage();
  // A boss that comes back after a defeat isn't noted again, so its entry tells of the first fight
  // on that stage.
  const bool isKnown = std::ranges::count(_journey.Bosses, stage, &Journey::Boss::Stage) > 0;
  if (isKnown || battle.IsBossRushMode() || battle.DataWorld()->Difficulty() > 0) return;
  // While this handle is filled, the last of Bosses is the fight that goes on: NoteAttacks,
  // LookAtTheHero and NoteBossEnd rely on that when they write to it.
  _newBoss = boss;
  const UserCharacterModel& hero = *battle.SceneParam()->CharacterModel;
  const auto weapon = hero.GetEquip(E_EquipSlot::Weapon);
  _journey.Bosses.push_back(
      {.Stage = stage,
       .Name = boss->Data()->Name(),
       .Came = Now(),
       .HeroLevel = hero.Level(),
       .HeroHealth = battle.PlayerManager()->ControlHero()->Status()->MaxHp(),
       .Weapon = weapon ? Format("{0} +{1}", weapon->DataEquip()->Name(), weapon->Level()) : "none",
       .Waves = battle.PlayTime()});
}

/// A task tells until its next run how the last one has ended.
void Diary::NoteAttacks() {
  const auto runner = _newBoss ? _newBoss->GetNode().Get<TreeRunner>() : nullptr;
  if (!runner || !runner->Root()) return;
  BehaviourTree::LookAtTasks(*runner->Root(), [&](const std::string& place, TreeStatus last) {
    const std::string task = place.substr(place.rfind('/') + 1);
    // The first sight of an attack enters it as false, and one run or success makes it true for
    // good, so attacks that were never seen to work stay listed too.
    if (IsAttack(task))
      _journey.Bosses.back().Attacks[task] |= last == TreeStatus::Running || last == TreeStatus::Success;
  });
}

void Diary::NoteBossEnd(bool isBeaten) {
  // Has to come before the handle is emptied, because NoteAttacks finds the boss through it.
  // Emptying it then keeps a second call from overwriting the end.
  NoteAttacks();
  if (!std::exchange(_newBoss, {})) return;
  auto& boss = _journey.Bosses.back();
  boss.Lived = Now().Played - boss.Came.Played;
  boss.IsBeaten = isBeaten;
  if (!isBeaten) boss.LeastHealth = 0;
}

void Diary::NoteDefeat(const BattleManager& battle) {
  const DataWorld& world = *battle.DataWorld();
  if (world.WorldType() != E_WorldType::Normal || battle.IsBossRushMode()) return;
  NoteBossEnd(false);
  auto& runs = _journey.Ascensions;
  const bool isEarly =
      !runs.empty() && runs.back().Landed > 0 && Now().Played - runs.back().LandedAt < minutesToHold * 60;
  // On hard a hero tries what is beyond it, and a boss that outlives its time has killed nobody.
  const bool hasDied = world.Difficulty() == 0 && battle.PlayerManager()->ControlHero()->IsDie();
  if (isEarly && hasDied) {
    auto& run = runs.back();
    // The conditional yields the counter itself, so the increment reaches the run. If it landed on
    // 40, a death on an ordinary stage goes to Falls, one at a boss on 45 to LostFurtherOn, and
    // one at the boss on 40 to LostFights.
    ++(!world.IsBossStage() ? run.Falls : world.CurrentStage() > run.Landed ? run.LostFurtherOn : run.LostFights);
  }
  if (!world.IsBossStage()) return;
  if (!_journey.FirstDefeat) _journey.FirstDefeat = Now().Played;
  const int32_t number = world.CurrentStage() + (world.Difficulty() > 0 ? DataWorld::GetStageTotalCount() : 0);
  // Stages holds just the bests that a look has found: if they went from 3 to 6 at once, a defeat
  // on 5 finds no entry and adds to none.
  auto stage = std::ranges::find(_journey.Stages, number, &Journey::Stage::Number);
  if (stage != _journey.Stages.end()) ++stage->Defeats;
}

void Diary::LookAtTheRoad(const BattleManager& battle) {
  const UserDataModel& user = *battle.SceneParam()->UserModel;
  auto& hero = *battle.SceneParam()->CharacterModel;
  const int32_t place = DataWorld::GetStageCount(user.LastWorld(), user.LastStageIndex());
  if (!_bestOnHard) _bestOnHard = ReachedOnHard(user.GetBestStageByDifficulty(1));
  const int32_t normal = DataWorld::GetStageTotalCount(), reached = std::max(place, *_bestOnHard);
  // On hard the place counts no further than victories prove: with 100 normal stages and one hard
  // victory, place 5 would be 105 but is taken as 102.
  _stage = user.LastDifficulty() > 0 ? std::min(normal + place, reached) : place;
  _level = hero.Level();
  const DataWorld& world = *battle.DataWorld();
  if (!_journey.FirstBoss && world.WorldType() == E_WorldType::Normal && world.IsBossStage())
    _journey.FirstBoss = _journey.End.Played;

  const bool isRush = battle.IsBossRushMode();
  auto& runs = _journey.Ascensions;
  // True in the one look that finds the rush gone after a look that was still in it; the place at
  // that moment is where the run landed. The exchange must run in each of these looks, or the
  // change would be missed.
  const bool isOver = std::exchange(_isInRush, isRush) && !isRush;
  if (isOver && !runs.empty() && runs.back().Landed == 0) {  // the step to hard has a rush of its own
    runs.back().Landed = place;
    runs.back().LandedAt = _journey.End.Played;
  }

  auto& stages = _journey.Stages;
  const int32_t best = stages.empty() ? 0 : stages.back().Number;
  // The place counts within one difficulty, so a best on hard is cut to the number of normal
  // stages: with a best of 102 and 100 normal stages, the run is back at 100.
  if (!runs.empty() && !runs.back().Back && place >= std::min(best, normal))
    runs.back().Back = _journey.End.Played - runs.back().At.Played;
  // Nothing but a new best gets past this, so the numbers in Stages rise strictly and the last one
  // is the best.
  if (reached <= best) return;
  _power = New<Formula>()->GetBattleRate(hero.DataCharacter());
  stages.push_back({_journey.End, reached, _level, _power, 0});
  Note("world", Format("{0}", user.LastWorld()));
}

void Diary::LookAtTheHero(const BattleManager& battle) {
  auto hero = battle.PlayerManager()->ControlHero();
  if (battle.DataWorld()->WorldType() != E_WorldType::Normal || !hero || !battle.EnemyManager()->IsExistEnemy()) return;
  auto& ground = *battle.Stage()->BackgroundManager();
  ++_journey.Looks;
  if (ground.IsInTheMiddle(hero->GetNode().Position())) ++_journey.LooksInTheMiddle;
  if (!_newBoss) return;
  auto& least = _journey.Bosses.back().LeastHealth;
  // Kept as a share of full health, so 30 of 120 is 0.25, and as the lowest that these looks have
  // seen in the fight.
  least = std::min(least, double(hero->CurrentHp()) / double(hero->Status()->MaxHp()));
}

void Diary::CountCurrencies() {
  auto& currencies = _journey.Currencies;
  if (currencies.empty()) {
    for (auto& item : ItemMaster::GetList()) {
      if (IsFreeCurrency(*item)) currencies.push_back({.Item = item->id, .Name = DataItem(item->id, 0).Name()});
    }
  }
  const bool hasLostCoins = std::exchange(_hasJustAscended, false);
  for (auto& currency : currencies) {
    // Compares with the last look, so what comes and goes in between is netted: 50 gained and 30
    // spent count as 20 gained.
    const int64_t held = HeldOf(currency.Item), change = held - std::exchange(currency.Held, held);
    if (change > 0) currency.Gained += change;
    // Coins that vanish with an ascension are no spending. The new holding is stored all the same,
    // so the loss doesn't turn up in the next look.
    if (change >= 0 || (hasLostCoins && currency.Item == Const::ITEM_ID_COIN)) continue;
    currency.Spent -= change;
    currency.LastSpentOn = _journey.End.Day;
  }
}

void Diary::LookForNews(const BattleManager& battle) {
  _newsAt = _journey.End.Played + newsSeconds;
  for (auto& content : battle.Contents()->GetUnlockContents()) {
    if (content->Contents() != E_Contents::Unknown) Note("feature", ToText(content->Contents()));
  }
  for (auto& hero : App::Repository()->Character()->GetAll()) Note("hero", HeroMaster::Get(hero->HeroId)->Name);
  for (auto& skill : App::Repository()->Skill()->GetAll()) {
    if (skill->Level > 0 || skill->Count > 0) Note("skill", New<DataMainSkill>(skill->Id, 1, 0)->Name());
  }
  for (auto& pet : App::Repository()->Pet()->GetAll()) {
    if (pet->Level > 0 || pet->CardCount > 0) Note("pet", New<DataCharacterPet>(PetMaster::Get(pet->PetId), 1)->Name());
  }
  auto& hero = *battle.SceneParam()->CharacterModel;
  for (auto& ability : hero.SelectAbilitySkills()) Note("ability", ability->Name());
  for (auto& piece : hero.Equips()) {
    if (piece) Note("grade", Format("{0}", piece->DataEquip()->Grade()));
  }
}

void Diary::Note(const std::string& kind, const std::string& name) {
  // The kind is part of the key, so a hero and a pet of the same name are both news. Known keys
  // are dropped here, which lets LookForNews go through its whole lists each time.
  if (_known.insert(kind + " " + name).second) _journey.News.push_back({_journey.End, kind, name});
}

void Diary::TakeSample() {
  // Counted from this look and not from when the sample was due, so samples lie at least 30
  // seconds apart and a gap isn't made up for.
  _sampledAt = _journey.End.Played + sampleSeconds;
  auto& param = *BattleManager::Instance()->SceneParam();
  _power = New<Formula>()->GetBattleRate(param.CharacterModel->DataCharacter());
  Journey::Sample sample{_journey.End, _stage, _journey.Stages.back().Number, _level, _power, {}};
  for (auto& currency : _journey.Currencies) sample.Held.push_back(currency.Held);
  _journey.Samples.push_back(std::move(sample));
}

std::string Diary::Summary() const {
  const int32_t best = _journey.Stages.empty() ? 1 : _journey.Stages.back().Number;
  return Format("stage {0}, best {1}, level {2}, {3} kills; {4}", Journey::NameOf(_stage), Journey::NameOf(best),
                _level, _kills, LaddersOf(*New<UserDataUseCase>()->GetModel()));
}
