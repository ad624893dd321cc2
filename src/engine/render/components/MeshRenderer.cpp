#include "engine/render/components/MeshRenderer.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/scene/Node.h"

namespace {

/// One for each shader, for all renderers that ask for no material of their own.
const Ref<Material>& PlainMaterial(const std::string& shader) {
  static std::map<std::string, Ref<Material>> known;
  Ref<Material>& material = known[shader];
  if (!material) material = New<Material>(shader);
  return material;
}

}  // namespace

void MeshRenderer::OnFieldsSet() {
  const Ref<Material>& wanted = Look ? Look : PlainMaterial(Shader);
  if (wanted == _asked) return;
  _asked = wanted;
  SetMaterial(0, wanted);
}

const SizedMesh& MeshRenderer::Form() const {
  const MeshShape shape{Shape, Size, Round, Taper, Bend, Arc};
  const Mat4& place = GetNode().LocalToWorld();
  const Vec3 x(place[0]), y(place[1]), z(place[2]);
  const float squaredScale = std::max({glm::dot(x, x), glm::dot(y, y), glm::dot(z, z)});
  if (_form.Form && shape == _shape && squaredScale <= _outgrownAt) return _form;
  _shape = shape;
  _outgrownAt = 2 * squaredScale;  // marks grow from a point, whose few corners they would keep
  return _form = MeshOf(shape, std::sqrt(squaredScale));
}

Bounds MeshRenderer::WorldBounds() const {
  const SizedMesh& form = Form();
  const Bounds& box = form.Form->Box();
  const Mat4& place = GetNode().LocalToWorld();
  // The extents of a turned box are the sum of what each of its axes reaches.
  const Vec3 center = TransformPoint(place, box.Center() * form.Scale), half = box.Extents() * form.Scale;
  const Vec3 reach =
      glm::abs(Vec3(place[0])) * half.x + glm::abs(Vec3(place[1])) * half.y + glm::abs(Vec3(place[2])) * half.z;
  Bounds bounds;
  bounds.Add(center - reach);
  bounds.Add(center + reach);
  return bounds;
}

void MeshRenderer::Collect(DrawList& list) {
  if (!_asked) OnFieldsSet();  // made by code, without a prefab
  const Ref<Material>& look = Materials().at(0);
  if (!look) return;
  const SizedMesh& form = Form();
  if (const uint32_t stamp = GetNode().WorldStamp(); stamp != _stamp || form.Scale != _placedScale) {
    _stamp = stamp;
    _placedScale = form.Scale;
    _place = GetNode().LocalToWorld();
    for (int axis = 0; axis < 3; ++axis) _place[axis] *= form.Scale[axis];
  }
  list.Meshes.push_back({.Form = form.Form.get(),
                         .Look = look.get(),
                         .Own = &Values(),
                         .Place = _place,
                         .Tint = Color,
                         .Outline = Outline,
                         .Shine = Shine,
                         .Layer = GetNode().Layer(),
                         .CastsShadow = CastsShadow});
}
