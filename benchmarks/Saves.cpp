/*
 * Measures saving and loading a large state through the game's own save path, with JSON and
 * encryption. It works in a temporary home folder with a random key, fills a map with 17,500
 * records, times 60 saves and one load, and puts the old home folder back at the end. Key and
 * serializer are set before the store is first opened.
 */
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include "Timing.h"
#include "engine/data/Ciphers.h"
#include "engine/data/Files.h"
#include "framework/save/SaveData.h"
#include "framework/serializer/JsonUtilitySerializer.h"

namespace {
struct Piece : Record {
  int32_t Id = 0, Level = 1, Grade = 0;
  int64_t Exp = 0;
  bool IsLocked = false;
  std::string Owner;
  List<float> Options;
  FIELDS(Id, Level, Grade, Exp, IsLocked, Owner, Options)
};
struct Everything : SaveData<Everything> {
  Map<int32_t, Ref<Piece>> Pieces;
  FIELDS(Pieces)
  TYPE(Bench.Everything)
};
}  // namespace

/// The whole state of a player, 2 MB of JSON, from the record to the flushed store.
void BenchSave() {
  const std::string oldHome = Files::HomeFolder();
  // The process number in the name keeps two runs at the same time apart.
  const std::string home = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
  Files::SetHomeFolder(home);
  SaveDataManager::SetCrypto(Ciphers::ToBase64(Ciphers::RandomBytes(16)), New<CryptoOption>());
  const auto json = New<JsonUtilitySerializer>();
  SaveDataManager::SetSerializer(json);

  auto state = New<Everything>();
  for (int32_t i = 0; i < 17500; ++i) {
    auto piece = New<Piece>();
    piece->Id = 100000 + i;
    piece->Exp = int64_t(i) * 7919;
    piece->Owner = "hero" + std::to_string(i % 40);
    piece->Options = {0.05f * float(i % 30), 12.5f};
    state->Pieces.Set(i, piece);
  }

  (void)Everything::IsExist();  // opens the store, as the game has done long before it saves
  Timings times;
  for (int32_t round = 0; round < 60; ++round) {
    // Changes one piece in each round, so that no save has the same content as the one before.
    state->Pieces[round]->Level = round;
    times.Time([&] { state->Save(); });
  }
  Ref<Everything> loaded;
  const double toLoad = MillisecondsOf([&] { loaded = Everything::Load(); });
  // Compares the number of pieces, not their content.
  if (loaded->Pieces.Count() != state->Pieces.Count()) throw std::logic_error("the state came back wrong");
  std::printf("%.1f MB, ms: %.1f, the worst of %d: %.1f, to load: %.1f\n", double(json->Serialize(*state).size()) / 1e6,
              times.Median(), times.Count(), times.Worst(), toLoad);
  // Closed before its folder is deleted.
  SaveDataManager::CloseStore();
  Files::SetHomeFolder(oldHome);
  std::filesystem::remove_all(home);
}
