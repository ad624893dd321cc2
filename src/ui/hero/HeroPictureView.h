#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/RawImage.h"

class DataCharacterHero;
class UICharacter3DView;

/// A hero in close-up: the live figure, or the painted one in frames of its colour where `IllustMode` is 1. Of calls
/// that overlap the last one wins. Its piece is `HeroPicture`.
class HeroPictureView : public Component {
public:
  static bool IsIllustMode();
  /// `look` is painted in the hero's place. A figure needs none: it wears the hero's look by itself.
  Task<> ShowAsync(Ref<DataCharacterHero> hero, Ref<DataCharacterHero> look = nullptr);
  /// Null before the first figure.
  const Handle<UICharacter3DView>& Character3DView() const { return _character3dView; }

private:
  Task<> MakeViewAsync(Ref<DataCharacterHero> hero);

  Ref<DataCharacterHero> _wanted;
  std::optional<Task<>> _making;
  Handle<UICharacter3DView> _character3dView;

  Handle<RawImage> _characterImage;
  Maybe<Image> _characterIllust;
  std::vector<Handle<Image>> _characterFrames;
  FIELDS(_characterImage, _characterIllust, _characterFrames)
};
