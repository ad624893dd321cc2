/*
 * Keeps lists of the active renderers, cameras, lights, fogs and volumes, and draws them in the
 * loop's draw phase. Components enter and leave through Add and Remove, which reach the present
 * world by one static pointer. A draw first collects what the renderers show into one list, then
 * goes through the cameras with a target of their own, and last through those for the screen,
 * whose picture passes through the effects between Begin and End.
 */
#include "engine/render/components/RenderWorld.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "engine/render/components/Camera.h"
#include "engine/render/components/CameraRig.h"
#include "engine/render/components/HeightFog.h"
#include "engine/render/components/Light.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/render/components/SoftLines.h"
#include "engine/render/components/TrailRenderer.h"
#include "engine/render/components/Volume.h"
#include "engine/render/gpu/GraphicsCard.h"
#include "engine/render/world/PictureEffects.h"
#include "engine/render/world/WorldRenderer.h"
#include "engine/scene/FetchNext.h"

namespace {

/// Where a processor draws, it can smooth a picture only after the last part is drawn. With more parts than this, a
/// crowd that moves steadily looks better than one with smooth edges.
constexpr size_t MostSmoothedParts = 5000;

}  // namespace

struct RenderWorld::Parts {
  template <class... T>
  using Lists = std::tuple<std::vector<T*>...>;
  // Each list is in the order of switching on. The last fog, the last volume with an effect and,
  // of equal priorities, the last virtual camera win by that order, so it must be kept.
  Lists<Renderer, Camera, VirtualCamera, Light, HeightFog, Volume> Active;
  /// Renderers come and go by the hundred in a frame, so they leave their list together, before it is read. These may
  /// have been freed.
  std::vector<Renderer*> Gone;
  Int2 ScreenSize{1080, 1920};
  PictureQuality Quality;

  // Filled once for all cameras of a draw; Draw sets the fog for each of them.
  DrawList List;
  WorldRenderer World;
  ImagePass Images;
  PictureEffects Effects;
  RenderTarget Unfinished;  // of a camera whose pictures pass through a material

  template <class T>
  std::vector<T*>& All() {
    return std::get<std::vector<T*>>(Active);
  }

  void DropGone();
  void Collect();
  void Draw();
  void Draw(const Camera& camera, const RenderTarget* target);
  PictureSettings Settings();
};

RenderWorld* RenderWorld::_present = nullptr;

RenderWorld::RenderWorld(FrameLoop& loop) : _parts(std::make_unique<Parts>()) {
  _present = this;
  loop.Do(Phase::Draw, [this] { _parts->Draw(); });
}

RenderWorld::~RenderWorld() { _present = nullptr; }

void RenderWorld::RegisterTypes() {
  TypeRegistry::Shared()
      .Add<MeshRenderer, Camera, Light, HeightFog, Volume, GlowEffect, ColorLookup, ParticleSystem, LineRenderer,
           TrailRenderer, VirtualCamera, CameraRig, SoftLines>();
}

template <class T>
void RenderWorld::Add(T& component) {
  if (_present) _present->_parts->All<T>().push_back(&component);
}

template <class T>
void RenderWorld::Remove(T& component) {
  if (!_present) return;
  Parts& parts = *_present->_parts;
  if constexpr (std::is_same_v<T, Renderer>) {
    // Only the address is noted. It is compared later but never followed, as the renderer may be
    // freed by then.
    parts.Gone.push_back(&component);
    // Without a display nothing is collected, so the lists have to shrink here as well: with 10
    // entries the sixth leaving clears them, as 12 > 10.
    if (parts.Gone.size() * 2 > parts.All<Renderer>().size()) parts.DropGone();
  } else {
    std::erase(parts.All<T>(), &component);
  }
}

/// One that has come back stands in the list once more, further down: each leaving takes its first place.
void RenderWorld::Parts::DropGone() {
  if (Gone.empty()) return;
  constexpr size_t spread = 2654435761;
  // A hash table with open addressing. It is at most half full, so each search meets an empty
  // entry and ends, and its size is a power of two, so the mask can wrap the place: 3 leavings get
  // 8 entries.
  std::vector<std::pair<Renderer*, int32_t>> leavings(std::bit_ceil(Gone.size() * 2));
  auto leavingsOf = [&](Renderer* renderer) -> auto& {
    // The lowest bits hardly differ between aligned addresses, so the product's low 16 bits are
    // dropped before the mask picks an entry.
    size_t place = reinterpret_cast<uintptr_t>(renderer) * spread >> 16;
    for (;; ++place) {
      auto& entry = leavings[place & (leavings.size() - 1)];
      if (!entry.first || entry.first == renderer) return entry;
    }
  };
  for (Renderer* renderer : Gone) {
    auto& entry = leavingsOf(renderer);
    entry = {renderer, entry.second + 1};
  }
  Gone.clear();
  // Goes from front to back. With A, B, A in the list and one leaving of A, the first A finds a
  // count of 1 and goes; the second finds 0 and stays. B has no entry and stays too.
  std::erase_if(All<Renderer>(), [&](Renderer* renderer) {
    auto& entry = leavingsOf(renderer);
    return entry.first && entry.second-- > 0;
  });
}

// The templates are defined here and not in the header, so the components' own files link against
// these instances. A further type of component needs a pair as well.
template void RenderWorld::Add(Renderer&);
template void RenderWorld::Add(Camera&);
template void RenderWorld::Add(Light&);
template void RenderWorld::Add(HeightFog&);
template void RenderWorld::Add(VirtualCamera&);
template void RenderWorld::Add(Volume&);
template void RenderWorld::Remove(Renderer&);
template void RenderWorld::Remove(Camera&);
template void RenderWorld::Remove(Light&);
template void RenderWorld::Remove(HeightFog&);
template void RenderWorld::Remove(VirtualCamera&);
template void RenderWorld::Remove(Volume&);

Int2 RenderWorld::ScreenSize() {
  if (Gpu::IsOpen()) return Gpu::ScreenSize();
  // Without a world it answers with the same size that Parts begins with.
  return _present ? _present->_parts->ScreenSize : Int2(1080, 1920);
}

void RenderWorld::SetScreenSize(Int2 pixels) {
  if (_present) _present->_parts->ScreenSize = pixels;
}

void RenderWorld::SetQuality(PictureQuality quality) {
  if (_present) _present->_parts->Quality = quality;
}

std::vector<Camera*> RenderWorld::Cameras() {
  if (!_present) return {};
  // Sorts a copy, as the list itself must stay in the order of switching on. The sort is stable,
  // so cameras of equal order keep that order too.
  std::vector<Camera*> cameras = _present->_parts->All<Camera>();
  std::ranges::stable_sort(cameras, {}, &Camera::Order);
  return cameras;
}

VirtualCamera* RenderWorld::LiveCamera() {
  VirtualCamera* live = nullptr;
  if (!_present) return live;
  for (VirtualCamera* camera : _present->_parts->All<VirtualCamera>())
    if (!live || camera->Priority >= live->Priority) live = camera;
  return live;
}

Bitmap RenderWorld::Capture() {
  Gpu::Draw(nullptr);
  return Gpu::Capture();
}

Ref<RenderTarget> RenderWorld::CaptureTarget(float scale) {
  const Vec2 size = Vec2(ScreenSize()) * scale;
  // Halves round to the even number, and each side keeps at least one pixel: 1080 by 1920 at a
  // scale of 0.0001 gives 1 by 1.
  auto target = New<RenderTarget>(glm::max(Int2(glm::roundEven(size)), Int2(1)), RenderTarget::Parts::Color);
  target->CopyFromScreen();
  return target;
}

void RenderWorld::Copy(const Texture& from, const RenderTarget& to, const Material* through) {
  if (_present) _present->_parts->Images.Copy(from, &to, through);
}

// Draws one camera at once, outside the frame's own draw, from a freshly collected list. Overlays
// with the same target follow in their order. Volumes don't count here, since the effects are not
// run.
void RenderWorld::DrawNow(Camera& camera) {
  if (!_present || !Gpu::IsOpen()) return;
  Parts& parts = *_present->_parts;
  parts.Collect();
  parts.Draw(camera, camera.Target().get());
  for (Camera* other : Cameras())
    if (other->Overlay && other != &camera && other->Target() == camera.Target())
      parts.Draw(*other, camera.Target().get());
  Gpu::Draw(nullptr);
}

void RenderWorld::Parts::Collect() {
  // Has to come first: until then the list may hold renderers that have been freed, and the loop
  // below calls each one.
  DropGone();
  List.Clear();
  const std::vector<Renderer*>& renderers = All<Renderer>();
  for (size_t i = 0; i < renderers.size(); ++i) {
    FetchNext<sizeof(MeshRenderer)>(renderers, i);
    renderers[i]->Collect(List);
  }
  for (const Light* light : All<Light>()) List.Lights.push_back(light->Item());
}

void RenderWorld::Parts::Draw(const Camera& camera, const RenderTarget* target) {
  const HeightFog* fog = All<HeightFog>().empty() ? nullptr : All<HeightFog>().back();
  // A fog with a main camera shows in that one alone, even if it draws into a target. Only the
  // last fog is asked: if it belongs to another camera, no earlier one steps in.
  const bool isInFog = fog && (fog->MainCamera ? fog->MainCamera == &camera : !camera.Target());
  List.Fog = isInFog ? fog->Settings() : FogSettings{};

  const Material* through = camera.ImageMaterial().get();
  if (!through) return World.Draw(List, camera.View(), target);
  const Int2 size = target ? target->Size() : Gpu::ScreenSize();
  // Kept from frame to frame and made anew when the size differs. Two such cameras with targets of
  // unlike sizes replace it at each turn.
  if (!Unfinished.IsValid() || Unfinished.Size() != size) Unfinished = RenderTarget(size);
  World.Draw(List, camera.View(), &Unfinished);
  Images.Copy(Unfinished.Picture(), target, through);
}

PictureSettings RenderWorld::Parts::Settings() {
  // Counts the collected meshes, so Collect has to run before. Without a graphics card 4999 of
  // them are still smoothed, 5000 are not, even if the quality asks for it.
  const bool canSmooth = HasGraphicsCard() || List.Meshes.size() < MostSmoothedParts;
  PictureSettings settings{.Scale = Quality.Scale, .Smooth = Quality.Smooth && canSmooth};
  // Later volumes overwrite earlier ones, glow and lookup apart from each other, so the two may
  // come from different volumes.
  for (const Volume* volume : All<Volume>()) {
    if (const auto glow = volume->Get<GlowEffect>(); glow && glow->IsEnabled()) {
      settings.Glow = true;
      settings.GlowQuality = glow->Quality;
      settings.GlowIntensity = glow->Intensity;
      settings.GlowLow = glow->ThresholdLow;
      settings.GlowHigh = glow->ThresholdHigh;
    }
    // A strip of an earlier display would turn all black.
    if (const auto lookup = volume->Get<ColorLookup>();
        lookup && lookup->IsEnabled() && lookup->Strip && lookup->Strip->IsValid())
      settings.Lookup = lookup->Strip.get();
  }
  return settings;
}

void RenderWorld::Parts::Draw() {
  if (!Gpu::IsOpen()) return;
  const std::vector<Camera*> cameras = Cameras();
  if (!cameras.empty()) Collect();
  // Targets come first, so that what is drawn onto the screen can show their pictures of this same
  // frame.
  for (const Camera* camera : cameras)
    if (camera->Target()) Draw(*camera, camera->Target().get());

  // Also true with no cameras at all: the screen then turns black instead of keeping its last
  // picture.
  if (std::ranges::all_of(cameras, [](const Camera* camera) { return bool(camera->Target()); })) {
    Gpu::Draw(nullptr);
    Gpu::Clear(Color{0, 0, 0});
    return;
  }
  const PictureSettings settings = Settings();
  const RenderTarget* picture = Effects.Begin(settings);
  // The search can't fail, as the check above has returned if no camera draws onto the screen.
  const Camera& first = **std::ranges::find_if(cameras, [](const Camera* camera) { return !camera->Target(); });
  // A first camera that is an overlay, or that fills only a part of the screen, gets black beneath
  // it.
  if (first.Overlay || first.Viewport != Vec4(0, 0, 1, 1)) {
    Gpu::Draw(picture);
    Gpu::Clear(Color{0, 0, 0});
  }
  for (const Camera* camera : cameras)
    if (!camera->Target()) Draw(*camera, picture);
  Effects.End(settings, Images);
  Gpu::Draw(nullptr);
}
