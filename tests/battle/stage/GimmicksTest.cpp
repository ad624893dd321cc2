/*
 * Builds each kind of stage gimmick from its creator and checks what it does to the figures near
 * it. Most checks are plain functions that take a field; one test runs them from a table, each
 * with a StillField of its own, and two further tests cover a hero who fights or is steered. A
 * check builds its gimmick at a common spot, puts figures on or beside it, lets time pass and
 * compares the outcome. Many expected values depend on the total time played so far, so changing
 * one Play shifts those after it.
 */
#include "base/device/OptionSaveData.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StillField.h"
#include "battle/stage/gimmicks/GimmickBoxes.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/gimmicks/GimmickMachines.h"
#include "battle/stage/gimmicks/GoGimmickAreaField.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "battle/stage/gimmicks/GoGimmickBlackHole.h"
#include "battle/stage/gimmicks/GoTrapGround.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/StageEnums.h"

namespace {

/// The middle of a cell with room around it, out of the hero's reach.
constexpr Vec3 gimmickSpot{0.5f, 0, 4.5f};

// Place and settings are applied before the creators run, because these build the gimmick from
// them. The node returned is the one that carries the creator; the gimmick itself is found below
// it, which is why callers go on with GetBelow or Find.
template <class Creator>
Handle<Node> Build(StillField& field, std::function<void(Creator&)> set = [](Creator&) {}, Vec3 place = gimmickSpot) {
  auto node = Node::Create("gimmick", *field->WorldRoot());
  node->SetPosition(place);
  set(*node->Add<Creator>());
  field.Run(GimmickCreatorBase::CreateAllAsync(node, field->DataWorld()->DataStage(), E_Direction4::Down));
  return node;
}

void PutHero(StillField& field, Vec3 place) { field.Hero()->GetNode().SetPosition(place); }
// The damaging ground exists only while a trap is out, so the number of these components tells
// whether, and on how many cells, it is armed.
size_t ArmedTraps(const Handle<Node>& gimmick) { return gimmick->GetAllBelow<GoTrapGround>().size(); }

void FanBlowsItsTeamToItsEnd(StillField& field) {
  // The goblin starts 2.5 units along a fan 4 units long and drifts 2 units a second, so half a
  // second takes it to 3.5. Two more seconds at that pace would take it to 7.5; that it stops near
  // 4 shows the end of the fan's reach. The hero stands in the same stream but belongs to the
  // other team.
  Build<GimmickCreatorFan>(field, [](auto& fan) { fan.ApplyTeam = E_Team::Enemy, fan.Speed = 40, fan.Length = 4; });
  auto goblin = field.Dummy("Goblin", gimmickSpot + Forward * 2.5f);
  PutHero(field, gimmickSpot);
  field.Play(0.5);
  EXPECT_NEAR(goblin->Position().z - gimmickSpot.z, 2.5f + 0.5f * 2, 0.15f);  // half strength
  field.Play(2);
  EXPECT_NEAR(goblin->Position().z - gimmickSpot.z, 4, 0.25f);
  EXPECT_NEAR(field.Hero()->Position().z, gimmickSpot.z, 0.01f);
}

void MudSlowsForAsLongAsOneStandsInIt(StillField& field) {
  Build<GimmickCreatorSlowTile>(field, [](auto& mud) { mud.ApplyTeam = E_Team::Enemy; });
  auto goblin = field.Dummy("Goblin", gimmickSpot);
  auto speed = goblin->Status()->MoveSpeed();
  // Three seconds are meant to outlast a single application of the slowing effect, so the goblin
  // is still slow only if the mud keeps renewing it. Once it is outside, its speed must return to
  // exactly the old value.
  field.Play(3);
  EXPECT_LT(goblin->Status()->MoveSpeed(), speed * 0.7f);
  goblin->GetNode().SetPosition(gimmickSpot + Right * 3.0f);
  field.Play(1);
  EXPECT_EQ(goblin->Status()->MoveSpeed(), speed);
}

void JumpPadThrowsWalkersOnly(StillField& field) {
  // Targets are given as cells, and the landing place is the middle of the cell: {0, 8} becomes x
  // 0.5, z 8.5. That is 4 units from the pad, within the allowed 2 to 6. The bat stands on the
  // same pad and has to stay where it is.
  Build<GimmickCreatorJump>(field, [](auto& pad) { pad.TargetPos = {0, 8}, pad.DistanceMin = 2, pad.DistanceMax = 6; });
  auto bat = field.Dummy("Bat", gimmickSpot), goblin = field.Dummy("Goblin", gimmickSpot);
  field.Play(1.3);
  EXPECT_TRUE(goblin->IsJump());
  field.Play(0.9);
  EXPECT_FALSE(goblin->IsJump());
  EXPECT_LT(Distance(goblin->Position(), {0.5f, 0, 8.5f}), 0.2f);
  EXPECT_LT(DistanceXZ(bat->Position(), gimmickSpot), 0.1f);
}

void TeleporterCarriesTheHeroAndGivesControlBack(StillField& field) {
  Build<GimmickCreatorTeleport>(field, [](auto& pad) { pad.TargetPos = {-3, -6}; });
  auto data = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
  auto knight = field.Run(field->PlayerManager()->CreateSupporterAsync(data, gimmickSpot));
  // The knight belongs to the hero and stands on the pad, so a pad that reacted to his whole side
  // would take control from the hero here.
  knight->SetMaster(field.Hero(), 0);
  field.Play(0.5);
  EXPECT_FALSE(field.Hero()->IsControlOff());  // it wasn't the hero who stepped on it

  PutHero(field, gimmickSpot);
  // At 0.9 seconds he has arrived but can't be steered yet; by 1.1 seconds control must be back.
  field.Play(0.9);
  EXPECT_LT(Distance(field.Hero()->Position(), {-2.5f, 0, -5.5f}), 0.01f);
  EXPECT_TRUE(field.Hero()->IsControlOff());
  field.Play(0.2);
  EXPECT_FALSE(field.Hero()->IsControlOff());
  EXPECT_TRUE(field.Hero()->IsActive());
}

void TeleporterLeavesAHeroWhoDiesOnTheWayOutOfReach(StillField& field) {
  Build<GimmickCreatorTeleport>(field, [](auto& pad) { pad.TargetPos = {-3, -6}; });
  PutHero(field, gimmickSpot);
  field.Play(0.5);
  // Half a second in, the teleport is still under way. What it does on arrival must not switch the
  // collider of a dead hero back on.
  field.Kill(field.Hero());
  field.Play(1);
  ASSERT_TRUE(field.Hero()->IsDie());
  EXPECT_FALSE(field.Hero()->Collider()->IsEnabled());
}

void ChestPaysItsValueInTheStagesCoinsOnce(StillField& field) {
  Build<GimmickCreatorRandomBox>(field, [](auto& chest) { chest.RewardValue = 7; });
  int64_t before = field.Coins();
  // He comes, goes away and comes back. The sum is compared with the amount before the first visit
  // each time, so a second payment would show as 14 times the base coin instead of 7.
  for (Vec3 place : {gimmickSpot, Vec3(0), gimmickSpot}) {
    PutHero(field, place);
    field.Play(3);
    EXPECT_EQ(field.Coins() - before, 7 * field->DataWorld()->BaseCoin());
  }
}

void BarrelTakesAShareOfTheHitPointsOfThoseAround(StillField& field) {
  auto barrel = Build<GimmickCreatorFragileBox>(field, [](auto& box) {
                  box.DestroyMissileScriptId = "FireBurst";
                  box.MissileTeam = E_Team::Player;
                })->GetBelow<GoGimmickFragileBox>();
  auto monster = field.Dummy("SteamRoller", gimmickSpot + Right);
  // Two arrows break the barrel, and they are shot for the enemy's team so that the monster's loss
  // comes from the burst, which belongs to the player's. That loss has to lie between 5 and 50
  // percent of its hit points.
  for (int shot = 0; shot < 2; ++shot) {
    field->Util()
        ->CreateMissileShooter(E_Team::Enemy, nullptr)
        ->ShootAsync(gimmickSpot + Up - Forward * 3.0f, Forward, New<DataMissileScript>("Enemy_Arrow"),
                     New<DamageParameter>(E_DamageType::Missile, 1, nullptr))
        .Forget();
    field.Play(1.5);
  }
  ASSERT_FALSE(barrel);
  EXPECT_LT(monster->Status()->GetHpInfo().Rate, 0.95f);
  EXPECT_GT(monster->Status()->GetHpInfo().Rate, 0.5f);
}

void CrateBreaksAtTheSecondHitOfItsTeam(StillField& field) {
  auto crate = Build<GimmickCreatorFragileBox>(field, [](auto& box) {
                 box.DamageTeam = E_Team::Enemy;
               })->GetBelow<GoGimmickFragileBox>();
  // The state is fetched while the crate exists, because it has to be read after the crate is
  // gone.
  auto state = crate->GetRawData();
  auto shoot = [&](E_Team team) {
    field->Util()
        ->CreateMissileShooter(team, nullptr)
        ->ShootAsync(gimmickSpot + Up - Forward * 3.0f, Forward, New<DataMissileScript>("Enemy_Arrow"),
                     New<DamageParameter>(E_DamageType::Missile, 1, nullptr))
        .Forget();
    field.Play(1.5);
  };
  // Of these three shots only the last may count. If the others did too, the crate would break at
  // the second shot and not merely be cracked by the end. The position checked at the end is the
  // cell of the spot: 0.5 and 4.5 become 0 and 4.
  for (E_Team team : {E_Team::Player, E_Team::Neutral, E_Team::Enemy}) shoot(team);
  ASSERT_TRUE(crate && crate->GetNode().Child("cracked")->IsActive());
  shoot(E_Team::Enemy);
  EXPECT_FALSE(crate);
  EXPECT_FALSE(state->IsVisible);
  EXPECT_EQ(state->Position, Int3(0, 4, 0));
}

void TimedSpikesCycle(StillField& field) {
  auto trap = Build<GimmickCreatorFootTrapAutoTimer>(field, [](auto& spikes) { spikes.StartDelay = 1; });
  // Half a second puts every look into the middle of a phase: rest at 0.5, warning at 1.5, out at
  // 2.5, then the same again. The traps must be armed in the third phase alone.
  field.Play(0.5);
  for (std::string look : {"rest", "warning", "out", "rest", "warning", "out"}) {
    EXPECT_TRUE(trap->Find(look)->IsActive()) << look;
    EXPECT_EQ(ArmedTraps(trap), look == "out");
    field.Play(1);
  }
}

void TreadSpringsUnderTheHeroOnly(StillField& field) {
  for (std::string prefab : {"FootTrapTriggerBase", "FootTrapTriggerSpikes"}) {
    auto trap = Build<GimmickCreatorTriggerFootTrap>(field, [&](auto& tread) { tread.Prefab = prefab; });
    auto goblin = field.Dummy("Goblin", gimmickSpot);
    field.Play(2.5);
    EXPECT_EQ(ArmedTraps(trap), 0u);
    // The goblin has stood there for 2.5 seconds without effect and is taken away, so whatever
    // springs now is the hero's doing.
    field.Enemies().RemoveForBossClear(goblin);
    PutHero(field, gimmickSpot);
    field.Play(0.5);
    // He steps off before anything comes out. Counted from his first step the looks are at 1.5,
    // 2.5, 3.5 seconds and so on: the trap still springs, once, and then stays down.
    PutHero(field, Vec3(0));
    for (size_t armed : {0, 1, 0, 0, 0}) {
      field.Play(1);
      EXPECT_EQ(ArmedTraps(trap), armed);
    }
    trap->Destroy();
  }
}

void FireComesRowByRowOnWalkableCellsAndKillsEnemies(StillField& field) {
  // Its third row lies beyond the far wall.
  auto rows = Build<GimmickCreatorSpawnTrapByTime>(field, [](auto& fire) { fire.Width = 4; }, {0.5f, 0, 9.5f});
  // One monster stands within the width of the first row and must die as soon as that burns. The
  // goblin at x 2.8 is just past the side of the rows and must live through all of them.
  auto inside = field.Dummy("SteamRoller", {-1.5f, 0, 9}), beside = field.Dummy("Goblin", {2.8f, 0, 9.5f});
  field.Play(2.5);
  // Each row adds 4 burning cells, a second after the one before. The third adds none because its
  // cells can't be walked on, so the number stays at 8.
  for (size_t burning : {0, 4, 8, 8}) {
    EXPECT_EQ(ArmedTraps(rows), burning);
    EXPECT_EQ(inside->IsDie(), burning > 0);
    field.Play(1);
  }
  EXPECT_FALSE(beside->IsDie());
}

void TowerFiresAheadAtItsInterval(StillField& field) {
  Build<GimmickCreatorMissileTower>(
      field, [](auto& tower) { tower.Direction = E_Direction4::Down, tower.MissileScriptId = "Enemy_Arrow"; });
  PutHero(field, gimmickSpot - Forward * 3.0f);
  auto hits = field.Count(field.Hero()->CollisionEventHandler()->OnCollisionDamageEvent());
  // The times add up to 1.9, 3.4, 6.9 and 8.4 seconds, and the hits are totals. So one arrow
  // arrives between the first two looks and the next between the last two, with none in the long
  // pause.
  for (auto [seconds, expected] : {std::pair{1.9, 0}, {1.5, 1}, {3.5, 1}, {1.5, 2}}) {
    field.Play(seconds);
    EXPECT_EQ(*hits, expected);
  }
  // A script name that isn't known leaves the tower unbuilt, without an error.
  auto unknown = Build<GimmickCreatorMissileTower>(field, [](auto& tower) { tower.MissileScriptId = "None"; });
  EXPECT_TRUE(unknown->Children().empty());
}

void MovingTrapSlidesToAndFro(StillField& field) {
  auto fire = Build<GimmickCreatorMoveTrap>(field, [](auto& trap) {
                trap.Direction = E_Direction4::Right, trap.EndDelay = 1;
              })->GetBelow<GoTrapGround>();
  // The trap moves one unit a second over two units and rests a second at either end: out at 1 and
  // 2, resting at 3, back at 4 and 5, resting at 6, and out again at 7.
  for (float way : {1, 2, 2, 1, 0, 0, 1}) {
    field.Play(1);
    EXPECT_NEAR(fire->GetNode().Position().x - gimmickSpot.x, way, 0.15f);
  }
}

void MovingWallSlidesOnceAndShoves(StillField& field) {
  // With the default settings no wall is built. The second one names Down, the direction that
  // Build passes to the creators.
  EXPECT_TRUE(Build<GimmickCreatorMoveWall>(field)->Children().empty());
  auto wall = Build<GimmickCreatorMoveWall>(field, [](auto& mover) {
                mover.Speed = 200, mover.ActiveEnterPosition = {E_Direction4::Down};
              })->GetBelow<GoGimmickMoveWall>();
  auto goblin = field.Dummy("Goblin", gimmickSpot + Forward * 1.5f);
  // The looks come after 1.9, 2.5 and 5.5 seconds in all. The wall has not moved at the first, is
  // halfway at the second and stands at its end, 2 units on, at the last. The goblin was in its
  // way at 1.5 units and must have been pushed clear.
  for (auto [seconds, way] : {std::pair{1.9, 0.0f}, {0.6, 1.0f}, {3.0, 2.0f}}) {
    field.Play(seconds);
    EXPECT_NEAR(wall->GetNode().Position().z - gimmickSpot.z, way, 0.1f);
  }
  EXPECT_GT(DistanceXZ(goblin->Position(), wall->GetNode().Position()), 0.9f);
}

void BlackHolePullsAndHurtsFoesUntilItsEnd(StillField& field) {
  auto hole = Build<GimmickCreatorBlackHole>(field)->GetBelow<GoGimmickBlackHole>();
  hole->SetRadius(4);
  PutHero(field, gimmickSpot - Right * 3.0f);
  auto roller = field.Dummy("SteamRoller", gimmickSpot + Right * 3.0f);
  int64_t hp = roller->CurrentHp();
  field.Run(hole->InitializeAsync(E_Team::Player, 100));
  hole->SetHero(field.Hero(), 5);
  // Ten points every 0.4 seconds within a life of one second make two hits, at 0.4 and 0.8, and so
  // 20. The same sum must be collected for the hero under the number 5 given above.
  hole->SetDamage(New<DamageParameter>(E_DamageType::AttackSkill, 10, nullptr), 0.4f);
  hole->SetLifeCycle(1);
  field.Play(3);
  EXPECT_FALSE(hole);
  // One second of pull has brought the monster from 3 units away to 2. The hero is just as near on
  // the other side but belongs to the hole's team, so he stays.
  EXPECT_NEAR(roller->Position().x - gimmickSpot.x, 2, 0.1f);
  EXPECT_EQ(hp - roller->CurrentHp(), 20);
  EXPECT_EQ(field.Hero()->GetCustomDamageCollect(5), 20);
  EXPECT_NEAR(field.Hero()->Position().x - gimmickSpot.x, -3, 0.01f);
}

void BlackHoleLetsGoOfWhomNothingHurts(StillField& field) {
  auto hole = Build<GimmickCreatorBlackHole>(field)->GetBelow<GoGimmickBlackHole>();
  hole->SetRadius(4);
  auto roller = field.Dummy("SteamRoller", gimmickSpot + Right * 3.0f);
  field.Run(hole->InitializeAsync(E_Team::Player, 100));
  field.Play(1);
  roller->SetInvincibilityMode(true);
  // The place is noted a moment later, so that what is left of the pull has ended before the
  // comparison starts.
  field.Play(0.1);
  const float place = roller->Position().x;
  field.Play(1);
  EXPECT_NEAR(roller->Position().x, place, 0.01f);
}

void AreaFieldKeepsNobodyWhoFellInItAndRisesElsewhere(StillField& field) {
  auto area = field.Run(GoGimmickBase::MakeAsync("Prefab/HealField", field->WorldRoot()))->Get<GoGimmickAreaField>();
  area->GetNode().SetPosition(gimmickSpot);
  field.Run(area->InitializeAsync(E_Team::Player, 20, 1));
  std::string told;
  area->OnEnter().Subscribe(area.get(), [&](auto) { told += "in "; });
  area->OnExit().Subscribe(area.get(), [&](auto) { told += "out "; });
  PutHero(field, gimmickSpot);
  field.Play(0.5);
  // Dying inside has to count as leaving. He is then moved before he is revived, so a field that
  // still held him would report a second exit or entry.
  field.Kill(field.Hero());
  field.Play(0.5);
  PutHero(field, Vec3(0));
  field.Run(field.Hero()->ReviveAsync(1, false));
  field.Play(0.5);
  EXPECT_EQ(told, "in out ");
  // The field is meant to last 20 seconds and its listeners write to a local string. It has to go
  // before this function returns, or a later exit would write to a string that no longer exists.
  area->GetNode().Destroy();
}

void AreaFieldTellsOfItsTeamAndLetsAllLeaveBeforeItsEnd(StillField& field) {
  auto area = field.Run(GoGimmickBase::MakeAsync("Prefab/HealField", field->WorldRoot()))->Get<GoGimmickAreaField>();
  area->GetNode().SetPosition(gimmickSpot);
  field.Run(area->InitializeAsync(E_Team::Player, 2.5f, 1));
  std::string told;
  area->OnEnter().Subscribe(area.get(), [&](auto) { told += "in "; });
  area->OnExit().Subscribe(area.get(), [&](auto) { told += "out "; });
  area->OnStayRepeat().Subscribe(area.get(), [&](auto& all) { told += std::to_string(all.Count()) + " "; });
  area->OnEnd().Subscribe(area.get(), [&] { told += "end"; });
  field.Dummy("Goblin", gimmickSpot + Right * 1.5f);
  // He is inside until 0.7 seconds, outside until 1.4 and then inside again. The repeat at 1
  // second finds 0 figures and the one at 2 seconds finds 1; the end at 2.5 seconds sends him out
  // first. The goblin in the field is never counted.
  for (Vec3 place : {gimmickSpot, Vec3(0), gimmickSpot}) {
    PutHero(field, place);
    field.Play(0.7);
  }
  field.Play(3);
  EXPECT_EQ(told, "in out 0 in 1 out end");
}

}  // namespace

TEST(Gimmicks, EachKindHasItsEffect) {
// The macro pairs a function with its own name for the trace. A new check has to be entered in
// this table, or it is compiled but never run.
#define KIND(check) {#check, check}
  const std::pair<const char*, void (*)(StillField&)> kinds[] = {
      KIND(FanBlowsItsTeamToItsEnd),
      KIND(MudSlowsForAsLongAsOneStandsInIt),
      KIND(JumpPadThrowsWalkersOnly),
      KIND(TeleporterCarriesTheHeroAndGivesControlBack),
      KIND(TeleporterLeavesAHeroWhoDiesOnTheWayOutOfReach),
      KIND(ChestPaysItsValueInTheStagesCoinsOnce),
      KIND(BarrelTakesAShareOfTheHitPointsOfThoseAround),
      KIND(CrateBreaksAtTheSecondHitOfItsTeam),
      KIND(TimedSpikesCycle),
      KIND(TreadSpringsUnderTheHeroOnly),
      KIND(FireComesRowByRowOnWalkableCellsAndKillsEnemies),
      KIND(TowerFiresAheadAtItsInterval),
      KIND(MovingTrapSlidesToAndFro),
      KIND(MovingWallSlidesOnceAndShoves),
      KIND(BlackHolePullsAndHurtsFoesUntilItsEnd),
      KIND(BlackHoleLetsGoOfWhomNothingHurts),
      KIND(AreaFieldKeepsNobodyWhoFellInItAndRisesElsewhere),
      KIND(AreaFieldTellsOfItsTeamAndLetsAllLeaveBeforeItsEnd)};
#undef KIND
  for (auto [name, check] : kinds) {
    SCOPED_TRACE(name);
    // Each check gets a field of its own, so it may kill the hero or leave its gimmick standing.
    // An exception fails that check alone and the loop goes on.
    StillField field;
    EXPECT_NO_THROW(check(field));
  }
}

TEST(Gimmicks, AHeroWhomAPadHasMovedFightsOn) {
  for (bool jumps : {true, false}) {
    StillField field;
    field.LetHeroFight();
    if (jumps) Build<GimmickCreatorJump>(field, [](auto& pad) { pad.TargetPos = {-3, -8}; });
    if (!jumps) Build<GimmickCreatorTeleport>(field, [](auto& pad) { pad.TargetPos = {-3, -8}; });
    auto roller = field.Dummy("SteamRoller", {3, 0, -5});
    PutHero(field, gimmickSpot);
    // The target cell {-3, -8} has its middle at x -2.5, z -7.5. The five seconds of fighting
    // start once he is there, so a hero who stayed without control or kept jumping would leave the
    // monster unhurt.
    field.PlayUntil([&] { return DistanceXZ(field.Hero()->Position(), {-2.5f, 0, -7.5f}) < 0.3f; }, 3);
    field.Play(5);
    EXPECT_LT(roller->CurrentHp(), roller->Status()->MaxHp()) << "jumps: " << jumps;
  }
}

TEST(Gimmicks, ATappedChestIsOpenedThoughAFoeStandsBesideIt) {
  // Stands in for the player's finger: it turns a point of the world into a place on the screen
  // and reports it as a release, the way a controller reports a tap.
  struct Finger : IHeroController {
    void Start() override {}
    void Stop() override {}
    void TapOn(Vec3 point) { _subjectRelease.Send(BattleManager::Instance()->Util()->WorldToUIPosition(point)); }
  };
  StillField field;
  field.LetHeroFight();
  auto chest = Build<GimmickCreatorRandomBox>(field)->GetBelow<GoGimmickRandomBox>();
  // The foe is 0.6 units from the chest, close enough to compete for the same tap.
  field.Dummy("SteamRoller", gimmickSpot + Right * 0.6f);
  auto finger = New<Finger>();
  OptionSaveData::Instance()->TouchMove = true;
  field.Hero()->ControlOn(finger);
  PutHero(field, {0.5f, 0, -4.5f});
  field.Play(0.1);
  finger->TapOn(gimmickSpot + Up * 0.3f);
  field.PlayUntil([&] { return chest->IsOpend(); }, 4);
  EXPECT_TRUE(chest->IsOpend());
}
