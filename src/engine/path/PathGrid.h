#pragma once
#include <deque>

#include "engine/core/Task.h"
#include "engine/path/PathSearch.h"
#include "engine/scene/Component.h"

/// A search that was asked for: `co_await` it for the points of the way, `Cancel` it when they are no longer wanted.
/// Fewer than two points mean that there is no way.
using PathRequest = Completion<List<Vec3>>;

/// The graphs of a stage, which cover the ground around the component's node: `Default` for most characters, `Four` for
/// those who walk along the axes only, `Large` for big ones. They are empty until the first scan.
class PathGrid : public Component {
public:
  PathGrid();

  /// Makes the component known to prefabs.
  static void RegisterTypes();

  /// That of the newest stage; empty where none has one.
  static Handle<PathGrid> Active();

  /// Asks the probe about each node of each graph: after the stage was built or rebuilt.
  void Scan(const PathGraph::Probe& probe);

  /// `Default` comes first.
  const std::vector<PathGraph>& Graphs() const { return _graphs; }
  const PathGraph& Graph(std::string_view name) const;

  /// Searches in a later frame, behind those who asked before; see `PathSearch::FindPath`. When the grid goes, the wait
  /// ends as cancelled.
  [[nodiscard]] PathRequest FindPathAsync(Vec3 from, Vec3 to, std::string_view graph = "Default",
                                          uint32_t tags = AllTags);

private:
  Vec2 _size{20, 20};  ///< How many nodes there are along x and z.
  float _radius = 0.3f, _largeRadius = 0.9f;
  FIELDS(_size, _radius, _largeRadius)

private:
  struct Query {
    PathRequest request;
    const PathGraph* graph;
    Vec3 from, to;
    uint32_t tags;
  };

  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void ServeLater();
  void Serve();

  std::vector<PathGraph> _graphs;
  std::deque<Query> _queries;
  PathSearch _search;
  bool _servesLater = false;
};
