#pragma once
#include "engine/ui/widgets/Slider.h"
#include "framework/popup/PopupBase.h"
#include "sample/saves/VolumeSaveData.h"

/// Sets how loud music and sounds are, to be heard at once.
class SampleOptionPopup : public PopupBase {
public:
  /// Ends when the player has closed it and all is saved.
  static Task<> OpenAsync();
  Task<> ShowAsync() override;
  FIELDS(_musicName, _effectsName, _music, _effects)

private:
  void Follow(const Handle<Slider>& slider, float VolumeSaveData::* volume);

  Handle<Text> _musicName, _effectsName;
  Handle<Slider> _music, _effects;
  Ref<VolumeSaveData> _volumes;
};
