/*
 * Shows one reward as exactly one kind of face, and can lay a closed chest or a cover over it.
 * `InitializeAsync` clears the cell, loads the face that suits the item type, and then hides it in
 * `_hiddenFace` if there is something to open. `TreasureOpen` and `GambleOpen` bring that face
 * back while `Lift` enlarges and fades what lay over it. Whether a chest or cover is present is
 * read from the active nodes, not from a flag. `_dispose` holds the touch action, and whether it
 * is active also decides if a chest gets its own.
 */
#include "ui/reward/RewardIconView.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "engine/core/Easing.h"
#include "engine/core/Format.h"
#include "engine/core/Tween.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/InterfaceTweens.h"
#include "master/companion/PetMaster.h"
#include "master/define/ItemEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/icons/IconView.h"

namespace {
// This grade gets the rare cover, as do those above it, which open with the epic effects: 3 is
// rare, 4 is epic.
constexpr int32_t rareGrade = 3;
constexpr float liftSeconds = 0.2f, liftScale = 1.5f;

std::string CountText(int64_t count) { return Format("x{0}", count); }

/// Opaque and in its own size, also where it was still being lifted.
void PutBack(const Handle<CanvasGroup>& cover) {
  // The fade runs on the canvas and the scaling on its node, so both have to be stopped before the
  // values are set back.
  Tween::KillAll(cover.get());
  Tween::KillAll(&cover->GetNode());
  cover->SetAlpha(1);
  cover->GetNode().SetLocalScale(1);
}
}  // namespace

// Each kind is looked up in its table first, and an unknown id gives an empty name instead of an
// object without data.
std::string RewardIconView::NameOf(const DataRewardItem& reward) {
  const int32_t id = reward.ItemId();
  switch (reward.ItemType()) {
    case E_ItemType::Equip: return DataEquip::Exists(id) ? DataEquip::Create(id, 0, 0, 0, 0, 0)->Name() : "";
    // The names of these tell nobody who is new what they are, and one card is no skill yet.
    case E_ItemType::Skill: {
      auto skill = New<DataMainSkill>(id, 0, 0);
      return skill->Master() ? Localize::WithArgs(Localize::Get("RewardSkill"), skill->Name()) : "";
    }
    case E_ItemType::Pet: {
      const auto pet = PetMaster::Get(id);
      return pet ? Localize::WithArgs(Localize::Get("RewardPet"), New<DataCharacterPet>(pet, 0)->Name()) : "";
    }
    case E_ItemType::Character: {
      const bool exists = bool(HeroMaster::Get(id));
      return exists ? Localize::WithArgs(Localize::Get("RewardHero"), DataCharacterHero::CreateHeroForIcon(id)->Name())
                    : "";
    }
    default: {
      auto item = reward.ConvertDataItem();
      // What does not convert to an item may still be a chest, which has a name of its own.
      return item ? item->Name() : reward.TreasureData() ? reward.Name() : "";
    }
  }
}

// ---- Faces

Task<> RewardIconView::InitializeAsync(Ref<DataRewardItem> data, RewardLook look) {
  // The old touch action must go first: `ShowChest` takes an active one as a sign that the new
  // content has set its own.
  _dispose.Dispose();
  _isLoading = true;
  Reset();
  // Set before the face is loaded, because `Cover` reads it on the way.
  _isGamble = look.IsFaceDown;
  _dataReward = data;
  UIExtension::Set(_name, NameOf(*data));
  _gradeForGamble = 0;
  _hiddenFace = nullptr;

  const bool isInClosedChest = data->TreasureData() && data->IsShowTreasure();
  // Where the odds are told, the content is not loaded at all, and a touch explains the chances.
  if (look.TellsOdds && isInClosedChest) {
    SetAction(&RewardIconView::ExplainOdds);
  } else {
    co_await ShowFaceAsync(data, look.AlwaysCounted);
  }
  if (look.AsChest && isInClosedChest) {
    ShowChest();
  } else if (IsOpenAnimaion()) {
    HideFace();  // it would shine through while its cover fades in
  }
  // The name would give the content away, so it waits while there is a chest or a cover.
  ShowName(!IsOpenAnimaion());
  GetNode().SetActive(true);
  _isLoading = false;
}

/// A thing that the tables no longer have shows as a plain gift.
Task<> RewardIconView::ShowFaceAsync(Ref<DataRewardItem> data, bool forceShowCount) {
  const E_ItemType kind = data->ItemType();
  const int32_t id = data->ItemId();
  if (kind == E_ItemType::Equip && DataEquip::Exists(id)) return ShowEquipAsync(data);
  if (kind == E_ItemType::Skill && New<DataMainSkill>(id, 0, 0)->Master()) return ShowSkillAsync(data);
  if (kind == E_ItemType::Pet && PetMaster::Get(id)) return ShowPetAsync(data);
  // This overload resets the cell again and lays no cover, so a hero shows openly and without a
  // touch action.
  if (kind == E_ItemType::Character && HeroMaster::Get(id))
    return InitializeAsync(DataCharacterHero::CreateHeroForIcon(id));

  if (data->IsItemForIcon()) SetAction(&RewardIconView::ExplainItem);
  return CommonRewardIconAsync(data, false, forceShowCount);
}

Task<> RewardIconView::ShowEquipAsync(Ref<DataRewardItem> data) {
  auto equip = DataEquip::Create(data->ItemId());
  UIExtension::SetActive(_equipView, true);
  // The cover comes before the wait, so the icon does not show while it loads.
  Cover(equip->Grade());
  co_await _equipView->InitializeAsync(equip, false, false);
  SetAction(&RewardIconView::ExplainEquip);
}

Task<> RewardIconView::ShowSkillAsync(Ref<DataRewardItem> data) {
  auto skill = New<DataMainSkill>(data->ItemId(), 0, 0);
  _skillIconRoot->SetActive(true);
  UIExtension::Set(_skillCount, CountText(data->ItemValue()));
  // A single card shows "x1" when it lies open but no count when it is dealt face down; two or
  // more are counted either way.
  UIExtension::SetActive(_skillCount, !_isGamble || data->ItemValue() > 1);
  Cover(skill->Grade());
  co_await _skillIconView->InitializeAsync(skill);
  SetAction(&RewardIconView::ExplainSkill);
}

Task<> RewardIconView::ShowPetAsync(Ref<DataRewardItem> data) {
  _petIconRoot->SetActive(true);
  UIExtension::Set(_petCount, CountText(data->ItemValue()));
  // Pets pass grade 0 and so get the normal cover.
  Cover(0);
  return _petIconView->InitializeAsync(New<DataCharacterPet>(PetMaster::Get(data->ItemId()), 0));
}

Task<> RewardIconView::CommonRewardIconAsync(Ref<DataRewardItem> data, bool showTreasure, bool forceShowCount) {
  const bool showsChest = showTreasure && data->TreasureData();
  const auto item = data->ConvertDataItem();
  _rewardRoot->SetActive(true);
  _frame->SetColor(IconView::GroundOf(item));
  UIExtension::Set(_countText, CountText(data->ItemValue()));
  // A count of 1 stays hidden unless it is forced, and a chest picture shows none.
  UIExtension::SetActive(_countText, !showsChest && (data->ItemValue() >= 2 || forceShowCount));

  if (showsChest) return UIExtension::LoadIconAsync(_icon, data, true);
  return UIExtension::LoadIconAsync(_icon, "ItemIcon", item && item->Master() ? item->Icon() : "present");
}

Task<> RewardIconView::InitializeAsync(Ref<DataCharacterHero> hero) {
  _dispose.Dispose();
  Reset();
  UIExtension::SetActive(_characterIconView, true);
  return _characterIconView->InitiailzeAsync(hero, false);
}

Task<> RewardIconView::InitializeAsync(Ref<DataMainSkill> skill) {
  _dispose.Dispose();
  Reset();
  _skillIconRoot->SetActive(true);
  UIExtension::SetActive(_skillCount, false);
  return _skillIconView->InitializeAsync(skill);
}

Task<> RewardIconView::InitializeAsync(Ref<DataEquip> equip) {
  _dispose.Dispose();
  Reset();
  UIExtension::SetActive(_equipView, true);
  return _equipView->InitializeAsync(equip);
}

// Also ends a running `Lift` and restores the chest and the cover to full size, so that a cell can
// be used again halfway through its opening.
void RewardIconView::Reset() {
  for (auto& part : {_treasureRoot, _rewardRoot, _skillIconRoot, _petIconRoot, _normalCover, _rareCover,
                     _rareOpenEffect, _epicOpenEffect}) {
    part->SetActive(false);
  }
  if (_rotationEffectForEpic) _rotationEffectForEpic->SetActive(false);
  UIExtension::SetActive(_equipView, false);
  UIExtension::SetActive(_characterIconView, false);
  PutBack(_gachaAnimationRoot);
  PutBack(_treasureCanvasGroup);
}

// ---- Chests and covers

void RewardIconView::Cover(int32_t grade) {
  // The grade is kept even without a cover, since `TreasureOpen` needs it to choose the epic
  // effects.
  _gradeForGamble = grade;
  if (_isGamble) (grade >= rareGrade ? _rareCover : _normalCover)->SetActive(true);
}

void RewardIconView::HideFace() {
  _hiddenFace = nullptr;
  for (Handle<Node> face : {_rewardRoot, _skillIconRoot, _petIconRoot, Handle<Node>(&_equipView->GetNode()),
                            Handle<Node>(&_characterIconView->GetNode())}) {
    if (!face->IsSelfActive()) continue;
    // Remembers the face that was showing, for the opening to bring back. With none active it
    // stays null, and the opening reveals nothing.
    _hiddenFace = face;
    face->SetActive(false);
  }
}

void RewardIconView::ShowChest() {
  // This must come before `Reset`, which switches off all faces and would leave none to remember.
  // `Reset` also takes away a cover, so the chest alone is left to open.
  HideFace();
  Reset();
  _treasureRoot->SetActive(true);
  UIExtension::LoadIcon(_treasureIcon, _dataReward);
  SetTreasureCount(_dataReward->ItemValue());
  // `SetTreasureCount` has just switched the count on; a single chest hides it again.
  UIExtension::SetActive(_treasureCount, _dataReward->ItemValue() >= 2);
  // Details of the content or the odds go first; the chest explains itself only where neither has
  // been set.
  if (!_dispose.IsActive()) SetAction(&RewardIconView::ExplainChest);
}

void RewardIconView::SetTreasureCount(int64_t count) {
  UIExtension::Set(_treasureCount, CountText(count));
  UIExtension::SetActive(_treasureCount, true);
}

bool RewardIconView::IsRare() const { return _rareCover->IsSelfActive(); }
bool RewardIconView::IsOpenAnimaion() const { return ShowsChest() || IsRare() || _normalCover->IsSelfActive(); }

void RewardIconView::TreasureOpen() {
  // Without a chest on show there is nothing to open, and no sound plays.
  if (!_dataReward || !ShowsChest()) return;
  App::Sound()->PlaySe("se_open");
  Lift(_treasureCanvasGroup, {_treasureRoot});
  ShowName(true);
  // The face returns at once, so it is already there beneath the fading chest.
  if (_hiddenFace) _hiddenFace->SetActive(true);
  // The grade comes from `Cover`. Content that was not loaded, or has no grade, leaves it at 0 and
  // opens plainly.
  const bool isEpic = _gradeForGamble > rareGrade;
  if (isEpic && _rotationEffectForEpic) _rotationEffectForEpic->SetActive(true);
  App::Sound()->PlaySe("se_open_jar");
  if (isEpic) App::Sound()->PlaySe("se_gacha_epic");
}

Task<> RewardIconView::GambleOpen() {
  // Does nothing in a cell that was not dealt face down.
  if (!_isGamble) co_return;
  const bool isEpic = _gradeForGamble > rareGrade, isRare = _gradeForGamble == rareGrade;
  App::Sound()->PlaySe(isEpic ? "se_gacha_epic" : isRare ? "se_gacha_rare" : "se_open");
  // The two effects exclude each other: grade 3 switches on the rare one, grade 4 the epic one,
  // and grade 2 neither.
  _rareOpenEffect->SetActive(isRare);
  _epicOpenEffect->SetActive(isEpic);
  if (_rotationEffectForEpic) _rotationEffectForEpic->SetActive(isEpic);
  if (_hiddenFace) _hiddenFace->SetActive(true);
  // Both covers are named, as either may be the one in use.
  Lift(_gachaAnimationRoot, {_normalCover, _rareCover});
  ShowName(true);
}

// Growing and fading run side by side in real time. The parts are switched off when the fade ends,
// and until then `IsOpenAnimaion` still answers true for them.
void RewardIconView::Lift(const Handle<CanvasGroup>& cover, std::vector<Handle<Node>> hiddenAfterwards) {
  ScaleTo(&cover->GetNode(), liftScale, liftSeconds).Ease(Easing::Linear).On(Clock::Real);
  FadeTo(cover, 0, liftSeconds).Ease(Easing::Linear).On(Clock::Real).OnEnd([parts = std::move(hiddenAfterwards)] {
    for (auto& part : parts) part->SetActive(false);
  });
}
