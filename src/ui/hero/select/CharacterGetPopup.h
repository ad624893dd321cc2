#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/RawImage.h"
#include "ui/kit/icons/UICharacter3DView.h"

class DataCharacterHero;

/// A hero's figure, as large as the screen allows.
class ScCharacterEvolutionAnimationView : public Component {
  Handle<RawImage> _rawImage;
  Handle<UICharacter3DView> _figure;
  FIELDS(_rawImage)

public:
  Task<> InitializeAsync(Ref<DataCharacterHero> hero);
};

/// Presents a hero over the whole screen until the next tap. It is no window: its prefab is a panel.
class CharacterGetPopup : public Component {
  Handle<Node> _rootObject;
  Handle<ScCharacterEvolutionAnimationView> _view;
  Handle<Button> _button;
  FIELDS(_rootObject, _view, _button)

public:
  /// The table's first hero stands in for an unknown one.
  Task<> ShowAsync(uint32_t heroId);
};
