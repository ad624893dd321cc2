#include <cstdio>

#include "Timing.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "framework/save/TemporaryHome.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/WorldMaster.h"

/// Every enemy of the tables in turn, each with the drop of the first world's last boss.
void BenchEnemies() {
  TemporaryHome home;
  TemporaryHome::UseBuiltTables();
  const auto enemies = EnemyMaster::GetList();
  const DataDrop drop(WorldMaster::GetList().First()->LastDropGroupKey);

  int64_t made = 0, dropped = 0;
  auto round = [&](int32_t level) {
    for (auto& row : enemies) {
      made += New<DataCharacterEnemy>(row, level)->Hp() > 0;
      auto [treasures, items] = drop.Drop();
      dropped += treasures.Count() + items.Count();
    }
  };
  round(1);  // reads the tables
  made = dropped = 0;

  const double time = MillisecondsOf([&] {
    for (int32_t i = 0; i < 3000; ++i) round(1 + i % 99);
  });
  std::printf("µs: %.2f, with %.1f things in a drop\n", 1000 * time / double(made), double(dropped) / double(made));
}
