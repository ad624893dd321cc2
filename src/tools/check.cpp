#include <cstdio>

#include "app/GameTypes.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "master/text/LocalizeMaster.h"
#include "tools/check/ContentCheck.h"

/// Loads all content and tells what is wrong with it. The build runs it; alone it is tools/check.
int main() {
  TemporaryHome home;
  TemporaryHome::UseBuiltTables();
  Engine engine({.Headless = true});
  RegisterGameTypes();

  std::set<std::string> textKeys;
  for (auto& [key, row] : LocalizeMaster::GetDictionary()) textKeys.insert(key);
  ContentCheck check(std::move(textKeys));
  for (auto& fault : check.Faults()) std::printf("content/%s\n", fault.c_str());
  std::printf("%zu files of content, %zu faults\n", check.FileCount(), check.Faults().size());
  return check.Faults().empty() ? 0 : 1;
}
