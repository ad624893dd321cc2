/*
 * Sets up a scene for stage tests: the members build a root node, a path grid and a stage manager,
 * a test hangs markers and colliders under the root, and Create then runs the manager's own
 * creation.
 */
#pragma once
#include <gtest/gtest.h>

#include "battle/stage/StageBackgroundManager.h"
#include "domain/Player.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/world/DataWorld.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Scenes.h"

/// A stage put together by the test: open ground with nodes from -9.5 to 9.5 along both axes, and no markers yet.
struct BareStage : testing::Test {
  Player player;
  Handle<Node> root = Node::Create("StageRoot");
  Handle<PathGrid> grid = Node::Create("Paths")->Add<PathGrid>();
  Ref<StageBackgroundManager> stage = New<StageBackgroundManager>();

  // The marker type defaults to a monster position; the node is returned so that the test can go
  // on changing it.
  template <class Marker = StageComponentMonsterPosition>
  Handle<Node> Mark(Vec3 place) {
    auto node = Node::Create("marker", *root);
    node->SetPosition(place);
    node->Add<Marker>();
    return node;
  }
  void Block(Vec3 center, Vec3 size, std::string_view layer) {
    auto node = Node::Create("block", *root);
    node->SetPosition(center);
    node->SetLayer(layer);
    node->Add<BoxCollider>()->SetSize(size);
  }
  void Create() { player.Run(stage->Create(nullptr, nullptr)); }
};
