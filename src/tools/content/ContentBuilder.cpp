/*
 * Reads, checks and builds the tables. The constructor does the first two: tunings, then the other
 * tables, then checks across all of them, with every finding put into `_problems`. `Write` then
 * turns the rows into files for download, under names encrypted with the keys from the app's
 * settings, and packs some tables into a bundle as well. `Sources` tells the build what to watch.
 */
#include "tools/content/ContentBuilder.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/ContentBundle.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/assets/ContentBundleRecords.h"
#include "framework/config/Config.h"
#include "framework/crypto/EncrypterForCrossplatform.h"
#include "framework/master/MasterListEntry.h"
#include "master/Tables.h"
#include "tools/content/ContentStore.h"
#include "tools/content/Mentions.h"

namespace fs = std::filesystem;

namespace {
constexpr const char* tuningsFile = "Tunings.csv";
constexpr std::string_view bundledTables[]{"MissileMaster", "MissileScriptMaster"};
}  // namespace

// `_names` is made from `_content` and `_problems`, so these must stay declared before it in the
// class.
ContentBuilder::ContentBuilder(std::string content, std::string code)
    : _content(std::move(content)), _code(std::move(code)), _names(_content, _problems) {
  ReadTables();
  if (_lacksTable) return;  // all that names its rows would be reported
  std::optional<Mentions> mentions;
  std::optional<Csv> gaps;
  if (!_code.empty()) {
    ReportMissingTables();
    mentions.emplace(_code, _content);
    // The path starts in the Table folder, so this is Gaps.csv directly in the content folder. It
    // has to be read before the checks, which are given `_gaps`.
    if (Read("../Gaps.csv", gaps)) _gaps = Gaps(*gaps, _problems);
  }
  TableChecks(_tables, _names, mentions ? &*mentions : nullptr, _gaps, _problems).Run();
  // "Class" and "Field" aren't among these kinds, since the checks here don't ask about them;
  // `UnusedClasses` does.
  if (mentions) _gaps.ReportClosed({"Column", "Row", "Kind", "Idle", "Uncoded", "Value"}, _problems);
}

bool ContentBuilder::Read(const std::string& file, std::optional<Csv>& csv) {
  auto text = Files::Read(PathOf(file));
  if (!text) {
    _problems.Add(file, 0, "it can't be read");
    return false;
  }
  try {
    csv = Csv::Parse(*text, file);
  } catch (const DataError& error) {
    _problems.Add(file, error);
    _lacksTable = true;
  }
  return csv.has_value();
}

void ContentBuilder::ReadTables() {
  std::vector<std::string> files;
  // With an error code a missing folder gives an empty loop instead of an exception.
  std::error_code missing;
  for (auto& entry : fs::directory_iterator(_content + "/Table", missing)) {
    if (entry.path().extension() == ".csv") files.push_back(entry.path().filename());
  }
  // The file system gives entries in no fixed order; sorted, the problems come in the same order
  // on each run.
  std::ranges::sort(files);

  std::optional<Csv> tunings;
  // Tunings come before all other tables, because the cells of those may calculate with them.
  if (std::ranges::count(files, tuningsFile) && Read(tuningsFile, tunings)) _tunings = Tunings(*tunings, _problems);

  for (const std::string& file : files) {
    if (file == tuningsFile) continue;
    const MasterTable* table = Tables::Find(fs::path(file).stem().string());
    std::optional<Csv> csv;
    if (!table) {
      _problems.Add(file, 0, "the game has no table of this name");
    } else if (_names.Add("Table", table->Name); Read(file, csv)) {
      // The name was entered before the file was read, so a file that has no valid form isn't
      // reported as missing too.
      _tables[table->Name] = std::make_unique<TableRows>(*table, std::move(*csv), _tunings, _problems);
    }
  }
}

void ContentBuilder::ReportMissingTables() {
  for (const MasterTable& table : Tables::All()) {
    if (!_names.Exists("Table", table.Name)) _problems.Add(table.Name + ".csv", 0, "the file is missing");
  }
}

bool ContentBuilder::Write(const std::string& output) {
  auto settings = Files::Read(_content + "/ConfigData.json");
  if (!settings) throw DataError(_content + "/ConfigData.json can't be read");
  auto config = Json::Read<Ref<Config>>(*settings);
  EncrypterForCrossplatform names(config->CrossKey, config->CrossIV);

  ContentStore<MasterListEntry> tables(output + "/Master", MasterListEntry::FileName);
  ContentBundle::Files missiles;
  size_t rowCount = 0;
  // This goes through all tables of the game and not just those found: one without rows is still
  // written, as an empty table.
  for (const MasterTable& table : Tables::All()) {
    MasterTable::Rows rows;
    if (auto found = _tables.find(table.Name); found != _tables.end()) {
      for (const TableRows::Row& row : found->second->Rows) rows.push_back(row.Data);
    }
    rowCount += rows.size();
    std::string content = table.Write(rows);
    tables.Put(names.EncryptForFileName(table.Name), content);
    // In the bundle a table keeps its plain name, such as "Master/MissileMaster.bytes".
    if (std::ranges::count(bundledTables, table.Name)) missiles.Set("Master/" + table.Name + ".bytes", content);
  }

  // The game takes these tables from a bundle as well, and looks for the bundle's list at each start.
  ContentStore<ContentBundleEntry> bundles(output + "/Bundles", ContentBundleManager::ResourceListName);
  auto data = New<ContentBundleData>();
  for (auto& [path, _] : missiles) data->Assets.Add(path);
  bundles.Put("master", ContentBundle::Pack(missiles));
  bundles.Put(config->ContentBundleInfoFileName,
              MessagePack::Write(Map<std::string, Ref<ContentBundleData>>{{"master", data}}));

  _summary = std::to_string(_tables.size()) + " tables with " + std::to_string(rowCount) + " rows";
  bool isWritten = tables.Finish();
  _summary += "; " + std::to_string(tables.ChangedCount()) + " changed";
  // `Finish` stands first so that the bundles are completed even where the tables failed.
  return bundles.Finish() && isWritten;
}

std::vector<std::string> ContentBuilder::Sources() const {
  // Folders are listed besides files, since a file that is added or deleted changes only its
  // folder's time.
  std::vector<std::string> sources{_content, _content + "/ConfigData.json"};
  for (auto& entry : fs::recursive_directory_iterator(_content)) {
    bool isRead = entry.path().extension() == ".csv" || entry.path().extension() == ".xml" ||
                  entry.path().parent_path().filename() == "SpriteAtlas";
    if (entry.is_directory() || isRead) sources.push_back(entry.path());
  }
  if (_code.empty()) return sources;
  for (auto& entry : fs::recursive_directory_iterator(_code)) sources.push_back(entry.path());
  return sources;
}
