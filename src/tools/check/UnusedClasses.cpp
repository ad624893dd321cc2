/*
 * Compares the classes and fields that the code can create with the words in content, and keeps a
 * line for each that content doesn't mention. All the work is done in the constructor: it collects
 * the content's words, tries the code's words as class names, makes one object of each class found
 * and asks it for its fields.
 */
#include "tools/check/UnusedClasses.h"

#include <map>
#include <unordered_set>

#include "engine/core/Fields.h"
#include "engine/core/TypeRegistry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "tools/content/Gaps.h"
#include "tools/content/Mentions.h"

namespace {
/// Content writes "attackIndex" for `_attackIndex` and for `AttackIndex`.
std::string Plain(std::string_view name) {
  std::string plain;
  for (unsigned char c : name) {
    if (c != '_') plain += char(std::tolower(c));
  }
  return plain;
}

struct FieldNames : FieldVisitor {
  std::vector<std::string> Names;
  void Visit(const char* name, void*, const FieldType&) override { Names.emplace_back(name); }
};
}  // namespace

UnusedClasses::UnusedClasses(const std::string& code, const std::string& content, Gaps& gaps) {
  std::unordered_set<std::string> used;
  for (auto& [word, _] : Mentions("", content).Words()) used.insert(Plain(word));

  const Mentions sources(code, "");
  // Copied into a sorted map, so that the faults come in the same order on each run.
  for (auto& [name, _] : std::map(sources.Words().begin(), sources.Words().end())) {
    auto object = std::isupper(static_cast<unsigned char>(name[0])) ? TypeRegistry::Shared().Create(name) : nullptr;
    if (!object) continue;
    // Trees write "Sequence" for `TreeSequence`.
    const bool isNamed =
        used.contains(Plain(name)) || (name.starts_with("Tree") && used.contains(Plain(name.substr(4))));
    if (!isNamed) {
      // A class that nothing names is one fault at most; its fields aren't looked at.
      if (!gaps.Has("Class", name))
        _faults.push_back("no content names the class " + name + ": use it, or list it in Gaps.csv");
      continue;
    }
    FieldNames fields;
    const Ref<Node> node = Node::Make(name);  // some look at it for their fields
    if (auto component = As<Component>(object)) node->Attach(component);
    object->VisitFields(fields);
    for (const std::string& field : fields.Names) {
      // Only the field's name is compared, without its class, so a word anywhere in content counts
      // as setting it.
      if (used.contains(Plain(field)) || gaps.Has("Field", field)) continue;
      _faults.push_back("Gaps.csv: nothing sets the field " + name + "." + field + ": list it, with the reason");
    }
  }
}
