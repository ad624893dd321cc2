/*
 * Keeps a renderer in RenderWorld's list while it is active, and looks after its material slots,
 * shared or its own.
 */
#include "engine/render/components/Renderer.h"

#include "engine/render/components/RenderWorld.h"

void Renderer::OnEnable() { RenderWorld::Add(*this); }
void Renderer::OnDisable() { RenderWorld::Remove(*this); }

void Renderer::SetMaterial(size_t slot, Ref<Material> material) {
  if (_materials.size() <= slot) _materials.resize(slot + 1);
  _materials[slot] = std::move(material);
  // The new material may be shared, so the next OwnMaterial has to copy again.
  if (slot < _isOwn.size()) _isOwn[slot] = false;
}

Ref<Material> Renderer::OwnMaterial(size_t slot) {
  if (_isOwn.size() <= slot) _isOwn.resize(slot + 1);
  if (!_isOwn[slot]) {
    const Ref<Material> shared = slot < _materials.size() ? _materials[slot] : nullptr;
    SetMaterial(slot, shared ? New<Material>(*shared) : New<Material>());
    // Has to follow SetMaterial, which clears this mark.
    _isOwn[slot] = true;
  }
  return _materials[slot];
}
