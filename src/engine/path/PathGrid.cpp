#include "engine/path/PathGrid.h"

#include "engine/core/FrameLoop.h"
#include "engine/scene/Scenes.h"

namespace {
// About two milliseconds on a phone: a crowd that asks all at once waits a frame or two instead of halting the game.
constexpr int SearchesPerFrame = 50;

Handle<PathGrid> active;
}  // namespace

PathGrid::PathGrid() {
  _graphs.emplace_back("Default", PathSteps::Eight);
  _graphs.emplace_back("Four", PathSteps::Four);
  _graphs.emplace_back("Large", PathSteps::Eight);
}

void PathGrid::RegisterTypes() { TypeRegistry::Shared().Add<PathGrid>(); }

Handle<PathGrid> PathGrid::Active() { return active; }

void PathGrid::OnEnable() { active = this; }

void PathGrid::OnDisable() {
  if (active == this) active = Scenes::FindFirst<PathGrid>();
}

void PathGrid::OnDestroy() {
  for (auto& query : std::exchange(_queries, {})) query.request.Cancel();
}

void PathGrid::Scan(const PathGraph::Probe& probe) {
  int width = int(_size.x), depth = int(_size.y);
  Vec3 corner = GetNode().Position() - Vec3(width - 1, 0, depth - 1) * 0.5f;
  corner.y = 0;
  for (auto& graph : _graphs)
    graph.Scan(corner, {width, depth}, graph.Name() == "Large" ? _largeRadius : _radius, probe);
}

const PathGraph& PathGrid::Graph(std::string_view name) const {
  for (auto& graph : _graphs) {
    if (graph.Name() == name) return graph;
  }
  throw std::invalid_argument("there is no path graph " + std::string(name));
}

PathRequest PathGrid::FindPathAsync(Vec3 from, Vec3 to, std::string_view graph, uint32_t tags) {
  PathRequest request;
  _queries.push_back({request, &Graph(graph), from, to, tags});
  ServeLater();
  return request;
}

void PathGrid::ServeLater() {
  if (std::exchange(_servesLater, true)) return;
  FrameLoop::Post([grid = Handle<PathGrid>(this)] {
    if (grid) grid->Serve();
  });
}

void PathGrid::Serve() {
  _servesLater = false;
  int searches = 0;
  // Whoever gets a way goes on at once and may ask for the next, or destroy the grid.
  for (size_t left = _queries.size(); left > 0 && !_queries.empty() && searches < SearchesPerFrame; --left) {
    Query query = std::move(_queries.front());
    _queries.pop_front();
    if (query.request.IsDone()) continue;  // cancelled
    ++searches;
    query.request.Set(List<Vec3>(_search.FindPath(*query.graph, query.from, query.to, query.tags)));
  }
  if (!_queries.empty()) ServeLater();
}
