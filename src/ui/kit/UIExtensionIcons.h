#pragma once
#include <string>

#include "base/screen/UIExtension.h"
#include "base/util/IconLoader.h"
#include "domain/data/reward/DataItem.h"

class DataAscendStatus;
class DataCharacterAbility;
class DataCharacterHero;
class DataCharacterPet;
class DataCharacterSupporter;
class DataEquip;
class DataHeroActiveSkill;
class DataHeroSkill;
class DataLabAbility;
class DataMainSkill;
class DataRankEvent;
class DataRewardItem;
class DataShop;
class DataTreasure;
class DataVarkelUpgrade;
class Image;
class ScrollView;
struct HeroMaster;

/// How screens show the icon of a thing. The image is hidden until its sprite is there; a missing image is passed over.
namespace UIExtension {
/// Where an icon lies.
struct IconPlace {
  std::string Atlas, Name;
};
IconPlace IconOf(const DataAscendStatus& data);
IconPlace IconOf(const DataCharacterAbility& data);
IconPlace IconOf(const DataCharacterHero& data);
IconPlace IconOf(const DataCharacterPet& data);
IconPlace IconOf(const DataCharacterSupporter& data);
IconPlace IconOf(const DataEquip& data);
IconPlace IconOf(const DataHeroActiveSkill& data);
IconPlace IconOf(const DataHeroSkill& data);
IconPlace IconOf(const DataItem& data);
IconPlace IconOf(const DataLabAbility& data);
IconPlace IconOf(const DataMainSkill& data);
IconPlace IconOf(const DataRankEvent& data);
IconPlace IconOf(const DataShop& data);
IconPlace IconOf(const DataVarkelUpgrade& data);
IconPlace IconOf(const HeroMaster& data);

// Through a loader, which fetches its sprite once for all images.
void LoadIcon(Handle<Image> image, Ref<IconLoader> loader, std::string resource, std::string icon);
/// Waits for a load that somebody else starts.
void RegistIcon(Handle<Image> image, Ref<IconLoader> loader);
template <class Data>
void LoadIcon(Handle<Image> image, const Ref<Data>& data) {
  auto [atlas, name] = IconOf(*data);
  LoadIcon(image, data->IconLoader(), atlas, name);
}
void LoadIcon(Handle<Image> image, const Ref<DataTreasure>& treasure);
void LoadIcon(Handle<Image> image, const Ref<DataRewardItem>& reward);
void LoadEquipIcon(Handle<Image> image, std::string icon);
void LoadItemIcon(Handle<Image> image, std::string icon);
void LoadTreasureIcon(Handle<Image> image, std::string icon);

// These end when the icon shows.
Task<> LoadIconAsync(Handle<Image> image, std::string resource, std::string icon);
template <class Data>
Task<> LoadIconAsync(Handle<Image> image, Ref<Data> data) {
  auto [atlas, name] = IconOf(*data);
  return LoadIconAsync(image, atlas, name);
}
Task<> LoadIconAsync(Handle<Image> image, Ref<DataTreasure> treasure);
/// A reward of a kind without an icon leaves the image as it is.
Task<> LoadIconAsync(Handle<Image> image, Ref<DataRewardItem> reward, bool showTreasure = true);
Task<> LoadCommonIconAsync(Handle<Image> image, std::string icon);

/// A large picture; where there is none, the image stays as it is.
Task<> LoadCharacterImageAsync(Handle<Image> image, std::string illust);
Task<> LoadCharacterImageAsync(Handle<Image> image, Ref<DataCharacterHero> hero);

/// Makes a list as high as what stands in it now, up to the height from which on it scrolls on a screen of the
/// reference size.
void FitHeight(ScrollView& scroll, float mostHeight);
/// Scrolls as far through the list as the item lies in it. A row jumps there, a column glides.
void MoveToCenterByIndex(ScrollView& scroll, int32_t targetIndex, int32_t totalItemCount, float animationTime = 0.3f);
}  // namespace UIExtension
