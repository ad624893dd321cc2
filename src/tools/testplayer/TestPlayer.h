#pragma once
#include <functional>
#include <set>
#include <vector>

#include "engine/core/Random.h"

#include "tools/testplayer/Hands.h"

class Driver;

/// Plays the real game as a keen player would, by what the screen shows. It answers whatever asks for an answer, and
/// whenever the main screen is free it follows the habit that is due.
class TestPlayer : public Hands {
public:
  /// What a player does now and then. It starts on the free main screen and may end anywhere.
  struct Habit {
    std::string Name;
    double Seconds;  ///< Between two times.
    std::function<void(TestPlayer&)> Follow;
    std::string Sign = "";   ///< What calls for it before its time, where it shows.
    double Share = 1;        ///< Of the player's time, that it may take on the whole.
    bool IsFirst = false;    ///< Whatever else waits, where its sign shows.
    bool LeadsOn = false;    ///< A newcomer first looks at all that is here, and spends what it has.
    std::string Place = "";  ///< What shows where it is done, for who is sent there.
  };
  /// Deals with one kind of thing that opens by itself; false where that doesn't show.
  using Answer = std::function<bool(TestPlayer&)>;

  using Lesson = void (*)(TestPlayer&);

  /// Plays all parts of the game.
  explicit TestPlayer(Driver& game);
  /// Plays only what it is taught.
  TestPlayer(Driver& game, std::initializer_list<Lesson> lessons);

  void Add(Habit habit) { _habits.push_back({std::move(habit)}); }
  void Add(Answer answer) { _answers.push_back(std::move(answer)); }

  /// For its first hour it reads what shows, spends at once what it earns, and soon looks at everything again. So many
  /// seconds go to each line of a talk and each control that is new, and a share of them to what it knows.
  void BeginAsNewcomer(double secondsToRead);
  /// Throws when nothing has moved for five minutes, and tells what shows.
  void Play(double seconds, const std::function<void()>& eachSecond);
  /// The app has started anew.
  void Wake();
  /// Takes the habits in another order from now on, so that a short visit may begin with any.
  void Shuffle() { _whim.Shuffle(_habits); }
  /// A new run calls for abilities and victories, not for chores that are done.
  void TurnToTheFight();
  /// Whatever may help is tried at once.
  void LookEverywhere();
  /// What has begun may take so long: no day ends in its middle.
  void SeeOut(double seconds);
  /// Before anything else, once the main screen is free.
  void DoNext(const std::string& habit);
  /// Taps the quest's card to learn where its task is done, and then does that.
  void GoWhereTheCardLeads();

  /// For habits: taps away rewards and messages, until none is left.
  void Acknowledge();
  /// The field of the idle stage shows, and nothing lies over it.
  bool IsHome() const;
  static constexpr int32_t TriesOfARun = 2;
  /// At that of the present stage, for habits that go by how the fights have gone.
  int32_t TriesAtTheBoss = 0, TriesToday = 0;
  double LostAt = 0;      ///< When it came home from the last lost one.
  double LingersFor = 0;  ///< Seconds that it looks around for before each.
  /// Who is new looks around after the first lost fight, then follows the advice alone until a boss has won twice.
  bool HasEverLost = false;
  /// Another run may well have better abilities.
  bool IsStuck() const { return TriesAtTheBoss >= TriesOfARun; }
  void GiveUpTheRun() { TriesAtTheBoss = TriesOfARun; }
  std::string Task;  ///< What the quest's card asks for.
  /// By the name of its text, "{0}" and all behind it aside. Only a newcomer goes by the card.
  bool IsAskedTo(const std::string& mission) const;
  bool IsSentByTheCard = false;  ///< To what it is doing now.
  /// Gems that chests leave alone.
  int64_t SavedForAHero = 0;
  /// Names of the abilities that it could have picked.
  std::set<std::string> Offered;
  /// One fight of a mode a visit; then the panel is left.
  bool IsOutForAFight = false;
  Random& Whim() { return _whim; }

  bool IsNewcomer() const { return _newFor > 0; }

private:
  /// What has its turn before all that is merely due. Of several the quickest goes first.
  enum class Call { Next, CardLeadsThere, CantWait, None };
  struct Due {
    Habit What;
    double At = 0, FollowedAt = 0;
    Call CalledBy = Call::None;
    void Raise(Call call) { CalledBy = std::min(CalledBy, call); }
  };

  void NoteTime(double played);
  bool AnswerAnything();
  void NoticeTheStage();
  void HeedItsSign(Due& habit);
  void FollowAHabit();
  void WatchForStandstill();

  std::vector<Due> _habits;
  std::vector<Answer> _answers;
  Random _whim;  // its own, so that the game's draws don't depend on it
  std::string _lastSign, _stage;
  double _movedAt = 0, _strayedAt = 0, _leftAt = 0, _staysUntil = 0;
  double _newFor = 0;  // seconds
};

// A file of habits for each part of the game.
void LearnTheMainRoad(TestPlayer& player);
void LearnTheModes(TestPlayer& player);
void LearnRaids(TestPlayer& player);
void LearnEquipment(TestPlayer& player);
void LearnSkills(TestPlayer& player);
void LearnTheRewards(TestPlayer& player);
void LearnTheShop(TestPlayer& player);
void LearnHeroes(TestPlayer& player);
void LearnToUseLeftovers(TestPlayer& player);
/// Not every player's: it pays with money, and ascends whenever that brings points.
void LearnToSpend(TestPlayer& player);
