/*
 * Passes the framework's requests for texts on to Localize and those for sounds on to SoundBox.
 */
#include "sample/SampleServices.h"

#include "master/text/Localize.h"
#include "sample/sounds/SoundBox.h"

std::string SampleServices::Text(std::string_view key, std::string_view absent) const {
  return Localize::Get(std::string(key), absent);
}

void SampleServices::PlaySound(std::string_view name) const { SoundBox::Play(std::string(name)); }
