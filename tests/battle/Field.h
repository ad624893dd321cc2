#pragma once
#include "domain/Player.h"
#include "tools/field/FieldRun.h"

/// A player in a battle without a screen. One at a time; an error in the log fails the test.
///
///   Field field{{.stage = 3, .boss = true, .sample = E_SamplePlayer::FirstWorld}};
///   field.PlayUntil([&] { return field.IsComplete(); });
///
///   Field field{{.waves = false}};
///   auto slime = field.Spawn("Slime", {0, 0, 4});
///   field.Play(2);
///   field.Picture("/tmp/slime.png");   // with `.pictures = true`
class Field : private Player, public FieldRun {
public:
  struct Options {
    int32_t world = 1, stage = 1;
    bool boss = false;  ///< Else the idle stage.
    E_SamplePlayer sample = E_SamplePlayer::New;
    int32_t seed = 1;
    int32_t stepsPerSecond = 60;
    bool waves = true;     ///< Without, nobody comes but whom the test spawns.
    bool overlay = false;  ///< Gauges and numbers; with pictures too.
    bool pictures = false;
    /// Before the battle is made: changes tables, or the parameters with their user, hero and world.
    std::function<void(SceneParam&)> prepare;
  };

  Field() : Field(Options()) {}
  explicit Field(Options options);

  using FieldRun::Hero;
  using FieldRun::Play;
  using FieldRun::PlayUntil;
  using FieldRun::Run;
  using Player::Coins;
  using Player::TakeErrors;
  using Player::User;
};
