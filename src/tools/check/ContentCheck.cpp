/*
 * Does all its work in the constructor: while a listener turns warnings and errors of the log into
 * faults, every built-in file is looked at. The first pass checks folders and sounds, parses the
 * XML and collects the names of triggers. The second loads each XML file by its kind and applies
 * the content rules. They are separate so that a file can be judged with the triggers of files
 * that come later in the list.
 */
#include "tools/check/ContentCheck.h"

#include <algorithm>
#include <cstring>
#include <filesystem>

#include "engine/animation/AnimatorController.h"
#include "engine/animation/ClipReader.h"
#include "engine/core/Log.h"
#include "engine/core/LogTap.h"
#include "engine/data/Content.h"
#include "engine/render/world/Material.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/PrefabFiles.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "framework/ui/tables/TableFiles.h"
#include "tools/check/ContentRules.h"
#include "tools/check/ExistingNames.h"

namespace {
/// What was read before was read without a judge of names, or with another one.
void ForgetContent() {
  Prefab::ClearCache();
  BehaviourTree::ClearCache();
  AnimatorController::ClearCache();
  AnimationClip::ClearCache();
}

// Goes from the outermost folder inwards and reports the path as far as the wrong one:
// "Prefab/popup" for "Prefab/popup/Shop.xml". Further files in that folder give the same text,
// which the listener keeps once.
void CheckFolders(const std::filesystem::path& file) {
  std::filesystem::path folder;
  for (auto& name : file.parent_path()) {
    folder /= name;
    // The game's asset paths fix these two.
    bool isGiven = name == "atlas" || name == "numbers";
    if (!isGiven && !std::isupper(name.string()[0])) LogError(folder.string() + ": folders begin with a capital");
  }
}

/// The mixer plays all at one rate.
void CheckRate(const std::string& sound) {
  constexpr uint32_t right = 48000;
  constexpr size_t place = 40;  // in the first page
  const std::string content = Content::Read(sound).value_or("");
  uint32_t rate = 0;
  // A sound that can't be read or is shorter than 44 bytes keeps the rate 0 and is reported, too.
  if (content.size() >= place + sizeof(rate)) std::memcpy(&rate, content.data() + place, sizeof(rate));
  if (rate != right)
    LogError(sound + ": has a rate of " + std::to_string(rate) + " Hz instead of " + std::to_string(right));
}

// The folder decides before the root element does. What the loaders return is dropped, except for
// an empty tree: their messages and exceptions are what counts.
void LoadAsWhatItIs(const PrefabFile& file) {
  const std::string path = file.Path.substr(0, file.Path.rfind('.')), root = file.Xml.document_element().name();
  if (path.starts_with("Prefab/") || path.starts_with("Scene/")) {
    Prefab::Load(path);
  } else if (root == "Tree") {
    if (!BehaviourTree::Load(path)) LogError(file.Path + ":1: the tree is empty");
  } else if (root == "AnimatorController" || root == "AnimatorOverride") {
    AnimatorController::Load(path);
  } else if (root == "Clips") {
    ClipReader::ReadFile(path);
  } else if (root == "Material") {
    Material::Load(path);
  } else if (root == "Atlas") {
    SpriteAtlas::Load(path);
  } else if (root != "Styles" && root != "Font") {
    LogError(file.Path + ":1: nothing reads a <" + root + "> outside Prefab and Scene");
  }
}
}  // namespace

ContentCheck::ContentCheck(std::set<std::string> textKeys) {
  LogListener listener([this](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning && !std::ranges::count(_faults, text)) _faults.emplace_back(text);
  });
  LogTap quiet([](LogLevel, const std::string&) { return false; });  // a piece's fault comes again with each use
  ForgetContent();
  ExistingNames names(std::move(textKeys));

  auto paths = Content::ListBuiltIn("");
  // Gives the faults the same order on each run, whatever order the listing has.
  std::ranges::sort(paths);
  std::vector<std::shared_ptr<const PrefabFile>> files;
  for (std::filesystem::path path : paths) {
    CheckFolders(path);
    if (path.extension() == ".ogg") CheckRate(path);
    if (path.parent_path() == "ColorTable") TableFiles::ReadColors(path.stem().string());
    // This cuts the ending off the path itself, so the checks that need it stand above. The path
    // is a copy, and the list keeps its own.
    auto file = path.extension() == ".xml" ? PrefabFiles::Read(path.replace_extension()) : nullptr;
    if (!file) continue;
    files.push_back(file);
    for (auto trigger : file->Xml.child("AnimatorController").children("Trigger")) {
      names.Add(NameKind::Trigger, trigger.attribute("name").value());
    }
  }

  for (auto& file : files) {
    try {
      LoadAsWhatItIs(*file);
    } catch (const std::exception& error) {
      LogError(file->Path + ":1: " + error.what());
    }
    CheckContentRules(*file);
  }
  _fileCount = files.size();
  ForgetContent();
}
