/*
 * Cleans a nick down to one short line and fills hero icons, without waiting for them to load.
 */
#include "ui/modes/OtherPlayer.h"

#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/ui/widgets/Text.h"
#include "master/hero/HeroMaster.h"
#include "ui/kit/icons/CharacterIconView.h"

void OtherPlayer::ShowName(const Handle<PlainText>& label, const std::string& nick) {
  constexpr int32_t mostLetters = 20;
  constexpr size_t mostBytes = size_t(4) * mostLetters;
  std::string name;
  int32_t letters = 0;
  for (const unsigned char byte : nick) {
    // In UTF-8, bytes of the form 10xxxxxx continue a letter, so a three-byte letter counts once.
    // The loop stops at the first byte of letter 21, leaving no half letter; the byte cap stops
    // endless continuation bytes.
    const bool beginsLetter = (byte & 0xC0) != 0x80;
    if ((beginsLetter && ++letters > mostLetters) || name.size() >= mostBytes) break;
    name += byte < ' ' ? ' ' : char(byte);
  }
  UIExtension::SetWithAutoFont(label, name);
}

void OtherPlayer::ShowHero(const Handle<CharacterIconView>& cell, Ref<DataCharacterHero> hero) {
  if (!hero) return ShowHero(cell, 0);
  cell->InitiailzeAsync(std::move(hero)).Forget();
}

void OtherPlayer::ShowHero(const Handle<CharacterIconView>& cell, int32_t heroId) {
  cell->InitiailzeAsync(DataCharacterHero::CreateHeroForIcon(heroId), false).Forget();
}
