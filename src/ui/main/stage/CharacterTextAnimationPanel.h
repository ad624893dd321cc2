#pragma once
#include <array>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/main/PanelManager.h"

struct CharacterTextMaster;

/// Tells a story over the battle screen: speakers slide in from both sides, and a touch brings the next line. Others
/// reach it by `PanelManager::ShowStoryAnimation`.
class CharacterTextAnimationPanel : public Component {
public:
  static constexpr PanelRole Role = PanelRole::Story;

  /// Ends with the story. A stamp above 0 is recorded then, also where the story has failed on its way.
  Task<> StartAnimation(std::string groupKey, int32_t stampStory);
  /// Brings the line's speaker in, and sends the other one out.
  Task<> PlayAni(Ref<CharacterTextMaster> master);
  void Reset();
  bool IsShow() const { return _isShow; }

  /// -1 where there is no such word, or it is no number.
  static int32_t GetParsingInt(const std::vector<std::string>& words, size_t index);

protected:
  void Awake() override;

private:
  struct Side {
    Handle<AnimationClipPlayer> Ani;
    Handle<Image> Portrait;
    Handle<CanvasGroup> Group;
    Handle<Effect> Shiny;
    float Scale = 0;  // 0 until it has spoken
    bool IsIn = false;
    float Brightness = 0.6f, ShineTime = 1, ShinePause = 1;
  };

  /// Even positions are on the left.
  Side& SideOf(int32_t position) { return _sides[position & 1]; }
  Task<> TellAsync(List<Ref<CharacterTextMaster>> lines);
  void Finish(int32_t stampStory);
  static void ApplyEffect(Side& side, const std::string& command);
  Task<> SendOutAsync(int32_t position);

  std::array<Side, 2> _sides;
  bool _isShow = false;

  Handle<AnimationClipPlayer> _leftAni, _rightAni;
  Handle<Image> _leftImage, _rightImage;
  Handle<CanvasGroup> _leftCanvas, _rightCanvas, _canvas, _textCanvas;
  Handle<Effect> _leftShiny, _rightShiny;
  Handle<Button> _touch;
  Handle<Text> _textComponent;
  FIELDS(_leftAni, _leftImage, _rightImage, _leftCanvas, _rightCanvas, _leftShiny, _rightShiny, _rightAni, _touch,
         _canvas, _textCanvas, _textComponent)
};
