#pragma once
#include <deque>

#include "engine/render/mesh/MeshShape.h"
#include "engine/render/world/WorldRenderer.h"

/// A lit field with toy figures, built from parts as the game builds them: for pictures and for measuring.
class ToyField {
public:
  ToyField();

  void AddHero(Vec3 place, Color cloth, Color helmet, float turn = 0);
  void AddMage(Vec3 place, float turn = 0);
  void AddGoblin(Vec3 place, float turn = 180);
  void AddBoss(Vec3 place, float turn = 180);
  void AddTree(Vec3 place, float size = 1);
  void AddRock(Vec3 place);
  void AddWall(float z);

  /// The battle's camera: tilted by 50 degrees, looking at a point of the ground.
  static CameraView Camera(Vec3 at = {0, 0, 0}, float size = 11);

  DrawList List;
  MaterialValues& LastFigure() { return _own.back(); }

private:
  void Begin(Vec3 place, float turn, float size, int layer = 0);
  void Part(const MeshShape& shape, Vec3 at, Color color, Vec3 angles = {0, 0, 0}, float outline = 6);
  void Shadow(float radius);
  void Body(Color cloth, Color skin, Color legs);
  void Eyes(float z = 0.45f);
  Material* Look(Color color, float outline);

  struct Known {
    Color Tint;
    float Outline;
    Ref<Material> Look;
  };
  std::vector<Known> _looks;
  std::deque<MaterialValues> _own;
  std::vector<Ref<Mesh>> _meshes;
  Ref<Material> _ground, _shadow;
  Mat4 _figure{1};
  int _layer = 0;
};
