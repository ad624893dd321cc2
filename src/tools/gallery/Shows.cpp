/*
 * Fills one gallery by calling a function for each listed feature, in this order. The macro
 * expects a local named gallery, and a feature without a line here adds no shows.
 */
#include "tools/gallery/Gallery.h"

/// `SHOWS(Shop)` calls `AddShopShows` of shows/ShopShows.cpp.
#define SHOWS(feature)                \
  void Add##feature##Shows(Gallery&); \
  Add##feature##Shows(gallery)

Gallery Gallery::OfAllFeatures() {
  Gallery gallery;
  SHOWS(Piece);
  SHOWS(Dialog);
  SHOWS(Kit);
  SHOWS(Reward);
  SHOWS(Shop);
  SHOWS(Ability);
  SHOWS(Skill);
  SHOWS(Equipment);
  SHOWS(Result);
  SHOWS(Hero);
  SHOWS(Ascension);
  SHOWS(Chat);
  SHOWS(Mission);
  SHOWS(Belonging);
  SHOWS(Setting);
  SHOWS(Mode);
  SHOWS(Story);
  SHOWS(Loadout);
  SHOWS(Device);
  SHOWS(Title);
  SHOWS(Figure);
  SHOWS(Main);
  SHOWS(Field);
  SHOWS(Stage);
  return gallery;
}

#undef SHOWS
