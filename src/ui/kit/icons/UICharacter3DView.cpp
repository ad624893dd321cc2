/*
 * Draws a live hero or pet into a texture that a raw image shows. InitializeAsync notes the wanted
 * figure in _shown, MakeFigureAsync loads it and replaces the former one, and ShowIn connects
 * picture, touches and the check of each frame. Since loading takes time, _shown also tells a
 * finished load whether it is still wanted. Views that show something stand in one shared list,
 * newest last, from which RefreshGlobal gives them their places and picks the one whose light is
 * on.
 */
#include "ui/kit/icons/UICharacter3DView.h"

#include <cmath>
#include <vector>

#include <ranges>

#include "base/App.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/render/components/Light.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/PointerHandler.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/ui/EventTriggerHandler.h"
#include "master/define/CharacterEnums.h"
#include "master/hero/HeroMaster.h"

namespace {
constexpr float tapPixels = 1.2f;
constexpr float petZoom = 1.5f;  // the camera frames a hero
constexpr float hover = 0.8f;    // a flyer's middle is its root: on the ground it would lie half below the picture

std::vector<Handle<UICharacter3DView>>& LiveViews() {
  static std::vector<Handle<UICharacter3DView>> views;
  return views;
}

/// Half as many again as the screen has for the image, which smooths the edges.
int FigurePixels(const RawImage& image) {
  // An image 200 high at a screen scale of 2 covers 400 pixels and gets 600. The limits keep a
  // tiny image from turning coarse and a huge one from costing too much.
  const float onScreen = image.GetBox().Size().y * Interface::ScreenScale();
  return std::clamp(int(1.5f * onScreen), 256, 1024);
}

/// A scene's sun shines on every layer, and would bleach the figures, which have a light of their own.
void KeepOtherLightsOffFigures() {
  const uint32_t figures = Layers::Mask({"UICharacter"});
  for (auto& light : Scenes::FindAll<Light>()) {
    // A light whose mask is exactly the figures' layer is one of their own and stays as it is.
    // Others lose that one bit and keep the rest.
    if (light->Layers.Bits != figures) light->Layers.Bits &= ~figures;
  }
}

template <class Data>
Task<Handle<UICharacter3DView>> CreateViewAsync(Handle<RawImage> image, Ref<Data> data) {
  auto prefab = co_await App::Loader()->LoadAsync<Prefab>("UI/UICharacter3DView");
  KeepOtherLightsOffFigures();
  Handle<Node> node = prefab->CopyTo(Scenes::Permanent()->Top());
  // The copy hangs under the permanent scene and would not go away with the image's scene, so it
  // looks each frame whether the image is still there.
  EveryFrame().Subscribe(node.get(), [image, node] {
    if (!image) node->Destroy();
  });
  auto view = node->Get<UICharacter3DView>();
  co_await view->InitializeAsync(data, image);
  co_return view;
}
}  // namespace

Task<Handle<UICharacter3DView>> UIExtension::Create3dViewAsync(Handle<RawImage> image, Ref<DataCharacterHero> hero) {
  return CreateViewAsync(image, hero);
}

Task<Handle<UICharacter3DView>> UIExtension::Create3dViewAsync(Handle<RawImage> image, Ref<DataCharacterPet> pet) {
  return CreateViewAsync(image, pet);
}

Task<> UICharacter3DView::InitializeAsync(Ref<DataCharacterHero> hero, Handle<RawImage> target,
                                          Handle<Image> touchBox) {
  // The prefab is part of the name, so the same hero in another shape counts as another figure.
  const std::string name = Format("hero {0} {1}", hero->Master()->id, hero->Prefab());
  // The name is stored before anything loads: a second request for the same figure ends here at
  // once, and an older load finds that the name has changed. A null target is tested first and
  // leaves the name alone.
  if (!target || std::exchange(_shown, name) == name) co_return;
  Handle<Node> figure = co_await MakeFigureAsync("Character/" + hero->Prefab(), target);
  if (!figure) co_return;

  _characterAnimation = figure->Child("CharacterRoot")->Children().at(0)->Ensure<CharacterAnimation>();
  _characterAnimation->Initialize(&GetNode());
  if (auto weapon = hero->DataEquipWeapon()) {
    co_await _characterAnimation->ChangeAnimator(weapon->Animation(), hero->ExWeaponAnimation());
    if (!figure) co_return;  // a later tap has taken it away
    auto hands = figure->Ensure<CharacterWeaponAttacher>();
    co_await hands->InitialzeAsync(weapon, figure);
    if (hands) hands->Hide();
  }
  if (figure) ShowIn(target, touchBox);
}

Task<> UICharacter3DView::InitializeAsync(Ref<DataCharacterPet> pet, Handle<RawImage> target, Handle<Image> touchBox) {
  const std::string name = Format("pet {0}", pet->Master()->id);
  if (!target || std::exchange(_shown, name) == name) co_return;
  Handle<Node> figure = co_await MakeFigureAsync("Pet/" + pet->Prefab(), target);
  if (!figure) co_return;

  figure->SetLocalScale(figure->LocalScale() * petZoom);
  if (pet->MoveType() == E_MoveType::Flying) figure->Child("CharacterRoot")->SetLocalPosition(Up * hover);
  _characterAnimation = figure->Ensure<CharacterAnimation>();
  _characterAnimation->Initialize(&GetNode());
  ShowIn(target, touchBox);
}

Task<Handle<Node>> UICharacter3DView::MakeFigureAsync(std::string prefab, Handle<RawImage> target) {
  // The caller has just set _shown, so this copy stands for its request. The old figure and the
  // image go before the load, so that no outdated figure is seen meanwhile.
  const std::string wanted = _shown;
  if (_character) _character->Destroy();
  target->GetNode().SetActive(false);
  auto model = co_await App::Loader()->LoadAsync<Prefab>(prefab);
  if (wanted != _shown) co_return nullptr;
  if (_character) _character->Destroy();  // asked for twice while it was loading, with another in between

  _spin = 0;
  _character = model->CopyTo(*_characterRoot);
  // Gravity and collisions don't move a kinematic body, so the figure stays where it is put.
  _character->Get<Body>()->IsKinematic = true;
  _character->SetLocalPosition(Vec3(0));
  for (auto& child : _character->Children()) child->SetActive(child->Name() == "CharacterRoot");
  co_return _character;
}

void UICharacter3DView::ShowIn(const Handle<RawImage>& target, const Handle<Image>& touchBox) {
  // The first call makes the render target, so it has to come before the texture is handed over.
  FitPicture(*target);
  target->SetTexture(RenderTexture()->SharedPicture(), true);
  target->GetNode().SetActive(true);

  // Drops the frame check and touch handlers of the former figure or image, which would otherwise
  // run beside the new ones and turn the figure twice.
  _dispose.Dispose();
  _dispose.Add(EveryFrame().Subscribe(this, [this, target] {
    const bool shows = target && target->GetNode().IsActive();
    if (shows && FitPicture(*target)) target->SetTexture(RenderTexture()->SharedPicture(), true);
    // The rest runs only when the image has appeared or gone, and then the light may have to pass
    // to another view.
    if (shows == GetNode().IsSelfActive()) return;
    GetNode().SetActive(shows);
    RefreshGlobal();
  }));
  ListenToDrags(touchBox ? touchBox->GetNode() : target->GetNode());

  // Taking it out and adding it again moves a reused view to the end, where the newest is looked
  // for.
  std::erase(LiveViews(), this);
  LiveViews().emplace_back(this);
  RefreshGlobal();
  _character->SetLayer("UICharacter", true);
  _characterAnimation->SetUpdateMode(Clock::Real);
  _characterAnimation->UI();
}

bool UICharacter3DView::FitPicture(const RawImage& target) {
  const Int2 size(FigurePixels(target));
  // True where there is no picture yet or its size no longer fits. The caller must then set the
  // texture again, as the camera has stopped drawing into the old one.
  if (RenderTexture() && RenderTexture()->Size() == size) return false;
  _renderCamera->SetTarget(New<RenderTarget>(size));
  return true;
}

void UICharacter3DView::ListenToDrags(Node& area) {
  auto touches = area.Ensure<EventTriggerHandler>();
  _lastDrag = 0;
  _dispose.Add(touches->OnEventDrag().Subscribe(this, [this](const PointerEvent& drag) {
    _lastDrag = drag.Delta.x;
    Turn(_lastDrag);
  }));
  _dispose.Add(
      touches->OnEventDragEnd().Subscribe(this, [this](const PointerEvent&) { _spin = std::exchange(_lastDrag, 0); }));
  // The end of a drag sets _lastDrag to 0, so a lift counts as a cancel only where it is reported
  // before that end. A last move of 5 then cancels, one of 0.5 selects.
  _dispose.Add(touches->OnEventUp().Subscribe(this, [this](const PointerEvent&) {
    (std::abs(_lastDrag) < tapPixels ? _subjectSelect : _subjectCancel).Send();
  }));
}

void UICharacter3DView::Turn(float degrees) {
  // The new turn stands on the left of the product, so it goes about the parent's upright axis
  // even if the figure itself is tilted.
  if (_character) _character->SetLocalRotation(Euler({0, -degrees, 0}) * _character->LocalRotation());
}

/// The spin dies down, critically damped.
void UICharacter3DView::Update() {
  if (std::abs(_spin) < 0.001f) return;
  // Real time keeps the spin going while game time stands still. The fraction approximates e to
  // the power of -x. With a spin of 10 and a frame of 0.1 s, decay is about 0.82: the figure turns
  // by about 10.6 and a spin of about 3.3 is left. From a sixth of a second on, the lower bound of
  // 0 ends the spin, which would otherwise change its direction.
  const float delta = Time::Delta(Clock::Real), x = 2 * delta;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  Turn(_spin * (1 + 3 * delta) * decay);
  _spin *= std::max(0.0f, 1 - 6 * delta) * decay;
}

void UICharacter3DView::OnEnable() {
  // The figure's animator starts anew after this hook.
  EveryLateFrame().SubscribeOnce(this, [this] {
    if (_characterAnimation) _characterAnimation->UI();
  });
}

// It leaves the list before the refresh, so that the light can pass to the newest view that is
// still seen.
void UICharacter3DView::OnDestroy() {
  std::erase(LiveViews(), this);
  RefreshGlobal();
}

void UICharacter3DView::RefreshGlobal() {
  auto& views = LiveViews();
  std::erase_if(views, [](auto& view) { return !view || !view->_light; });
  // A hidden view's light is dark, and would leave the others so.
  auto lit = std::ranges::find_if(views | std::views::reverse, [](auto& view) { return view->GetNode().IsActive(); });
  // The first three views stand at x 0, -100 and -200, which keeps their figures out of each
  // other's pictures. If none is active, lit is the end of the list and must not be read; all
  // lights then go off.
  for (size_t i = 0; i < views.size(); ++i) {
    views[i]->GetNode().SetPosition({-100 * float(i), 0, 1000});
    views[i]->_light->SetActive(lit != views.rend() && views[i] == *lit);
  }
}
