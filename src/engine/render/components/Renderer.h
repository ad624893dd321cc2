#pragma once
#include <vector>

#include "engine/core/Vector.h"
#include "engine/render/world/DrawList.h"
#include "engine/scene/Component.h"

/// Something that shows in the world while it is active.
class Renderer : public Component {
public:
  /// The box around it in the world. Also right on inactive nodes.
  virtual Bounds WorldBounds() const = 0;

  /// What this renderer alone changes of its material's values; the material stays as it is, and is not copied.
  const MaterialValues& Values() const { return _values; }
  MaterialValues& EditValues() { return _values; }
  void SetValues(MaterialValues values) { _values = std::move(values); }

  /// Shared with others; a mesh is drawn with the first. Empty slots are fine.
  const std::vector<Ref<Material>>& Materials() const { return _materials; }
  void SetMaterial(size_t slot, Ref<Material> material);
  /// A material that belongs to this renderer: the first call puts a copy of the shared one in its place.
  Ref<Material> OwnMaterial(size_t slot = 0);

protected:
  void OnEnable() override;
  void OnDisable() override;

  friend class RenderWorld;
  /// Adds what is to be seen to the frame's list. Runs only where there is a GPU.
  virtual void Collect(DrawList& list) = 0;

  MaterialValues _values;

private:
  std::vector<Ref<Material>> _materials;
  std::vector<bool> _isOwn;
};
