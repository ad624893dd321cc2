/*
 * Runs the checks of the content one after another, prints their faults and returns 1 if there are
 * any, which a build can take as a failure.
 */
#include <cstdio>

#include "app/GameTypes.h"
#include "engine/data/Csv.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "master/text/LocalizeMaster.h"
#include "tools/check/ContentCheck.h"
#include "tools/check/UnusedClasses.h"
#include "tools/content/Gaps.h"
#include "tools/content/Problems.h"

/// Loads all content and tells what is wrong with it. The build runs it; alone it is tools/check.
int main() {
  TemporaryHome home;
  TemporaryHome::UseBuiltTables();
  Engine engine({.Headless = true});
  RegisterGameTypes();

  std::set<std::string> textKeys;
  for (auto& [key, row] : LocalizeMaster::GetDictionary()) textKeys.insert(key);
  // The constructor does the whole check, so the engine, the registered types and the text keys
  // must be ready by now.
  ContentCheck check(std::move(textKeys));
  for (auto& fault : check.Faults()) std::printf("content/%s\n", fault.c_str());

  const std::string content = Files::PackageFolder();
  Problems problems;
  Gaps gaps(Csv::Parse(Files::Read(content + "/Gaps.csv").value_or(""), "Gaps.csv"), problems);
  UnusedClasses unused(content + "/../src", content, gaps);
  for (auto& fault : unused.Faults()) std::printf("content/%s\n", fault.c_str());
  // Comes after UnusedClasses, which is given the same gaps, and before the problems are printed
  // and counted.
  gaps.ReportClosed({"Class", "Field"}, problems);
  std::fputs(problems.Text().c_str(), stdout);

  const size_t count = check.Faults().size() + unused.Faults().size() + problems.Count();
  std::printf("%zu files of content, %zu faults\n", check.FileCount(), count);
  return count == 0 ? 0 : 1;
}
