#pragma once
#include <string>

#include "battle/character/CharacterAnimation.h"
#include "engine/core/Subject.h"
#include "engine/render/components/Camera.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/RawImage.h"

class DataCharacterHero;
class DataCharacterPet;
class DataEquipWeapon;

/// Shows a hero or a pet as a live figure in a raw image, where a drag turns it. Figure, camera and light stand far
/// from the field, and work only while the image shows. `UIExtension::Create3dViewAsync` makes one.
class UICharacter3DView : public Component {
public:
  // Nothing happens where it shows this one already. Touches are taken from `touchBox`, else from the image.
  Task<> InitializeAsync(Ref<DataCharacterHero> hero, Handle<RawImage> target, Handle<Image> touchBox = nullptr);
  Task<> InitializeAsync(Ref<DataCharacterPet> pet, Handle<RawImage> target, Handle<Image> touchBox = nullptr);

  /// A finger has lifted after a tap, or after a drag that had come to rest.
  Observable<>& OnSelect() { return _subjectSelect; }
  /// It has lifted in the middle of a drag.
  Observable<>& OnCancel() { return _subjectCancel; }
  const Ref<RenderTarget>& RenderTexture() const { return _renderCamera->Target(); }
  const Handle<Node>& Character() const { return _character; }
  const Handle<Node>& Light() const { return _light; }
  /// Sets all views apart, and leaves the light of the newest alone on.
  static void RefreshGlobal();

protected:
  void OnEnable() override;
  void OnDestroy() override;
  void Update() override;

private:
  /// Null where a later figure was asked for meanwhile.
  Task<Handle<Node>> MakeFigureAsync(std::string prefab, Handle<RawImage> target);
  void ShowIn(const Handle<RawImage>& target, const Handle<Image>& touchBox);
  /// A window that has grown needs a finer one. True where it is new.
  bool FitPicture(const RawImage& target);
  void ListenToDrags(Node& area);
  void Turn(float degrees);

  std::string _shown;  // tells one figure from another
  Handle<Node> _character;
  Handle<CharacterAnimation> _characterAnimation;
  float _lastDrag = 0, _spin = 0;  // degrees a frame
  Subscriptions _dispose;
  Subject<> _subjectSelect, _subjectCancel;

  Handle<Camera> _renderCamera;
  Handle<Node> _characterRoot, _light;
  FIELDS(_renderCamera, _characterRoot, _light)
};

namespace UIExtension {
/// The view lives as long as the image, whatever scene that is in.
Task<Handle<UICharacter3DView>> Create3dViewAsync(Handle<RawImage> image, Ref<DataCharacterHero> hero);
Task<Handle<UICharacter3DView>> Create3dViewAsync(Handle<RawImage> image, Ref<DataCharacterPet> pet);
}  // namespace UIExtension
