/*
 * Runs a particle emitter while its node is active: late updates step it, and collecting hands its
 * particles to the draw list.
 */
#include "engine/render/components/ParticleSystem.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Node.h"

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  _emitter.Clear();
  if (PlaysAtOnce) _emitter.Play();
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  _emitter.Stop();
  _emitter.Clear();
}

Bounds ParticleSystem::WorldBounds() const {
  Bounds bounds;
  // Covers the node's place alone, however far the particles fly.
  bounds.Add(GetNode().Position());
  return bounds;
}

bool ParticleSystem::Hits(Vec3 from, Vec3 to) {
  const auto hit = Physics::Linecast(from, to, HitLayers.Bits);
  if (!hit) return false;
  for (const auto& listener : hit->Collider->GetNode().GetAll<ParticleHitListener>()) {
    // Checked right before the call, since an earlier listener's answer may have destroyed this
    // one.
    if (listener) listener->OnParticleHit(GetNode());
  }
  return true;
}

void ParticleSystem::LateUpdate() {
  if (!_emitter.IsAlive()) return;
  ParticleEmitter::HitTest hits;
  // Without layers the test stays empty; with no display either, makesParticles is then false and
  // the emitter only steps.
  if (HitLayers.Bits) hits = [this](Vec3 from, Vec3 to) { return Hits(from, to); };
  // Unseen particles matter only where they hit something.
  const bool makesParticles = Gpu::IsOpen() || hits;
  _emitter.Step(Time::Delta(), *this, GetNode().LocalToWorld(), makesParticles, hits);
}

void ParticleSystem::Collect(DrawList& list) {
  if (_emitter.Count() == 0) return;
  _emitter.Draw(*this, GetNode().LocalToWorld(), GetNode().Layer(), list);
  list.Ribbons.back().Order = Order;
}
