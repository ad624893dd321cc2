/*
 * Brings icons into images by two roads: a shared IconLoader to which the image subscribes, or a
 * sprite atlas loaded for the one call. IconOf maps a kind of data to its atlas and sprite name,
 * and the templates in the header pass that pair on to either road. On both, the image is turned
 * off first and ShowSprite turns it on again once the sprite is there. The two helpers at the end
 * size a scroll view to its rows and move it to an item.
 */
#include "ui/kit/UIExtensionIcons.h"

#include "base/App.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/TallBox.h"
#include "engine/ui/lists/RowMask.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "engine/ui/widgets/Image.h"
#include "framework/assets/IAssetLoader.h"
#include "master/companion/PetMaster.h"
#include "master/define/ItemEnums.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroMaster.h"

namespace UIExtension {
namespace {
/// Hides the image for a new icon. False where there is nothing to do.
bool MakeWayForIcon(const Handle<Image>& image, const std::string& icon) {
  if (!image) return false;
  // The sprite's name decides. An image that holds "sword" stays on when "sword" is asked for
  // again, and the caller skips the load; asked for "bow", it goes off until the new sprite comes.
  const bool showsIt = image->GetSprite() && image->GetSprite()->Name == icon;
  image->GetNode().SetActive(showsIt);
  return !showsIt;
}

void ShowSprite(const Handle<Image>& image, Ref<Sprite> sprite) {
  if (!image) return;
  image->SetSprite(std::move(sprite));
  image->GetNode().SetActive(true);
}

/// A currency is drawn as the item that stands for it.
std::optional<int32_t> ItemShownFor(const DataRewardItem& reward) {
  // Both coin types become item 1, and a Gem reward becomes item 2. Equip, Skill and Pet fall to
  // the default: the empty result sends LoadIconAsync on to its own branches for them.
  switch (reward.ItemType()) {
    case E_ItemType::Item: return reward.ItemId();
    case E_ItemType::Coin:
    case E_ItemType::CoinStage: return 1;
    case E_ItemType::Gem: return 2;
    case E_ItemType::AscendPoint: return 3;
    case E_ItemType::Ruby: return 5;
    case E_ItemType::Mileage: return 6;
    case E_ItemType::UserExp: return 9;
    case E_ItemType::Energy: return 10;
    default: return {};
  }
}
}  // namespace

// The header's templates need an overload here for each kind of data they are used with. Kinds may
// share an atlas: hero skills and main skills lie with the character abilities, shop entries with
// the items.
IconPlace IconOf(const DataAscendStatus& data) { return {"VarkelUpgradeIcon", data.Icon()}; }
IconPlace IconOf(const DataCharacterAbility& data) { return {"AbilityIcon", data.Icon()}; }
IconPlace IconOf(const DataCharacterHero& data) { return IconOf(*data.Master()); }
IconPlace IconOf(const DataCharacterPet& data) { return {"PetIcon", data.Icon()}; }
IconPlace IconOf(const DataCharacterSupporter& data) { return {"SupporterIcon", data.Icon()}; }
IconPlace IconOf(const DataEquip& data) { return {"EquipIcon", data.Icon()}; }
IconPlace IconOf(const DataHeroActiveSkill& data) { return {"AbilityIcon", data.Icon()}; }
IconPlace IconOf(const DataHeroSkill& data) { return {"AbilityIcon", data.Master()->Icon}; }
IconPlace IconOf(const DataItem& data) { return {"ItemIcon", data.Icon()}; }
IconPlace IconOf(const DataLabAbility& data) { return {"LabAbilityIcon", data.Icon()}; }
IconPlace IconOf(const DataMainSkill& data) { return {"AbilityIcon", data.Icon()}; }
IconPlace IconOf(const DataRankEvent& data) { return {"RankEventIcon", data.Icon()}; }
IconPlace IconOf(const DataShop& data) { return {"ItemIcon", data.Icon()}; }
IconPlace IconOf(const DataVarkelUpgrade& data) { return {"VarkelUpgradeIcon", data.Icon()}; }
IconPlace IconOf(const HeroMaster& data) { return {"CharacterIcon", data.Icon}; }

void LoadIcon(Handle<Image> image, Ref<IconLoader> loader, std::string resource, std::string icon) {
  if (!MakeWayForIcon(image, icon)) return;
  // The image has to listen before the load starts, or it could miss the sprite.
  RegistIcon(image, loader);
  loader->LoadAsync(std::move(resource), std::move(icon)).Forget();
}

void RegistIcon(Handle<Image> image, Ref<IconLoader> loader) {
  if (!image) return;
  // No name is compared here, so the image goes dark even if it already holds the right sprite,
  // and stays so until the loader sends one.
  image->GetNode().SetActive(false);
  loader->SpriteSubject().Subscribe(image.get(), [image](Ref<Sprite> sprite) { ShowSprite(image, sprite); });
}

// Treasures and rewards have no IconOf; these plain overloads win over the header's template for
// them. The task is forgotten, so a caller who must wait takes LoadIconAsync instead.
void LoadIcon(Handle<Image> image, const Ref<DataTreasure>& treasure) { LoadIconAsync(image, treasure).Forget(); }
void LoadIcon(Handle<Image> image, const Ref<DataRewardItem>& reward) { LoadIconAsync(image, reward).Forget(); }
void LoadEquipIcon(Handle<Image> image, std::string icon) { LoadIconAsync(image, "EquipIcon", icon).Forget(); }
void LoadItemIcon(Handle<Image> image, std::string icon) { LoadIconAsync(image, "ItemIcon", icon).Forget(); }
void LoadTreasureIcon(Handle<Image> image, std::string icon) { LoadIconAsync(image, "TreasureIcon", icon).Forget(); }

Task<> LoadIconAsync(Handle<Image> image, std::string resource, std::string icon) {
  if (!MakeWayForIcon(image, icon)) co_return;
  // If the atlas doesn't load, the image stays hidden, as MakeWayForIcon left it.
  if (auto atlas = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/" + resource))
    ShowSprite(image, atlas->Find(icon));
}

Task<> LoadIconAsync(Handle<Image> image, Ref<DataTreasure> treasure) {
  RegistIcon(image, treasure->IconLoader());
  return treasure->LoadIconAsync();
}

Task<> LoadIconAsync(Handle<Image> image, Ref<DataRewardItem> reward, bool showTreasure) {
  const int32_t id = reward->ItemId();
  // The treasure's picture goes first; with `showTreasure` false such a reward is treated by its
  // type like the others. A Gem reward of 300 becomes a DataItem of id 2 and so takes its icon
  // from "ItemIcon".
  if (reward->TreasureData() && showTreasure) {
    co_await LoadIconAsync(image, New<DataTreasure>(reward->TreasureData()));
  } else if (auto item = ItemShownFor(*reward)) {
    co_await LoadIconAsync(image, New<DataItem>(*item, reward->ItemValue()));
  } else if (reward->ItemType() == E_ItemType::Equip) {
    co_await LoadIconAsync(image, DataEquip::Create(id));
  } else if (reward->ItemType() == E_ItemType::Skill) {
    co_await LoadIconAsync(image, New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
  } else if (reward->ItemType() == E_ItemType::Pet) {
    co_await LoadIconAsync(image, New<DataCharacterPet>(PetMaster::Get(id), 0));
  }
}

Task<> LoadCommonIconAsync(Handle<Image> image, std::string icon) {
  return LoadIconAsync(image, "CommonIcon", std::move(icon));
}

Task<> LoadCharacterImageAsync(Handle<Image> image, std::string illust) {
  // Unlike an icon, the old picture stays in sight while the new one loads, and nothing here turns
  // on a hidden image.
  if (!image) co_return;
  auto sprite = co_await App::Loader()->LoadAsync<Sprite>("CharacterImage/" + illust + "_illust");
  // The image is tested again because it may have gone during the wait.
  if (sprite && image) image->SetSprite(sprite);
}

Task<> LoadCharacterImageAsync(Handle<Image> image, Ref<DataCharacterHero> hero) {
  return LoadCharacterImageAsync(image, hero->Master()->Icon);
}

void FitHeight(ScrollView& scroll, float mostHeight) {
  // The layout has to be up to date before the content is measured, or the height would be that of
  // the former rows.
  Layout::Settle(scroll.GetBox());
  Layout::Now(scroll.Content());
  const float rows = scroll.Content().Size().y, most = mostHeight + TallBox::MoreHeight();
  // With a limit of 700 in all, rows of 500 give a box of 500. Rows of 900 are too high, so the
  // RowMask on the scroll's node works out the height from 700.
  scroll.GetBox().SetHeight(rows > most ? scroll.GetNode().Get<RowMask>()->WholeRows(most) : rows);
}

void MoveToCenterByIndex(ScrollView& scroll, int32_t targetIndex, int32_t totalItemCount, float animationTime) {
  // Item 3 of 7 gives 3 / 6 = 0.5, and an index outside the list is held at its ends. With one
  // item or none the position is 0, which also avoids a division by zero.
  const float position =
      totalItemCount > 1 ? std::clamp(float(targetIndex) / float(totalItemCount - 1), 0.0f, 1.0f) : 0;
  if (!scroll.IsVertical()) return scroll.SetHorizontalPosition(position);
  // A position of 0.5 in a range of 400 scrolls to 200; the sideways offset is kept.
  scroll.ScrollTo({scroll.Offset().x, position * scroll.Range().y}, animationTime);
}
}  // namespace UIExtension
