/*
 * Lets the player set two volumes with sliders. OpenAsync loads them before ShowAsync, whose
 * sliders read them, then waits for input, hides the popup and saves. Meanwhile each change of a
 * slider goes into the loaded data and on to SoundBox.
 */
#include "sample/window/SampleOptionPopup.h"

#include "framework/popup/PopupManager.h"
#include "master/text/Localize.h"
#include "sample/SampleWorld.h"
#include "sample/sounds/SoundBox.h"

Task<> SampleOptionPopup::OpenAsync() {
  auto popup = co_await SampleWorld::Popups().CreateAsync<SampleOptionPopup>();
  // Both hold the same object, so Save at the end stores what the sliders wrote.
  auto volumes = popup->_volumes = VolumeSaveData::Load();
  co_await popup->AddBottomCloseButtonAsync();
  co_await popup->ShowAsync();
  co_await popup->WaitInputAsync();
  co_await popup->HideAsync();
  volumes->Save();
}

Task<> SampleOptionPopup::ShowAsync() {
  SetTitle(Localize::Get(E_Localize::MenuSetting));
  Localize::SetText(_musicName, E_Localize::BGM);
  Localize::SetText(_effectsName, E_Localize::SE);
  Follow(_music, &VolumeSaveData::Music);
  Follow(_effects, &VolumeSaveData::Effects);
  co_await PopupBase::ShowAsync();
}

void SampleOptionPopup::Follow(const Handle<Slider>& slider, float VolumeSaveData::* volume) {
  slider->SetValue((*_volumes).*volume);
  slider->OnChange().Subscribe(this, [this, volume](float value) {
    (*_volumes).*volume = value;
    SoundBox::SetVolumes(*_volumes);
  });
}
