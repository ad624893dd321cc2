/*
 * Fills the carousel with four fixed offers, after Initialize has run; each offer brings the
 * ground colour of its card.
 */
#include "sample/window/SampleOffers.h"

void SampleOffers::ShowAll() {
  Initialize();
  UpdateData({{"Starter box", "open-treasure-chest", "₩1,200", Color::Hex(0x5B3A8C)},
              {"드래곤의 보물", "sea-dragon", "₩24,000", Color::Hex(0x1B7F7B)},
              {"宝石の袋", "cut-diamond", "₩5,900", Color::Hex(0x3E8FDE)},
              {"黄金礼包", "two-coins", "₩3,300", Color::Hex(0xF2A11E)}},
             0, true);
}
