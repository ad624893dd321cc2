/*
 * Loads behaviour trees by path and makes copies of them for characters. `Load` keeps what
 * `TreeReader` made of a file as a shared original, and `Copy` clones that node by node, tying
 * each clone to one runner and its parameters to one blackboard. The registry must know the node
 * classes by then, as clones are created through it.
 */
#include "engine/trees/BehaviourTree.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/TypeRegistry.h"
#include "engine/data/Content.h"
#include "engine/scene/PrefabFiles.h"
#include "engine/trees/Parameter.h"
#include "engine/trees/TreeParallel.h"
#include "engine/trees/TreeRandom.h"
#include "engine/trees/TreeReader.h"
#include "engine/trees/TreeRepeat.h"
#include "engine/trees/TreeRunner.h"
#include "engine/trees/TreeSeries.h"
#include "engine/trees/TreeWait.h"

namespace {
ContentCache<Ref<BehaviourTree>> cache;
std::set<std::string> missing;  // of which the log knows
}  // namespace

void BehaviourTree::RegisterTypes() {
  TypeRegistry::Shared().Add<TreeSequence, TreeSelector, TreeParallel, TreeRandom, TreeRepeat, TreeWait>();
  TypeRegistry::Shared().Add<TreeRunner, Blackboard>();
}

Ref<BehaviourTree> BehaviourTree::Load(const std::string& path) {
  auto& known = cache.Entries();
  if (auto found = known.find(path); found != known.end()) return found->second;
  if (!PrefabFiles::Exists(path)) {  // yet: a bundle may bring it
    if (missing.insert(path).second) LogWarning(path + ".xml: there is no such tree");
    // Not cached, so a later call looks for the file again; only the warning isn't repeated.
    return nullptr;
  }
  auto file = PrefabFiles::Read(path);
  // A file that couldn't be read is cached as null and isn't tried again until `ClearCache`.
  return known[path] = file ? TreeReader(*file).Read() : nullptr;
}

void BehaviourTree::ClearCache() {
  cache.Clear();
  missing.clear();
}

Ref<TreeNode> BehaviourTree::Copy(TreeRunner& runner, Blackboard& board) const {
  return CopyNode(*_root, runner, board);
}

void BehaviourTree::LookAtTasks(const TreeNode& node, const std::function<void(const std::string&, TreeStatus)>& look) {
  if (node._children.empty()) look(node._place, node._status);
  for (auto& child : node._children) LookAtTasks(*child, look);
}

Ref<TreeNode> BehaviourTree::CopyNode(TreeNode& original, TreeRunner& runner, Blackboard& board) {
  auto copy = As<TreeNode>(TypeRegistry::Shared().CreateLike(original));
  copy->_runner = &runner;
  copy->_place = original._place;
  // Both nodes are of the same class, so index i means the same field in both lists.
  auto from = FieldsOf(original), to = FieldsOf(*copy);
  for (size_t i = 0; i < from.size(); ++i) {
    to[i].Type->Copy(to[i].Value, from[i].Value);
    // Binding follows the copying, which brings the variable's name that `Bind` needs.
    if (AnyParameter* parameter = AnyParameter::Find(to[i])) parameter->Bind(board);
  }
  for (auto& child : original._children) copy->_children.push_back(CopyNode(*child, runner, board));
  return copy;
}
