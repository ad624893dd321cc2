/*
 * Changes how a character's meshes look: rim light, glow, ice, shadow and transparency. The
 * renderers are gathered once in the constructor, and `ChangeValues` brings each change to those
 * that still exist. Rim and glow are kept as state and written out by `ShowRim` and `ShowGlow`, so
 * a passing flash or ice gives way to the resting look again.
 */
#include "battle/character/CharacterLook.h"

#include "engine/render/components/MeshRenderer.h"

namespace {
constexpr Color Ice{0.4f, 0.6f, 0.62f, 1};
// An enemy turns white as a whole. Bosses, and whoever has a rim at rest as heroes do, only get a clear edge: they are
// hit all the time, and the player looks for their faces.
constexpr float FlashSize = 0.2f, RimmedFlashSize = 0.95f;
}  // namespace

// The search for renderers reads `_root`, so the class must declare `_root` before
// `_meshRenderers`: members are initialised in the order of their declaration.
CharacterLook::CharacterLook(Handle<Node> characterRoot, float originalRimSize)
    : _root(std::move(characterRoot)),
      _meshRenderers(_root->GetAllBelow<MeshRenderer>(true)),
      _originalRimSize(originalRimSize) {
  ShowRim();
}

template <class Change>
void CharacterLook::ChangeValues(Change change) {
  for (auto& renderer : _meshRenderers) {
    if (renderer) change(renderer->EditValues());
  }
}

/// In a hail of hits most find the flash on already.
void CharacterLook::SetRimLight(bool on) {
  if (std::exchange(_isRim, on) != on) ShowRim();
}

void CharacterLook::SetRestingRim(float size, Color color) {
  _originalRimSize = size;
  _rimColor = color;
  // During a flash this keeps the flash on, though its size may change with the new resting size;
  // the resting rim itself shows once the flash ends.
  ShowRim();
}

void CharacterLook::ShowRim() {
  ChangeValues([this](MaterialValues& values) {
    const float flash = _keepsFace || _originalRimSize < PlainRimSize ? RimmedFlashSize : FlashSize;
    values.SetFloat("_RimSize", _isRim ? flash : _originalRimSize);
    values.SetColor("_RimColor", _isRim ? Color{} : _rimColor);
  });
}

void CharacterLook::SetColor(std::string_view name, Color color) {
  ChangeValues([&](MaterialValues& values) { values.SetColor(name, color); });
}

void CharacterLook::SetGlow(Color color) {
  _glow = color;
  ShowGlow();
}

void CharacterLook::SetIced(bool iced) {
  if (std::exchange(_isIced, iced) != iced) ShowGlow();
}

void CharacterLook::ShowGlow() {
  ChangeValues([this](MaterialValues& values) {
    // Ice wins over the glow, which stays stored: a glow set while iced appears at the thaw. With
    // neither, the value is removed instead of being set to some colour.
    if (_isIced || _glow) return values.SetColor("_EmissionColor", _isIced ? Ice : *_glow);
    values.Remove("_EmissionColor");
  });
}

void CharacterLook::SetFloat(std::string_view name, float value) {
  ChangeValues([&](MaterialValues& values) { values.SetFloat(name, value); });
}

void CharacterLook::SetCastsShadow(bool casts) {
  for (auto& renderer : _meshRenderers) {
    if (renderer) renderer->CastsShadow = casts;
  }
}

void CharacterLook::SetTransparentMaterial() {
  // The flag goes to all renderers, but unlit materials also need another shader, slot by slot.
  ChangeValues([](MaterialValues& values) { values.SetInt("_TransparentEnabled", 1); });
  for (auto& renderer : _meshRenderers) {
    for (size_t slot = 0; renderer && slot < renderer->Materials().size(); ++slot) {
      auto material = renderer->Materials()[slot];
      if (material && material->GetKind() == Material::Kind::Unlit) {
        renderer->OwnMaterial(slot)->SetShader("Unlit_Transparent");
      }
    }
  }
}

void CharacterLook::SetAlpha(float alpha) {
  // The exchange keeps later calls from switching the materials again; an alpha of 1 leaves them
  // in the transparent mode.
  if (!std::exchange(_isTransparentMode, true)) SetTransparentMaterial();
  ChangeValues([alpha](MaterialValues& values) { values.SetFloat("_Tweak_transparency", alpha - 1); });
}

Handle<Node> CharacterLook::HeadPoint(float customHeight) {
  // The point is looked up or made once, so `customHeight` matters only for the call that creates
  // it.
  if (!_head) _head = _root->Child("AUTO_HEAD");
  if (_head) return _head;

  // Starts from the root's own height, which remains if no renderer reaches above it. With the
  // root at 0, bounds up to 1.8 and 2.1 and a `customHeight` of 0.3, the point lands at 2.4.
  Vec3 top = _root->Position();
  for (auto& renderer : _meshRenderers) {
    if (renderer) top.y = std::max(top.y, renderer->WorldBounds().Max.y);
  }
  _head = Node::Create("AUTO_HEAD", *_root);
  _head->SetPosition(top + Up * customHeight);
  return _head;
}
