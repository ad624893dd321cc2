#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/trees/TreeNode.h"

class Blackboard;

/// A behaviour tree as it is written, in an XML file of the content folder:
///
///   <Tree near="3">                                           variables, with the values they start with
///     <Selector>
///       <Sequence Dynamic="true">
///         <CheckDistance Target="Player" checkType="LessThan" Distance="$near"/>
///         <Attack AttackIndex="2"/>
///       </Sequence>
///       <RunToTarget SpeedRate="1.5"/>
///     </Selector>
///   </Tree>
///
/// An element names the class of a node; those of the engine leave out their "Tree": Sequence, Selector, Parallel,
/// Random, Repeat, Wait. An attribute sets the field of that name, and fields without one keep their default. `$near`
/// stands for a variable of the blackboard; one for a node of the scene is set by the game and not declared here.
///
/// The tree starts anew when it has ended, unless `<Tree Repeats="false">` says otherwise.
///
/// What is wrong is reported with file, line and element; the rest loads.
class BehaviourTree : public Object {
public:
  /// Makes the engine's tree nodes, the runner and the blackboard known by name.
  static void RegisterTypes();

  /// By its path below the content folder without ".xml": "BehaviourTree/Wolf". Null, with a report, where there is
  /// no such file or nothing in it that could run. It is read once.
  static Ref<BehaviourTree> Load(const std::string& path);
  /// Forgets all that was read; those who hold a tree keep it.
  static void ClearCache();

  bool Repeats() const { return _repeats; }
  /// A tree of its own for one character.
  Ref<TreeNode> Copy(TreeRunner& runner, Blackboard& board) const;
  /// Tells of each node at the end of a branch where it is written, "file:line: <Element>", and how it ended last.
  static void LookAtTasks(const TreeNode& node, const std::function<void(const std::string&, TreeStatus)>& look);

private:
  friend class TreeReader;
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  BehaviourTree() = default;

  static Ref<TreeNode> CopyNode(TreeNode& original, TreeRunner& runner, Blackboard& board);

  Ref<TreeNode> _root;
  bool _repeats = true;
};
