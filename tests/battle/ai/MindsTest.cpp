/*
 * Plays enemies, bosses, heroes and companions through simulated fights and checks that they come,
 * strike where they have warned, obey taunts and do nothing while stunned or thrown. The observers
 * at the top keep state between calls, so a test steps the field first and then lets them watch;
 * they gather counts and worst values, which the test compares with its limits at the end. Ways
 * turns the tree of a mind into texts that MindField::Give can run one by one. The later tests set
 * up a situation, let time pass and compare counters, layers, places or hit points.
 */
#include <gmock/gmock.h>

#include "base/device/OptionSaveData.h"
#include "battle/ai/MindField.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/Sparring.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StagePaths.h"
#include "battle/stage/gimmicks/GimmickPads.h"
#include "battle/stage/teams/NeutralManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/path/PathGrid.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/MeshRenderer.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/E_MissileLogicType.h"
#include "master/define/E_TimeEffect.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "tools/players/SampleGear.h"

using testing::ElementsAre, testing::Gt, testing::Pair;

namespace {
/// Reversals in a second; the jostling in a crowd stays below.
constexpr size_t Shivering = 9;

/// Levels of enemies: the first, and the one from which on they get no faster, as everywhere on hard.
constexpr int32_t Slowest = 1, Fastest = 99;

/// Notes what nobody wants to watch a character do.
class Conduct {
public:
  // Takes the present place, so the first Watch sees one step and not the way from the origin.
  // Name is kept for messages after the fight.
  explicit Conduct(Handle<GoCharacterBase> character)
      : Name(character->Data()->Name()), _character(character), _place(character->Position()) {}

  void Watch(const BattleUtil& util) {
    if (_character->IsDie()) return;
    // The old place is swapped out before the return for knockbacks, so a throw isn't taken
    // afterwards for a step of the character's own.
    const Vec3 place = _character->Position(), step = place - std::exchange(_place, place);
    if (!_character->IsJump()) OffTheField = std::max(OffTheField, DistanceXZ(place, util.GetNearestPosition(place)));
    if (_character->IsKnockBack()) return;
    // Steps under 0.02 units are passed over and leave _step as it was. Otherwise _step is
    // renewed, also when nothing is counted. A product of -0.5 means a turn of 120 degrees: going
    // (0.1, 0, 0) and then (-0.1, 0, 0) gives -1 and counts.
    if (glm::length(step) < 0.02f || glm::dot(Normalize(step), Normalize(std::exchange(_step, step))) > -0.5f) return;
    // Keeps the last second alone, so the size of the list is the number of reversals in it.
    std::erase_if(_reversals, [](double time) { return time < Time::Now() - 1; });
    _reversals.push_back(Time::Now());
    MostReversals = std::max(MostReversals, _reversals.size());
  }

  std::string Name;
  float OffTheField = 0;
  size_t MostReversals = 0;  ///< Of its direction, within a second.

private:
  Handle<GoCharacterBase> _character;
  Vec3 _place, _step{0};
  std::vector<double> _reversals;
};

/// Compares what a boss marks on the ground with where its blows then fall.
class Announcements {
public:
  // A missile is noted when it is shot, not when it is created, and judged in the next Watch. The
  // callbacks hold this object's address, so it mustn't move while the boss can fire.
  explicit Announcements(GoCharacterBase& boss) : _boss(&boss) {
    _shots = boss.MissileShooter()->OnCreate().Subscribe([this](Handle<GoMissileBase> missile) {
      missile->OnShootEvent().SubscribeOnce(
          missile.get(), [this](Handle<GoMissileBase> shot) { _fired.push_back({shot, shot->FlightId()}); });
    });
  }

  // Runs once after each step. The order matters: lines that have vanished are judged by what was
  // noted before, the present guides are noted next, and then the shots, swings and charges find
  // marks that are up to date.
  void Watch() {
    for (auto& mark : _marks) {
      // A mark whose guide is gone is judged once, as IsOver is set in passing. Circles and the
      // trails of charges are left out.
      if (mark.Guide || std::exchange(mark.IsOver, true) || !mark.IsLine || mark.Runs) continue;
      LeastRest = std::min(LeastRest, mark.Seen - mark.Moved);
    }
    for (auto& guide : MindField::All<WarningAttackGuideBase>()) Note(guide);
    // Empties the list before the loop, so each shot is judged once. The flight id rules out a
    // missile that has ended and flies anew.
    for (auto& [missile, flight] : std::exchange(_fired, {})) {
      if (missile && missile->FlightId() == flight && missile->IsOnField()) Compare(*missile);
    }
    FollowSwing();
    FollowCharge();
    // Marks outlive their guides by 1.3 seconds, so that a blow which comes after its mark has
    // vanished still finds it.
    std::erase_if(_marks, [](Mark& mark) { return Time::Now() - mark.Seen > 1.3; });
  }

  double LeastRest = 9;      ///< Seconds for which the lines lay still before they vanished.
  float MostDegreesOff = 0;  ///< Of a shot from the lines that were drawn for it.
  float MostUnitsOff = 0;    ///< Between a blow's reach and the circle around it.
  double MostUnmarked = 0;   ///< Seconds for which a blow that lasts has outlasted its circle.
  int32_t Swings = 0;        ///< Blows that last.

private:
  // What is known of one guide; Moved is the time of its last change, Seen that of the last look
  // at which it was there.
  struct Mark {
    Handle<WarningAttackGuideBase> Guide;
    bool IsLine = false, IsOver = false, Runs = false;
    Vec3 From{0}, To{0};  // of a circle its middle, and its size
    double Moved = 0, Seen = 0;
  };

  void Note(const Handle<WarningAttackGuideBase>& guide) {
    Mark now{guide, false, false, false, guide->GetNode().Position(), Vec3(0), Time::Now(), Time::Now()};
    // Extents are half sizes, so To.x becomes the diameter of the circle.
    if (auto disc = guide->GetNode().GetBelow<MeshRenderer>()) now.To = 2.0f * disc->WorldBounds().Extents();
    if (auto line = guide->Get<LineRenderer>(); line && line->Points().size() > 1) {
      std::tie(now.IsLine, now.From, now.To) = std::tuple(true, line->Points()[0], line->Points()[1]);
    }
    auto known = std::ranges::find(_marks, guide, &Mark::Guide);
    // For a trail the mark runs from the place where the boss stood at first sight to the trail's
    // present place, so the end has to be saved in To before From is replaced.
    if (dynamic_cast<WarningAttackGuideTrail*>(guide.get())) {  // it runs ahead of a charge
      now.To = now.From;
      now.From = known == _marks.end() ? _boss->Position() : known->From;
      now.IsLine = now.Runs = true;
    }
    if (known == _marks.end()) return _marks.push_back(now);
    // Ends that together shifted by less than 0.05 units since the last look count as still, and
    // the old time is kept; otherwise Moved stays at the present, set above.
    if (Distance(known->From, now.From) + Distance(known->To, now.To) < 0.05f) now.Moved = known->Moved;
    *known = now;
  }

  void Compare(const GoMissileBase& missile) {
    // Linear missiles are measured by heading against lines, DirectSelf ones by size and place
    // against circles; other kinds aren't judged.
    if (missile.FliesAs(E_MissileLogicType::Linear)) return CompareWay(missile.GetNode().Forward());
    if (missile.FliesAs(E_MissileLogicType::DirectSelf))
      Raise(MostUnitsOff, [&](auto& mark) { return UnitsOff(mark, missile); });
  }

  void CompareWay(Vec3 way) {
    Raise(MostDegreesOff, [way](auto& mark) { return DegreesOff(mark, way); });
  }

  /// What belongs to no mark counts as right.
  void Raise(float& most, const std::function<std::optional<float>(const Mark&)>& off) const {
    // Judges by the mark that fits best, as several may lie at once: 12 and 2 degrees off count as
    // 2. Then most keeps the worst of these over the whole fight.
    std::optional<float> least;
    for (auto& mark : _marks) {
      if (auto here = off(mark)) least = std::min(least.value_or(999), *here);
    }
    most = std::max(most, least.value_or(0));
  }

  static std::optional<float> DegreesOff(const Mark& mark, Vec3 way) {
    if (!mark.IsLine) return std::nullopt;
    // The line is flattened first, so one drawn above the ground doesn't tilt the angle. The
    // direction counts: a shot backwards along the line is 180 degrees off.
    const Vec3 drawn = Normalize((mark.To - mark.From) * Vec3(1, 0, 1));
    return glm::degrees(std::acos(std::clamp(glm::dot(drawn, way), -1.0f, 1.0f)));
  }

  /// Of the mark whose middle it covers.
  static std::optional<float> UnitsOff(const Mark& mark, const GoMissileBase& missile) {
    const float aside = DistanceXZ(mark.From, missile.GetNode().Position());
    const float reach = 2 * missile.CollisionEventHandler()->GetCollider()->WorldBounds().Extents().x;
    // Belongs to circles whose middle lies within half the blow's width and which were seen in the
    // last 0.2 seconds. With a middle 0.1 aside and widths of 3.0 and 2.8 the result is 0.1 + 0.2
    // = 0.3.
    if (mark.IsLine || aside > reach / 2 || Time::Now() - mark.Seen > 0.2) return std::nullopt;
    return aside + std::abs(reach - mark.To.x);
  }

  /// A weapon that hurts by itself does so for a while, in which it sweeps over the ground.
  void FollowSwing() {
    // The first circle on the list is copied, so it stays at hand after its mark has been dropped.
    auto circle = std::ranges::find(_marks, false, &Mark::IsLine);
    if (circle != _marks.end()) _swing.Around = *circle;
    float reach = 0;
    for (auto& weapon : _boss->CharacterRoot()->GetAllBelow<GoCollisionAttacker>()) {
      const Shape shape = weapon->Collider()->GetShape();
      // The shape's point nearest to a spot 99 units further out is its farthest edge, seen from
      // the middle of the circle.
      const Vec3 outwards = Normalize((shape.Center - _swing.Around.From) * Vec3(1, 0, 1));
      reach = std::max(reach, DistanceXZ(_swing.Around.From, shape.ClosestPoint(shape.Center + outwards * 99.0f)));
    }
    // While a weapon hurts, the widest reach is kept. Seen stands still once the circle is gone,
    // so the time since then grows to how long the blow outlasts it.
    if (reach > 0) {
      _swing.Reach = std::max(_swing.Reach, reach);
      MostUnmarked = std::max(MostUnmarked, Time::Now() - _swing.Around.Seen);
    } else if (_swing.Reach > 0) {
      // The swing is over: twice its reach is compared with the circle's diameter, 2.4 against 5
      // giving 0.2, and the reach is reset so that the next swing starts from 0.
      MostUnitsOff = std::max(MostUnitsOff, std::abs(2 * std::exchange(_swing.Reach, 0) - _swing.Around.To.x));
      ++Swings;
    }
  }

  /// A body that hurts runs along the line before it, at least until it bumps into something.
  void FollowCharge() {
    const Vec3 step = _boss->Position() - std::exchange(_place, _boss->Position());
    const bool charges = _boss->DamageParam() && glm::length(step) > 0.1f;
    // The old value is swapped out on each call, but the way is compared just at the first moving
    // frame, before a bump can turn the boss.
    if (!std::exchange(_charges, charges) && charges) CompareWay(Normalize(step * Vec3(1, 0, 1)));
  }

  Handle<GoCharacterBase> _boss;
  Vec3 _place{0};
  bool _charges = false;
  std::vector<Mark> _marks;
  std::vector<std::pair<Handle<GoMissileBase>, int32_t>> _fired;
  struct {
    Mark Around;
    float Reach = 0;
  } _swing;
  Subscription _shots;
};

/// Counts the marks in which a hero stood to their end, and among them those that no hit followed.
class Threats {
public:
  Threats(const Handle<GoCharacterHero>& hero, const Handle<GoCharacterEnemy>& enemy)
      : _hero(hero), _enemy(enemy), _hits(hero->OnDamage().Subscribe([this](const DamageInfo&) {
          _due.clear();
          _lastHit = Time::Now();
        })) {}

  void Watch() {
    std::erase_if(_covering, [this](Stay& stay) {
      if (stay.In) return false;
      // The mark waits for a hit unless one fell since the hero came into it or in the last 0.3
      // seconds. Entered at 5.0 and ended at 6.0, a hit at 5.2 settles it; entered at 5.9, one at
      // 5.8 does too.
      ++Marks;
      // A boulder strikes before it lands, and a whirl for as long as its circle lies.
      if (_lastHit < std::min(stay.Since, Time::Now() - 0.3)) _due.push_back(Time::Now());
      return true;
    });
    for (auto& guide : MindField::All<WarningAttackGuideBase>()) {
      HasWarned = true;
      auto stay = std::ranges::find(_covering, guide, &Stay::In);
      const bool isNew = stay == _covering.end();
      // Whoever leaves before the end is forgotten, and coming back starts a new stay with a new
      // time.
      if (!Covers(*guide)) {
        if (!isNew) _covering.erase(stay);
      } else if (isNew) {
        _covering.push_back({guide, Time::Now()});
      }
    }
    if (_enemy->IsStun()) _due.clear();  // it has lost its blow
    // A mark counts as empty when no hit has followed within 2.5 seconds of its end.
    Empty += int32_t(std::erase_if(_due, [](double end) { return Time::Now() > end + 2.5; }));
  }

  bool HasWarned = false;
  int32_t Marks = 0, Empty = 0;

private:
  struct Stay {
    Handle<WarningAttackGuideBase> In;
    double Since = 0;
  };

  bool Covers(const WarningAttackGuideBase& guide) const {
    const Vec3 place = _hero->Position();
    if (auto line = guide.GetNode().Get<LineRenderer>(); line && line->Points().size() > 1) {
      const Vec3 from = line->Points()[0] * Vec3(1, 0, 1), way = line->Points()[1] * Vec3(1, 0, 1) - from;
      // The share of the line at which it passes nearest, held between its ends. On a line from 0
      // to 8 along z, a hero at z = 2 gives 16 / 64 = 0.25.
      const float share = std::clamp(glm::dot(place - from, way) / glm::dot(way, way), 0.0f, 1.0f);
      return DistanceXZ(place, from + way * share) < 0.1f;
    }
    auto disc = guide.GetNode().GetBelow<MeshRenderer>();
    // Nine tenths of the radius: whoever stands on the rim isn't counted as covered. A guide
    // without line and disc covers nobody.
    return disc && DistanceXZ(place, guide.GetNode().Position()) < 0.9f * disc->WorldBounds().Extents().x;
  }

  Handle<GoCharacterHero> _hero;
  Handle<GoCharacterEnemy> _enemy;
  std::vector<Stay> _covering;
  std::vector<double> _due;  // ends of marks
  double _lastHit = 0;
  Subscription _hits;
};

/// A mind's tree without its conditions, as the ways through it that take each branch of each choice at least once.
class Ways {
public:
  explicit Ways(const std::string& mind) {
    _tree.load_string(PrefabFiles::Read("BehaviourTree/" + mind)->Text.c_str());
    // With the checks removed, a branch runs whatever the state of the fight. The query has
    // gathered its nodes before the loop takes them out of the tree.
    for (auto& found : _tree.select_nodes("//*[starts-with(name(), 'NcCheck') or starts-with(name(), 'NcIs')]"))
      found.node().parent().remove_child(found.node());
  }

  int32_t Count() const { return CountOf(Root()); }

  /// As the text of its nodes.
  std::string Take(int32_t way) const {
    pugi::xml_document taken;
    Take(way, Root(), taken);
    std::ostringstream text;
    // Bare text without a declaration, since MindField puts it inside a tree and a sequence of its
    // own.
    taken.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return text.str();
  }

private:
  pugi::xml_node Root() const { return _tree.child("Tree").first_child(); }

  static bool IsChoice(pugi::xml_node node) {
    return std::string_view(node.name()) == "Random" || std::string_view(node.name()) == "Selector";
  }

  // A choice has the ways of all its branches together; other nodes need as many as their richest
  // child, at least one. A sequence of a choice of three and a choice of two thus has 3 ways and
  // not 6, which still take each branch.
  static int32_t CountOf(pugi::xml_node node) {
    int32_t all = 0, most = 1;
    for (auto child : node.children()) {
      all += CountOf(child);
      most = std::max(most, CountOf(child));
    }
    return IsChoice(node) ? all : most;
  }

  static void Take(int32_t way, pugi::xml_node node, pugi::xml_node into) {
    // The smaller of two neighbours starts over: way 2 in a choice of two is 0 again. The lower
    // bound of 1 avoids a division by zero for a choice without branches.
    way %= std::max(CountOf(node), 1);
    if (!IsChoice(node)) {
      // Copied with its attributes; its children are all taken, each by the same way.
      auto copy = into.append_child(node.name());
      for (auto field : node.attributes()) copy.append_copy(field);
      for (auto child : node.children()) Take(way, child, copy);
      return;
    }
    for (auto child : node.children()) {
      // The choice itself isn't copied, just the branch taken. With branches of 1 and 3 ways, way
      // 2 passes the first and becomes way 1 of the second.
      if (way < CountOf(child)) return Take(way, child, into);
      way -= CountOf(child);
    }
  }

  pugi::xml_document _tree;
};

template <class Table>
List<Ref<Table>> RowsOf() {
  Player player;
  return Table::GetList();
}

/// One for each scene with such a thing.
std::vector<Ref<StageBattleMaster>> StagesWith(std::string_view gimmick) {
  std::vector<Ref<StageBattleMaster>> stages;
  std::set<std::string> scenes;
  for (auto& row : RowsOf<StageBattleMaster>()) {
    auto scene = PrefabFiles::Read("Scene/" + row->StagePrefab);
    const bool hasIt = scene && scene->Text.find(gimmick) != std::string::npos;
    // insert comes last, so a scene is used up only by a row that qualifies, and the first such
    // row stands for it.
    if (hasIt && row->Index > 0 && scenes.insert(row->StagePrefab).second) stages.push_back(row);
  }
  // Without this a test that loops over the result would pass by doing nothing.
  EXPECT_FALSE(stages.empty());
  return stages;
}
}  // namespace

TEST(Minds, EveryEnemyComesUsesAllItsAttacksAndKeepsAtItAndItsWarningsAreTrue) {
  int32_t marks = 0;
  for (auto& row : RowsOf<EnemyMaster>()) {
    // Gathered over both runs below: an attack may show in either, so the check for attacks waits
    // for the second.
    std::set<std::string> missiles;
    bool hasSummoned = false;
    for (auto [steps, level] : {std::pair{60, Slowest}, {12, Fastest}}) {
      SCOPED_TRACE(Format("{0} at {1} steps and level {2}", row->Key, steps, level));
      MindField field(steps);
      auto enemy = field.Spawn(row->Key, field->Util()->GetNearestPosition(field.Middle + Vec3(3, 0, 7)), level);
      Conduct conduct(enemy);
      // Starts at the beginning of the fight, so the time until the first hit counts as a pause
      // too.
      double lastHit = Time::Now(), longestPause = 0;
      Subscription hits = field.Hero()->OnDamage().Subscribe([&](const DamageInfo&) { lastHit = Time::Now(); });
      Threats threats(field.Hero(), enemy);
      for (int frame = 0; frame < 60 * steps; ++frame) {
        // After 25 of the 60 seconds, so the last 35 start from a quarter of its health.
        if (frame == 25 * steps) enemy->Status()->SetHp(enemy->Status()->MaxHp() / 4);
        field.Step();
        field.NoteMissiles(missiles);
        // Summoned helpers are killed at once, so hits and marks come from the enemy under test;
        // the loop goes over a copy, as the list may change by it.
        for (auto& other : field->EnemyManager()->FieldEemies().Copy()) {
          if (other.get() == enemy.get() || other->IsDie()) continue;
          hasSummoned = true;
          field.Kill(*other);
        }
        conduct.Watch(*field->Util());
        longestPause = std::max(longestPause, Time::Now() - lastHit);
        // Twelve looks a second at either rate: every 5th frame at 60 steps, every frame at 12.
        if (frame % (steps / 12) == 0) threats.Watch();
      }
      if (row->AI != "Monster/Thief") EXPECT_LT(longestPause, enemy->IsBoss() ? 12 : 9);  // which only runs
      EXPECT_LT(conduct.OffTheField, 1);
      EXPECT_LT(conduct.MostReversals, Shivering);
      EXPECT_TRUE(threats.HasWarned || !enemy->IsBoss());
      EXPECT_EQ(threats.Empty, 0);
      marks += threats.Marks;
      if (steps == 60) continue;
      for (auto& attack : {row->Attack1, row->Attack2, row->Attack3, row->Attack4, row->Attack5})
        EXPECT_TRUE(field.IsAmong(missiles, attack)) << attack;
      EXPECT_TRUE(hasSummoned || row->SummonKey.empty());
    }
  }
  // Shows that the heroes did stand in many marks; with none, the check for empty ones would prove
  // nothing.
  EXPECT_GT(marks, 500);
}

TEST(Minds, EveryBossStrikesWhereItHasMarkedTheGroundHoweverTheHeroMoves) {
  int32_t swings = 0;
  for (auto& row : RowsOf<EnemyMaster>()) {
    if (row->Grade != "Boss") continue;
    const Ways ways(row->AI);
    // Each way is played at both levels: with 3 ways, numbers 4 and 5 are both way 2, first at
    // Slowest and then at Fastest.
    for (int32_t way = 0; way < 2 * ways.Count(); ++way) {
      const int32_t level = way % 2 ? Fastest : Slowest;
      SCOPED_TRACE(Format("{0} at level {1}, way {2}: {3}", row->Key, level, way / 2, ways.Take(way / 2)));
      MindField field(30);
      auto boss = field.Spawn(row->Key, field->Util()->GetNearestPosition(field.Middle + Vec3(3, 0, 7)), level);
      field.PlayUntil([&] { return boss->IsStartAI(); });
      // Listens before the tree starts, so the first shot isn't missed.
      Announcements announcements(*boss);
      TreeRunner& mind = MindField::Give(*boss, ways.Take(way / 2));
      // Two frames are played in any case, since the tree starts running with the next frame; the
      // loop ends after 40 seconds even if the tree hasn't.
      for (int frame = 0; frame < 40 * 30 && (frame < 2 || mind.IsRunning()); ++frame) {
        const float turn = float(frame) / 30;  // in a circle, at three units a second
        field.Hero()->GetNode().SetPosition(field.Middle + Vec3(std::cos(turn), 0, std::sin(turn)) * 3.0f);
        field.Step();
        announcements.Watch();
        for (auto& other : field->EnemyManager()->FieldEemies().Copy()) {
          if (other.get() != boss.get() && !other->IsDie()) field.Kill(*other);
        }
      }
      auto last = TreeStatus::Resting;  // of the way's tasks; it succeeds only where all before it have ended
      BehaviourTree::LookAtTasks(*mind.Root(), [&](auto&, TreeStatus end) { last = end; });
      EXPECT_EQ(last, TreeStatus::Success);
      EXPECT_GT(announcements.LeastRest, 0.3);
      EXPECT_LT(announcements.MostDegreesOff, 3);
      EXPECT_LT(announcements.MostUnitsOff, 0.5f);
      EXPECT_LT(announcements.MostUnmarked, 0.2);
      swings += announcements.Swings;
    }
  }
  // Some blow that lasts must have been seen, or the limit on unmarked time would hold for
  // nothing.
  EXPECT_GT(swings, 0);
}

// The pad would throw every boss back that comes for whoever stands behind it.
TEST(Minds, NobodyHidesFromABossBehindAPad) {
  for (auto& row : StagesWith("GimmickCreatorJump")) {
    Field field{{.world = row->World, .stage = row->Index, .boss = true, .stepsPerSecond = 30, .waves = false}};
    auto hero = field.Hero();
    hero->Status()->SetNoDieMode();
    hero->SetKnockbackLock(true);
    field.Run(hero->SetAI("None"));
    hero->AttackMode(false);
    const Vec3 pad = Scenes::Active()->Top().GetBelow<GoGimmickJump>()->GetNode().Position();
    for (Vec3 side : {Right, Forward, -Right, -Forward}) {
      const Vec3 place = field->Util()->GetNearestPosition(pad + side * 2.0f);
      if (DistanceXZ(place, pad) < 1) continue;  // it stands on it
      SCOPED_TRACE(Format("{0} at {1} {2}", row->StagePrefab, place.x, place.z));
      auto brute = field.Spawn("GoblinBrute", field->Util()->GetNearestPosition(Vec3(3, 0, 1)));
      int32_t hits = 0;
      Subscription counting = hero->OnDamage().Subscribe([&](const DamageInfo&) { ++hits; });
      // The hero is put back before each step, so nothing can carry him away from his place.
      for (const double end = Time::Now() + 10; Time::Now() < end && hits == 0; field.Step())
        hero->GetNode().SetPosition(place);
      EXPECT_GT(hits, 0);
      field->EnemyManager()->RemoveForBossClear(brute);
    }
  }
}

// Who stands in the wind is blown out of it; whoever walked against it to somebody behind the fan never got there.
TEST(Minds, NobodyHidesBehindTheWindOfAFan) {
  for (auto& row : StagesWith("GimmickCreatorFan")) {
    for (const char* walker : {"hero", "Slime", "GoblinBrute"}) {
      // Given in the fan's own directions: negative z lies behind it, positive z on the side where
      // the walker starts.
      for (Vec3 hideout :
           {Vec3(0, 0, -4), Vec3(0, 0, -2.5f), Vec3(0, 0, 1), Vec3(0, 0, 2.5f), Vec3(1.2f, 0, 0), Vec3(-1.2f, 0, 0)}) {
        SCOPED_TRACE(Format("{0} {1} {2} {3}", row->StagePrefab, walker, hideout.x, hideout.z));
        Field field{{.world = row->World, .stage = row->Index, .boss = true, .stepsPerSecond = 30, .waves = false}};
        const Node& fan = Scenes::Active()->Top().GetBelow<GoGimmickFan>()->GetNode();
        const Vec3 start = fan.Position() + fan.Forward() * 5.0f;
        const Vec3 goal = field->Util()->GetNearestPosition(fan.Position() + fan.Rotation() * hideout);
        // Whoever walks starts five units before the fan, and the one at the goal is the victim:
        // the goblin if the hero walks, else the hero.
        const bool isHero = std::string_view(walker) == "hero";
        auto hero = field.Hero();
        auto enemy = field.Spawn(isHero ? "Goblin" : walker, isHero ? goal : start);
        field.PlayUntil([&] { return enemy->IsStartAI(); });
        hero->GetNode().SetPosition(isHero ? start : goal);
        auto victim = isHero ? Handle<GoCharacterBase>(enemy) : Handle<GoCharacterBase>(hero);
        // It makes no move of its own, so the walker has to get there.
        victim->StopLogic();
        bool isHit = false;
        Subscription hits = victim->OnDamage().Subscribe([&](const DamageInfo&) { isHit = true; });
        for (const double end = Time::Now() + 20; Time::Now() < end && !isHit;) field.Step();
        EXPECT_TRUE(isHit);
      }
    }
  }
}

// Who has to see its victim isn't there yet when it has come close, nor where a look gets past the pillar but no shot.
TEST(Minds, NobodyHidesBehindAPillar) {
  for (const char* hunter : {"SnowWolf", "TinGunner", "GoblinArcher", "Pirate", "SkyKnight", "GoblinShaman"}) {
    for (Vec3 hideout : {Vec3(-6.4f, 0, -4), Vec3(-5.2f, 0, -3.8f), Vec3(-6.2f, 0, -5.5f)}) {
      for (Vec3 place : {Vec3(-6.6f, 0, -1.5f), Vec3(-5.4f, 0, -1.5f), Vec3(-4.8f, 0, -2)}) {
        SCOPED_TRACE(Format("{0} at {1} {2}, hero at {3} {4}", hunter, place.x, place.z, hideout.x, hideout.z));
        Field field{{.stage = 4, .boss = true, .stepsPerSecond = 30, .waves = false}};
        auto hero = field.Hero();
        hero->StopLogic();
        hero->GetNode().SetPosition(hideout);
        field.Spawn(hunter, place);
        bool isHit = false;
        Subscription hits = hero->OnDamage().Subscribe([&](const DamageInfo&) { isHit = true; });
        for (const double end = Time::Now() + 15; Time::Now() < end && !isHit;) field.Step();
        EXPECT_TRUE(isHit);
      }
    }
  }
}

TEST(Minds, ATauntOnlyDelaysTheGreatMomentOfABoss) {
  for (auto [boss, guards] : {std::pair{"OgreKing", 4}, {"GoblinBrute", 0}}) {
    SCOPED_TRACE(boss);
    MindField field;
    auto king = field.Spawn(boss, field.Middle + Vec3(0, 0, 6));
    king->Status()->SetHp(king->Status()->MaxHp() / 3);
    const int64_t attack = king->Status()->Atk();
    int64_t mostAttack = 0;
    // The taunts last a second and come 0.4 seconds apart, so each renews the one before.
    for (int32_t taunt = 0; taunt < 4; ++taunt) {
      field.Play(0.4);
      king->ForceTargetByAI(field.Hero(), 1);
    }
    // The condition stores the highest attack as it goes, and ends the wait once this is above the
    // value from before the taunts.
    field.PlayUntil([&] { return (mostAttack = std::max(mostAttack, king->Status()->Atk())) > attack; }, 20);
    field.PlayUntil([&] { return field.Enemies() == 1 + guards; }, 20);
  }
}

TEST(Minds, AnEnemyTauntedInTheMiddleOfSomethingIsTheSameAfterwards) {
  MindField field;
  auto boar = field.Spawn("Boar", field.Middle + Vec3(0, 0, 5));
  const int32_t layer = boar->GetNode().Layer();
  field.PlayUntil([&] { return boar->GetNode().Layer() != layer; });  // It charges through its fellows.
  boar->ForceTargetByAI(field.Hero(), 1);
  field.Play(0.2f);
  // The taunt broke off the charge, which must give back the layer it had changed.
  EXPECT_EQ(boar->GetNode().Layer(), layer);
  EXPECT_TRUE(boar->AttachEffectRoot()->Child("HCFX_Sign_Ex"));
  field.Play(1);
  EXPECT_FALSE(boar->AttachEffectRoot()->Child("HCFX_Sign_Ex"));

  auto reaper = field.Spawn("DeathReaper", field.Middle + Vec3(0, 0, 9));
  field.PlayUntil([&] { return reaper->DamageParam() != nullptr; });  // Its touch hurts.
  reaper->ForceTargetByAI(field.Hero(), 1);
  field.Play(0.2f);
  // Unlike the boar's layer, the damage of its touch has to outlast the taunt.
  EXPECT_TRUE(reaper->DamageParam());
}

TEST(Minds, ATauntDrawsBlowsAndNoHelp) {
  MindField field;
  const auto& hero = field.Hero();
  auto shaman = field.Put("GoblinShaman", {0, 0, 4}), fellow = field.Put("Goblin", {2, 0, 4});
  hero->Status()->SetHp(hero->Status()->MaxHp() / 4);
  fellow->Status()->SetHp(fellow->Status()->MaxHp() / 4);
  shaman->ForceTargetByAI(hero, 9);
  field.Do(*shaman, R"(<NcSetTarget/><NcHeal TargetTeam="MyTeam" HealRateInt="500"/>
                       <NcTimeEffect TargetTeam="Self" TimeEffect="Rage"/>)");
  // The taunting hero is the shaman's target, yet the heal and the effect go by team, to the
  // fellow and to the shaman itself.
  EXPECT_EQ(shaman->Target(), hero);
  EXPECT_LT(hero->Status()->GetHpInfo().Rate, 0.5f);
  EXPECT_GT(fellow->Status()->GetHpInfo().Rate, 0.7f);
  EXPECT_FALSE(hero->TimeEffect()->First(E_TimeEffect::Attack));
  EXPECT_TRUE(shaman->TimeEffect()->First(E_TimeEffect::Attack));
}

TEST(Minds, ATauntDrawsTheShotsOfAHeroWhoHasBothInReach) {
  Sparring field;
  auto hero = field.Hero();
  field.Run(hero->ChangeWeaponAsync(As<DataEquipWeapon>(DataEquip::Create(SampleGear::EpicBow))));
  std::map<std::string, int32_t> hits;
  auto put = [&](const char* name, Vec3 place) {
    auto dummy = field.Dummy(place, [](EnemyMaster& row) { row.HpMin = row.HpMax = 1'000'000'000; });
    dummy->SetKnockbackLock(true);
    dummy->OnDamage().Subscribe(dummy.get(), [&hits, name](const DamageInfo&) { ++hits[name]; });
    return dummy;
  };
  put("nearest", {0, 0, 2});
  // 2.5 units away against 2 for the other, so without a taunt it isn't chosen.
  auto guard = put("guard", {-2, 0, -1.5f});
  field.Run(hero->SetAI("Player/HeroTest"));
  hero->AttackMode(true);
  // Plays one second uncounted and three counted, then returns a copy of the hits.
  auto play = [&] {
    field.Play(1);  // for what is in the air
    hits.clear();
    field.Play(3);
    return hits;
  };
  // A single pair also means that the other dummy wasn't hit, as a hit would have added its name.
  EXPECT_THAT(play(), ElementsAre(Pair("nearest", Gt(1))));
  // Four seconds cover just one call of play, so the next one finds the taunt over.
  hero->ForceTargetByAI(guard, 4);
  EXPECT_THAT(play(), ElementsAre(Pair("guard", Gt(1))));
  EXPECT_THAT(play(), ElementsAre(Pair("nearest", Gt(1))));
}

TEST(Minds, WhoIsStoppedOrFallsFiresNothingMoreButWhatItHasThrownGoesOff) {
  using Stop = std::function<void(GoCharacterEnemy&)>;
  const std::pair<const char*, Stop> stops[] = {{"frozen", [](auto& enemy) { enemy.SetFreeze(true); }},
                                                {"stunned", [](auto& enemy) { enemy.Stun(true); }},
                                                {"killed", [](auto& enemy) { MindField::Kill(enemy); }}};
  for (auto& [how, stop] : stops) {
    for (auto [script, blasts] :
         {std::pair{"Enemy_Flames", 0}, {"Enemy_ClockHands", 0}, {"Enemy_Smash", 0}, {"Enemy_Bomb", 1}}) {
      SCOPED_TRACE(Format("{0} {1}", script, how));
      MindField field;
      auto enemy = field.Put("Goblin", {0, 0, 1.5f});
      auto shots = New<DataMissileScript>(script);
      field.Run(field->MissileManager()->PreloadAsync(shots->Scripts()));
      enemy->SetTarget(field.Hero());
      enemy->ShootMissile(shots, enemy->Position() + Up, nullptr);
      field.Play(0.1);
      int32_t fired = 0, goneOff = 0;
      // Subscribed after the first tenth of a second, so earlier shots don't count. A missile that
      // comes out of another has an InheritCount above 0 and is counted apart.
      Subscription counting = enemy->MissileShooter()->OnCreate().Subscribe(
          [&](Handle<GoMissileBase> missile) { ++(missile->InheritCount() > 0 ? goneOff : fired); });
      stop(*enemy);
      field.Play(3);
      // Nothing new from the enemy itself, but the bomb already thrown still sets off its one
      // blast.
      EXPECT_EQ(std::pair(fired, goneOff), std::pair(0, blasts));
      if (std::string_view(script) == "Enemy_Smash") EXPECT_EQ(field.HitsOnHero, 0);
    }
  }
}

TEST(Minds, WhoIsStunnedInTheMiddleOfAnAttackDoesNotFinishIt) {
  for (float moment = 0.1f; moment < 1.2f; moment += 0.1f) {
    MindField field;
    auto goblin = field.Put("Goblin", {0, 0, 6});
    goblin->SetTarget(field.Hero());
    field.Give(*goblin, R"(<NcShootForwardCombo AttackCount="9"/>)");
    field.Play(moment);
    goblin->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("StunForBattleItem"), 1, nullptr, 0));
    // ShotsWithin first notes what already flies, so just new missiles count.
    EXPECT_EQ(field.ShotsWithin(1.9f), 0) << moment;
  }
}

TEST(Minds, WhoIsStunnedOrFrozenDecidesNothingUntilItsEnd) {
  const std::pair<const char*, std::function<void(GoCharacterEnemy&)>> deeds[] = {
      {"taunted", [](auto& enemy) { enemy.ForceTargetByAI(&enemy, 1); }}, {"landed from a throw", [](auto& enemy) {
                                                                             enemy.PauseLogic();
                                                                             enemy.ResumeLogic();
                                                                           }}};
  for (const char* hold : {"Stun", "Freeze"}) {
    for (auto& [name, deed] : deeds) {
      MindField field;
      auto goblin = field.Put("Goblin", {0, 0, 5});
      const int32_t layer = goblin->GetNode().Layer();
      // NcPassEnemy changes the layer, which shows that the mind has gone on.
      field.Give(*goblin, R"(<Wait Seconds="0.5"/><NcPassEnemy/>)");
      field.Play(0.1);
      goblin->ApplyTimeEffect(Sparring::Effect(hold, 0, 2));
      deed(*goblin);
      // At 1.6 seconds the wait of 0.5 would be long over, but the hold of 2 seconds begun at 0.1
      // still stands; at 3.1 both are past.
      field.Play(1.5);
      EXPECT_EQ(goblin->GetNode().Layer(), layer) << hold << ' ' << name;
      field.Play(1.5);
      EXPECT_NE(goblin->GetNode().Layer(), layer) << hold << ' ' << name;
    }
  }
}

TEST(Minds, AHitDoesNotEndThePauseOfWhoIsThrownThroughTheAir) {
  for (bool isHitFirst : {false, true}) {
    MindField field;
    auto goblin = field.Put("Goblin", {0, 0, 5});
    const int32_t layer = goblin->GetNode().Layer();
    field.Give(*goblin, R"(<Wait Seconds="0.5"/><NcPassEnemy/>)");
    field.Play(0.1);
    TestBlow blow(1);
    // The stop by the blow ends after 0.3 seconds, long before the check; its end mustn't lift the
    // pause as well.
    blow.Param->StopByDamageTime = 0.3f;
    if (!isHitFirst) goblin->PauseLogic();
    blow.Hit(goblin);
    field.Play(0.05);
    if (isHitFirst) goblin->PauseLogic();
    field.Play(1.5);
    EXPECT_EQ(goblin->GetNode().Layer(), layer) << isHitFirst;
    goblin->ResumeLogic();
    field.Play(1);
    EXPECT_NE(goblin->GetNode().Layer(), layer) << isHitFirst;
  }
}

TEST(Minds, AStunThatEndsInTheAirWakesNobodyBeforeTheLanding) {
  for (bool isThrown : {true, false}) {
    SCOPED_TRACE(isThrown ? "thrown" : "in a leap of its own");
    MindField field;
    auto goblin = field.Put("Goblin", {0, 0, 5});
    TreeRunner& mind = MindField::Give(*goblin, R"(<NcJumpVertical Time="1.5"/>)");
    if (isThrown) goblin->Throw(field.Middle + Vec3(0, 0, 9), 1.5);
    field.PlayUntil([&] { return goblin->IsJump(); });
    // The stun of 0.5 seconds ends well inside the 1.5 seconds in the air.
    goblin->ApplyTimeEffect(Sparring::Effect("Stun", 0, 0.5f));
    field.PlayUntil([&] { return !goblin->IsStun(); });
    // Makes sure that the stun did end in the air, or the rest would prove nothing.
    ASSERT_GT(goblin->Position().y, 1);
    // Stops at whichever comes first, the mind going on or the landing; then it must be on the
    // ground and running.
    field.PlayUntil([&] { return (mind.IsRunning() && !mind.IsPaused()) || !goblin->IsJump(); });
    EXPECT_LT(goblin->Position().y, 0.1f);
    EXPECT_TRUE(mind.IsRunning() && !mind.IsPaused());
  }
}

TEST(Minds, ABossTauntedInTheMiddleOfALeapStrikesFromTheGround) {
  MindField field;
  auto slime = field.Spawn("SlimeBig", field.Middle + Vec3(0, 0, 3));
  int32_t fromTheAir = 0;
  Subscription shots = slime->MissileShooter()->OnCreate().Subscribe(
      [&](Handle<GoMissileBase>) { fromTheAir += slime->Position().y > 0.3f; });
  for (int leap = 0; leap < 3; ++leap) {
    field.PlayUntil([&] { return slime->Position().y > 0.5f; });
    slime->ForceTargetByAI(field.Hero(), 1);
    field.PlayUntil([&] { return !slime->IsJump(); });
  }
  // Stored after the leaps, so the blow waited for is a new one.
  const int32_t hits = field.HitsOnHero;
  field.PlayUntil([&] { return field.HitsOnHero > hits; }, 9);
  EXPECT_EQ(fromTheAir, 0);
}

TEST(Minds, TheHeroWalksAroundWhatHidesItsFoeUnlessThePlayerForbidsIt) {
  for (bool staysPut : {false, true}) {
    MindField field;
    OptionSaveData::Instance()->DisableAutoMove = staysPut;
    auto wall = Node::Create("wall");
    wall->SetLayer("Wall");
    wall->SetPosition(field.Middle + Forward);
    wall->Add<BoxCollider>()->SetSize({5, 6, 0.4f});
    // The wall came after the field was built, so the paths have to be scanned anew.
    StagePaths::Scan(*PathGrid::Active(), field.Middle);
    auto goblin = field.Put("Goblin", {0, 0, 5});
    field.Run(field.Hero()->SetAI("Player/HeroTest"));
    field.Hero()->AttackMode(true);
    field.Play(10);
    EXPECT_EQ(field.Enemies(), staysPut ? 1 : 0);
    EXPECT_EQ(Distance(field.Hero()->Position(), field.Middle) < 0.1f, staysPut);
  }
}

TEST(Minds, ALeagueOpponentComesNearAlsoWhereThePlayerForbidsItsOwnHeroTo) {
  MindField field;
  // Set for the player's hero; the opponent must come all the same, from 6 units to under 3.
  OptionSaveData::Instance()->DisableAutoMove = true;
  auto team = field->NeutralManager();
  auto opponent =
      field.Run(team->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(11), field.Middle + Forward * 6.0f));
  team->Start();
  field.Play(2);
  EXPECT_LT(Distance(opponent->Position(), field.Middle), 3);
}

TEST(Minds, AHeroWhoIsPinnedAtTheEdgeLeadsTheFightBackToTheMiddleUnlessThePlayerForbidsIt) {
  for (bool staysPut : {false, true}) {
    MindField field;
    OptionSaveData::Instance()->DisableAutoMove = staysPut;
    const Vec3 edge = field.Middle + Vec3(0, 0, 8);
    // They close him in from both sides and from the middle, and can't die, so killing them is no
    // way out of the edge.
    for (Vec3 side : {Right, -Right, -Forward}) field.Spawn("Goblin", edge + side)->Status()->SetNoDieMode();
    field.Hero()->GetNode().SetPosition(edge);
    field.Run(field.Hero()->SetAI("Player/HeroTest"));
    field.Hero()->AttackMode(true);
    field.Play(5);
    EXPECT_EQ(field->Stage()->BackgroundManager()->IsInTheMiddle(field.Hero()->Position()), !staysPut);
  }
}

TEST(Minds, EveryCompanionFightsAndThenKeepsStillNearItsMaster) {
  auto watch = [](MindField& field, const Handle<GoCharacterCompanion>& companion, const std::string& special) {
    auto slime = field.Put("SlimeBig", {0, 0, 6});
    slime->Status()->SetNoDieMode();
    int32_t hits = 0;
    Subscription counting = slime->OnDamage().Subscribe([&](const DamageInfo&) { ++hits; });
    companion->SetMaster(field.Hero(), 0);
    companion->SetAiTarget(slime);
    field.Run(companion->StartAI());
    if (auto supporter = companion->Get<GoCharacterSupporter>()) supporter->MoveTo(field.Hero());  // called back
    std::set<std::string> missiles;
    for (const double end = Time::Now() + 12; Time::Now() < end; field.NoteMissiles(missiles)) field.Step();
    EXPECT_GE(hits, 4);
    EXPECT_TRUE(field.IsAmong(missiles, special)) << special;

    field->EnemyManager()->RemoveForBossClear(slime);
    field.Play(4);
    field->EnemyManager()->RemoveForBossClear(true);
    field.Play(5);
    // Taken once the field is empty and the companion has had time to come back, then compared a
    // second later.
    const Vec3 place = companion->Position();
    EXPECT_LT(Distance(place, field.Hero()->Position()), 4);
    field.Play(1);
    EXPECT_LT(Distance(place, companion->Position()), 0.01f);
  };
  for (auto& row : RowsOf<PetMaster>()) {
    SCOPED_TRACE(row->Prefab);
    MindField field;
    watch(field, field.Run(field->PlayerManager()->CreatePetAsync(New<DataCharacterPet>(row, 1), field.Middle - Right)),
          row->SpecialMissileId);
  }
  for (auto& row : RowsOf<SupporterMaster>()) {
    SCOPED_TRACE(row->Prefab);
    MindField field;
    auto data = New<DataCharacterSupporter>(row, 1);
    watch(field, field.Run(field->PlayerManager()->CreateSupporterAsync(data, field.Middle - Right * 1.5f)), "");
  }
}

TEST(Minds, TheLeagueOpponentComesStrikesAndCastsEvenWhereHitsKeepPushingIt) {
  for (auto sample : {E_SamplePlayer::FirstWorld, E_SamplePlayer::Late}) {
    Field field{{.sample = sample, .waves = false}};
    field.Hero()->Status()->SetNoDieMode();
    const Vec3 place = field->Util()->GetNearestPosition(field.Hero()->Position() + Forward * 10.0f);
    auto data = PlaySession::CurrentHero()->DataCharacter();
    auto rival = field.Run(field->NeutralManager()->CreateHeroAsync(data, place));
    rival->Status()->SetNoDieMode();
    int32_t attacks = 0, casts = 0, skillHits = 0;
    Subscription attacking = rival->OnNormalAttackEnd().Subscribe([&] { ++attacks; });
    Subscription casting = rival->OnActiveSkill().Subscribe([&] { ++casts; });
    Subscription hurting = field.Hero()->OnDamage().Subscribe([&](const DamageInfo& hit) { skillHits += hit.IsSkill; });
    field->NeutralManager()->Start();
    field.Play(40);
    EXPECT_GE(attacks, 16);
    EXPECT_GE(casts, 3);
    EXPECT_GE(skillHits, 1);
  }
}

TEST(Minds, InTheLeagueTheCompanionsOfBothSidesFight) {
  for (int32_t kind : {1, 2}) {
    Field field{{.sample = E_SamplePlayer::Late, .waves = false}};
    auto hero = field.Hero();
    const Vec3 place = field->Util()->GetNearestPosition(hero->Position() + Forward * 5.0f);
    auto rival =
        field.Run(field->NeutralManager()->CreateHeroAsync(PlaySession::CurrentHero()->DataCharacter(), place));
    // Keyed by who struck, so a pet's hits aren't mixed with its master's.
    std::map<const Node*, int32_t> hits;
    Subscriptions counting;
    for (auto& fighter : {hero, rival}) {
      fighter->Status()->SetNoDieMode();
      fighter->SetKnockbackLock(true);
      counting.Add(fighter->OnDamage().Subscribe([&](const DamageInfo& hit) { ++hits[hit.Executor.get()]; }));
    }
    std::vector<Handle<GoCharacterPet>> pets;
    for (auto& master : {hero, rival}) {
      auto data = New<DataCharacterPet>(PetMaster::Get(kind), 1);
      pets.push_back(field.Run(HeroTeam::Of(*master)->CreatePetAsync(data, master->Position())));
      pets.back()->SetMaster(master, 0);
      field.Run(pets.back()->StartAI());
    }
    field.Play(20);
    for (auto& pet : pets) EXPECT_GT(hits[&pet->GetNode()], 0) << kind;
  }
}

TEST(Minds, OnEveryStageTheHeroKeepsHittingAndNobodyLeavesTheFieldOrShivers) {
  for (int32_t stage = 1; stage <= 10; ++stage) {
    SCOPED_TRACE(stage);
    const int32_t steps = stage % 2 ? 60 : 12;
    Field field{{.stage = stage, .boss = true, .sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = steps}};
    field.Hero()->Status()->SetNoDieMode();
    std::map<std::pair<GoCharacterBase*, int32_t>, Conduct> conducts;  // one for each life
    auto watch = [&](const Handle<GoCharacterBase>& character) {
      // try_emplace builds a Conduct at the first sight of a life and returns the same one
      // afterwards.
      conducts.try_emplace({character.get(), character->LifeNumber()}, character).first->second.Watch(*field->Util());
    };
    int32_t idle = 0, longestIdle = 0;
    Subscription hits = field.Hero()->OnNormalAttackEnd().Subscribe([&] { idle = 0; });
    for (int32_t frame = 0; frame < 60 * steps && !field.IsComplete() && !field.IsLost(); ++frame) {
      field.Step();
      watch(field.Hero());
      for (auto& enemy : field->EnemyManager()->FieldEemies()) watch(enemy);
      // Counts frames with enemies on the field since the hero's last attack; an empty field sets
      // it back to 0.
      idle = field->EnemyManager()->FieldEnemyCount() > 0 ? idle + 1 : 0;
      longestIdle = std::max(longestIdle, idle);
    }
    EXPECT_GT(conducts.size(), 8);
    EXPECT_LT(longestIdle, 6 * steps);
    for (auto& [life, conduct] : conducts) {
      EXPECT_LT(conduct.OffTheField, 1.2f) << conduct.Name;
      EXPECT_LT(conduct.MostReversals, Shivering) << conduct.Name;
    }
  }
}
