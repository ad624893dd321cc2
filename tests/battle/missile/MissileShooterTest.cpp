/*
 * Fires scripts on an empty range and checks what leaves the shooter: the directions and offsets
 * of a volley, the choice of aim, the danger marker and what ends a script early. Reset replaces
 * Row, Pattern and Shooter, so a case sets its values after Reset and before Fire.
 */
#include "battle/missile/ShootingRange.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"

TEST(MissileShooter, PatternsSpreadAVolley) {
  struct Case {
    int32_t Missiles, Shots, Range, Turn, Width, Inverse;
    Numbers32 Headings, Offsets;
  };
  // Steps are whole degrees: 4 missiles over 100 are 100 / 3 = 33 apart, hence -50, -17, 16, 49. A
  // full circle divides by 4 instead, else the last would fly with the first; its -180 reads as
  // 180.
  const Case cases[] = {
      {2, 1, 180, 0, 0, 0, {-90, 90}, {0, 0}},
      {4, 1, 360, 0, 0, 0, {180, -90, 0, 90}, {0, 0, 0, 0}},
      {4, 1, 100, 0, 0, 0, {-50, -17, 16, 49}, {0, 0, 0, 0}},
      {3, 1, 60, 0, 0, 1, {30, 0, -30}, {0, 0, 0}},
      {3, 1, 0, 0, 50, 0, {0, 0, 0}, {50, 0, -50}},
      {1, 3, 0, 30, 0, 0, {30, 60, 90}, {0, 0, 0}},
  };
  ShootingRange range;
  for (auto& [missiles, shots, angleRange, turn, width, inverse, headings, offsets] : cases) {
    range.Reset();
    auto& pattern = *range.Pattern;
    std::tie(pattern.MissilePerShot, pattern.ShotCount, pattern.AngleRange) = std::tuple(missiles, shots, angleRange);
    std::tie(pattern.CustomAngle, pattern.MissilePerWidth, pattern.MissilePerShotInverseOrder) =
        std::tuple(turn, width, inverse);
    range.Fire();
    EXPECT_EQ(range.Headings(), headings);
    EXPECT_EQ(range.Offsets(), offsets);
  }
}

TEST(MissileShooter, ShotsAimAnewOrKeepTheirDirectionWhereNobodyIsFound) {
  ShootingRange range;
  // 90 leads to the dummy 4 units away, not to the one at -45 degrees, about 5.7 away; 0 is the
  // direction that Fire was given.
  for (auto [manner, heading] : {std::pair{0, 0}, {1, 0}, {2, 90}, {3, 0}, {5, 90}}) {
    range.Reset();
    range.Dummy(-4, 4);
    range.Dummy(4, 0);
    range.Pattern->UpdateShootDirection = manner;
    range.Fire();
    EXPECT_EQ(range.Headings(), Numbers32{heading}) << manner;
  }
}

TEST(MissileShooter, WhatEnemiesAndRivalsShootGlowsAndTheSquadsDoesNot) {
  ShootingRange range;
  // Player comes again after Enemy, so that a marker left on in a reused missile would show.
  for (auto team : {E_Team::Player, E_Team::Enemy, E_Team::Player, E_Team::Neutral}) {
    range.Reset();
    range.Shooter->SetTeam(team);
    EXPECT_EQ(range.Fire()->GetNode().Child("danger")->IsSelfActive(), team != E_Team::Player);
  }
}

TEST(MissileShooter, StopHaltsWhatIsPendingUnlessAnotherScriptBegins) {
  struct Case {
    bool Stops, FiresAgain;
    size_t Missiles;
  };
  ShootingRange range;
  // Shots leave at 0, 0.3 and 0.6 seconds, and all still fly when counted at 0.85. With a script
  // begun right after Stop, the pending two come as well: 3 + 3 = 6.
  for (auto [stops, firesAgain, missiles] :
       {Case{false, false, 3}, {true, false, 1}, {false, true, 6}, {true, true, 6}}) {
    range.Reset();
    range.Pattern->ShotCount = 3;
    range.Pattern->ShotDelay = 0.3f;
    range.Fire();
    range.Play(0.1);
    if (stops) range.Shooter->Stop();
    if (firesAgain) range.Fire();
    range.Play(0.75);
    EXPECT_EQ(range.Missiles().FieldMissiles().size(), missiles) << stops << firesAgain;
  }
}

TEST(MissileShooter, TheOwnersDeathStopsItsShotsAndEndsLinkedMissiles) {
  struct Case {
    int32_t IsLinked;
    bool GoesOn;
    size_t Missiles;
  };
  ShootingRange range;
  for (auto [isLinked, goesOn, missiles] : {Case{0, false, 1}, {1, false, 0}, {0, true, 2}}) {
    range.Reset();
    auto owner = range.Dummy(4, 0);
    range.Shooter->SetParentCharacter(owner);
    if (goesOn) range.Shooter->DisableStopByDie();
    // Slow and long-lived, so that the first missile is still there at 5.5 seconds, after the
    // second shot was due at 5.
    range.Row->SpeedStartMin = range.Row->SpeedStartMax = 10;
    range.Row->LifeTime = 9;
    range.Pattern->CheckCharacterDie = isLinked;
    range.Pattern->ShotCount = 2;
    range.Pattern->ShotDelay = 5;
    range.Fire();
    owner->ForceDamage(owner->CurrentHp(), {E_DamageType::Missile}, false, false);
    range.Play(3);
    range.Dummy(4, 0);  // its figure lives again
    range.Play(2.5);
    EXPECT_EQ(range.Missiles().FieldMissiles().size(), missiles) << isLinked << goesOn;
  }
}
