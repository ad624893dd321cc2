/*
 * Compares rows with other rows, of the same table or of others, and reports what a row looked at
 * alone wouldn't show. RowsBy and RowsNamed find the rows a name leads to, TextOf turns values
 * into text so that fields of different types can be compared, and Report puts a finding on its
 * line of the file. HasEnd walks from row to row by recursion and keeps its progress in _hasEnd.
 */
#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "master/ProjectUtil.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/item/RewardMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/StageWaveMaster.h"
#include "tools/content/Problems.h"
#include "tools/content/TableChecks.h"

// What is wrong only beside other rows.

void TableChecks::CheckPair(const TableRows& table, const TableRows::Row& row, const MasterReference& reference) {
  if (!RowsBy(reference.Target)) return;
  const bool isFixed = reference.PairField.empty();
  const TableRows::Field& field = table.FieldOf(isFixed ? reference.Field : reference.PairField);
  const TableRows& other = TableOf(reference.Target);
  const std::string name = TableRows::TextOf(row, table.FieldOf(reference.Field)),
                    value = isFixed ? reference.PairValue : TableRows::TextOf(row, field);
  // Several rows may share the name, and one with the right value is enough: beside rows with 1
  // and 2, a wanted 2 passes and a wanted 3 is reported.
  const bool isThere = std::ranges::any_of(RowsNamed(reference.Target, name), [&](auto* candidate) {
    return TableRows::TextOf(*candidate, other.FieldOf(reference.PairTarget)) == value;
  });
  if (isThere) return;
  table.Report(
      _problems, row, field,
      "there is no " + name + " in " + reference.Target +
          (value.empty() ? " without " + reference.PairTarget : " with " + reference.PairTarget + " " + value));
}

void TableChecks::CheckThing(const TableRows& table, const MasterTable::OneThing& thing) {
  const TableRows::Field& key = table.FieldOf(thing.Key);
  std::map<std::string, const TableRows::Row*> firsts;
  for (const TableRows::Row& row : table.Rows) {
    std::string name = TableRows::TextOf(row, key);
    if (name.empty() || !IsMeant(table, row, thing.Where)) continue;
    // Whole division puts neighbouring numbers together: with a block of 100, the keys 100 to 199
    // become 1 and 200 becomes 2. Such a key must be numeric, as std::stoi throws on other text.
    if (thing.Block > 1) name = std::to_string(std::stoi(name) / thing.Block);
    // emplace leaves an earlier entry alone, so the first row of a name sets the values for later
    // ones. That row is compared with itself as well and passes.
    const TableRows::Row& first = *firsts.emplace(name, &row).first->second;
    for (const std::string& other : thing.Fields) {
      const TableRows::Field& field = table.FieldOf(other);
      const std::string right = TableRows::TextOf(first, field);
      if (TableRows::TextOf(row, field) == right) continue;
      table.Report(_problems, row, field,
                   "line " + std::to_string(first.Source->Line) + " has " + right + " and the same " + thing.Key +
                       (thing.Block > 1 ? " / " + std::to_string(thing.Block) : ""));
    }
  }
}

void TableChecks::CheckOffer(const TableRows& table, const MasterTable::ShopOffer& offer) {
  if (!RowsBy("RewardMaster")) return;
  const TableRows::Field &shop = table.FieldOf(offer.Shop), &id = table.FieldOf(offer.Id);
  for (const TableRows::Row& row : table.Rows) {
    const std::string wanted = TableRows::TextOf(row, id);
    auto brings = [&](int32_t group) {
      return std::ranges::any_of(RowsNamed("RewardMaster.GroupKey", std::to_string(group)), [&](auto* reward) {
        auto& item = static_cast<const RewardMaster&>(*reward->Data);
        return item.ItemType == offer.ItemType && std::to_string(item.TargetId) == wanted;
      });
    };
    for (auto* sold : RowsNamed("ShopMaster", TableRows::TextOf(row, shop))) {
      auto& product = static_cast<const ShopMaster&>(*sold->Data);
      // A wanted 0 asks for nothing. Otherwise the group in TargetId must bring the item, and the
      // one in FirstReward too unless that is 0.
      if (wanted == "0" || (brings(product.TargetId) && (product.FirstReward == 0 || brings(product.FirstReward))))
        continue;
      table.Report(_problems, row, shop, "who buys this doesn't get " + offer.Id + " " + wanted);
    }
  }
}

/// A stage without a number of kills takes its boss for beaten as soon as one wave of that one's group is, and a wave
/// without a limit is from the beginning: the stage is won at once, or never. The last group with a boss is meant,
/// whichever place of the stage that one has.
void TableChecks::CheckBosses(const TableRows& stages) {
  for (const TableRows::Row& row : stages.Rows) {
    auto& stage = static_cast<const StageBattleMaster&>(*row.Data);
    if (stage.TargetMonsterKill > 0) continue;
    auto isBoss = [&](const std::string& name) {
      const FoundRows& enemies = RowsNamed("EnemyMaster", name);
      return !enemies.empty() && static_cast<const EnemyMaster&>(*enemies.front()->Data).Grade == "Boss";
    };
    // Waves name monsters by their place in the stage: 1 to 10 are the columns Monster1 to
    // Monster10, 11 is SpMon, and other numbers lead to no boss. A cell may list several names
    // between slashes; one boss among them is enough.
    auto hasBoss = [&](int32_t place) {
      if (place < 1 || place > 11) return false;
      const std::string column = place == 11 ? "SpMon" : "Monster" + std::to_string(place);
      const auto names = ProjectUtil::GetStringToSplitValue(TableRows::TextOf(row, stages.FieldOf(column)), '/');
      return std::ranges::any_of(names, isBoss);
    };

    const FoundRows& waves = RowsNamed("StageWaveMaster.Key", stage.StageWaveKey);
    const StageWaveMaster* boss = nullptr;
    std::map<int32_t, size_t> groups;  // in the order in which they begin
    for (auto* found : waves) {
      auto& wave = static_cast<const StageWaveMaster&>(*found->Data);
      // The size is taken before the insertion, so a new group gets the next number and a known
      // one keeps its own: groups 5, 5, 2 get the places 0, 0, 1.
      const size_t place = groups.emplace(wave.Group, groups.size()).first->second;
      // A wave of an earlier group can't replace the boss found so far, but a later one of the
      // same group can. What remains is the last boss wave of the last such group.
      if (wave.ConditionType == "TimeOver" || (boss && place < groups[boss->Group])) continue;
      if (std::ranges::any_of(std::array{wave.Monster1, wave.Monster2, wave.Monster3}, hasBoss)) boss = &wave;
    }
    for (auto* found : waves) {
      auto& wave = static_cast<const StageWaveMaster&>(*found->Data);
      if (!boss || wave.Group != boss->Group) continue;
      auto report = [&](const char* field, const char* what) {
        TableOf("StageWaveMaster").Report(_problems, *found, TableOf("StageWaveMaster").FieldOf(field), what);
      };
      const bool comesOnce = wave.Cooltime == 0 && wave.ConditionType.starts_with("Not");
      // A wave gets one report at most, and a missing limit comes first. It is accepted where the
      // wave has no Cooltime and a condition that starts with "Not".
      if (wave.LimitCount == 0 && !comesOnce) {
        report("LimitCount", "without one the boss counts as beaten before it comes");
      } else if (&wave != boss) {
        report("Group", "the boss counts as beaten with this wave: it needs a group of its own");
      } else if (wave.ConditionType == "KillOver" && stage.Timeout > 0 &&
                 wave.ConditionValue > stage.Timeout * stage.MaxSpawnCount) {
        // With a Timeout of 60 and a MaxSpawnCount of 5, a ConditionValue of 300 passes and 301 is
        // reported. A Timeout of 0 sets no bound.
        report("ConditionValue", "so many never come in the time of a stage");
      }
    }
  }
}

/// Two skills that fired the same such missile would take each other's hits away. Levels that share a line are one.
void TableChecks::CheckHitsAsOne(const TableRows& missiles) {
  for (const TableRows::Row& row : missiles.Rows) {
    auto& missile = static_cast<const MissileMaster&>(*row.Data);
    if (missile.CheckOverlapDamageBySameMissile != 1) continue;
    auto fires = [&](auto* shot) {
      return static_cast<const MissileScriptMaster&>(*shot->Data).MissileId == missile.MissileId;
    };
    // Table and line make an origin, so the rows that a range makes of one line go in once. The
    // set is sorted, so from two entries on its first and last differ, and the report can name
    // both.
    std::set<std::string> origins;
    for (auto& [name, table] : _tables) {
      for (const MasterReference& reference : table->Table.References) {
        if (reference.Target != "MissileScriptMaster.Key") continue;
        for (const TableRows::Row& origin : table->Rows) {
          const std::string script = TableRows::TextOf(origin, table->FieldOf(reference.Field));
          if (IsMeant(*table, origin, reference.Where, reference.Field) &&
              std::ranges::any_of(RowsNamed(reference.Target, script), fires))
            origins.insert(name + ".csv:" + std::to_string(origin.Source->Line));
        }
      }
    }
    if (origins.size() < 2) continue;
    missiles.Report(_problems, row, missiles.FieldOf("CheckOverlapDamageBySameMissile"),
                    "its hits count as one, but it comes of " + *origins.begin() + " and of " + *origins.rbegin());
  }
}

// Follows onward references depth first. False in _hasEnd marks a row whose chain is still open,
// so meeting it again means a loop; true marks one already followed. If A brings B and B brings A,
// the call for A opens both, finds A still open and reports on B. Both then become true, so the
// loop is reported once.
bool TableChecks::HasEnd(const TableRows& table, const TableRows::Row& row) {
  // The iterator is used again after the recursion has added entries; std::map keeps it valid.
  auto [known, isNew] = _hasEnd.emplace(row.Data.get(), false);  // while its chain is followed
  if (!isNew) return known->second;
  for (const MasterReference& reference : table.Table.References) {
    if (!reference.IsOnward || !IsMeant(table, row, reference.Where, reference.Field)) continue;
    const TableRows::Field& field = table.FieldOf(reference.Field);
    const std::string name = TableRows::TextOf(row, field);
    for (auto* next : RowsNamed(reference.Target, name)) {
      if (!HasEnd(TableOf(reference.Target), *next))
        table.Report(_problems, row, field, name + " leads back here, and so on without an end");
    }
  }
  return known->second = true;
}
