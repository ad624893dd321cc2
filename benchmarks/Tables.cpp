/*
 * Measures reading and parsing all master tables from disk, one after the other, and prints the
 * time with the number of rows.
 */
#include "master/Tables.h"
#include "Timing.h"

#include <cstdio>
#include <filesystem>

#include "engine/data/Files.h"
#include "framework/master/MasterLoader.h"

/// From the files that the build has made to rows.
void BenchTables() {
  namespace fs = std::filesystem;
  // A package folder /a/pkg leads to /a/store/Master. Below, filename() drops the folders of
  // PathOf, so the files must lie directly in there.
  const fs::path folder = fs::path(Files::PackageFolder()).parent_path() / "store/Master";
  const std::vector<MasterTable>& tables = Tables::All();

  size_t rows = 0;
  const double time = MillisecondsOf([&] {
    for (const MasterTable& table : tables) {
      rows += table.Read(Files::Read(folder / fs::path(MasterLoader::PathOf(table.Name)).filename()).value()).size();
    }
  });
  std::printf("ms: %.1f for %zu rows\n", time, rows);
}
