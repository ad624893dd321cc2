/*
 * Steps for handling pieces of equipment: asking the player, sharing, choosing what to wear, using
 * up, refunding and storing. Using pieces up is split into functions that don't call one another:
 * CanUseUp tests, Discard removes, RubyRefund computes, GrantRefund pays out and StoreChanged
 * writes the piece that remains. The caller therefore has to keep their order, and Discard itself
 * doesn't look at locks. Runes and other equipment go to separate use cases, chosen by IsRune.
 */
#include "ui/equipment/EquipActions.h"

#include <algorithm>
#include <map>

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleEvents.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/GearTrial.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipRuneRepository.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/main/side/ContentsButton.h"

namespace {
/// Tells whether any slot had one of these uids. The list is replaced, since copies of a record share theirs.
bool ReplaceUids(List<uint32_t>& slots, const List<uint32_t>& gone, uint32_t standIn) {
  if (!slots || std::ranges::none_of(slots.Items(), [&](uint32_t uid) { return gone.Contains(uid); })) return false;
  slots = slots.Select([&](uint32_t uid) { return gone.Contains(uid) ? standIn : uid; });
  return true;
}
}  // namespace

namespace EquipActions {
void Tell(E_Localize key) { PopupExtension::ShowOk(App::Popup(), key).Forget(); }

Task<bool> Ask(E_Localize key) { return PopupExtension::ShowYesNo(App::Popup(), key); }

Task<bool> AskToUseUp(int64_t refund, E_Localize withRefund, E_Localize plain) {
  // A refund of nothing isn't mentioned: the plain question is asked instead.
  if (refund < 1) return Ask(plain);
  return PopupExtension::ShowYesNoText(App::Popup(), Localize::GetWithArgs(withRefund, refund));
}

Task<> Explain(E_Localize key) {
  constexpr int32_t height = 900;
  return OpenWindow<DescPopup>(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT), Localize::Get(key), height);
}

bool HasText(E_Localize key) {
  // "None" is the fallback for a key without text, so a missing text, an empty one and the word
  // itself all count as no text.
  const std::string text = Localize::Get(key, "None");
  return !text.empty() && text != "None";
}

Task<> ShareAsync(Ref<UserEquipModel> piece) {
  if (!piece || ContentsButton::Refuses(E_Contents::Chat)) co_return;
  if (!co_await Ask(E_Localize::AskSendChatForEquip)) co_return;
  const Ref<ChatManagerSelector>& channels = App::ChatSelector();
  const Ref<ChatManager> chat = channels ? channels->Current() : nullptr;
  // Without a channel the piece counts as not taken, and the player gets the same message as for a
  // refused line.
  const bool isTaken = chat && chat->SendChat(piece);
  if (isTaken && App::Ntp()->UnixTimeMs() < chat->ChatBlockTs()) co_return;  // silenced, and has heard so
  Tell(isTaken ? E_Localize::SendChatCompleteForEquip : E_Localize::SendChatCooltime);
}

BattleEvents& Events() {
  // Lets callers use the events without asking whether a battle exists; outside of one they all
  // get this same object.
  static BattleEvents unheard;
  return BattleManager::IsExist() ? *BattleManager::Instance() : unheard;
}

void SaveInPassing(std::string action) {
  PlaySession::NoteAction(std::move(action));
  IBattleProgress::Current().SaveInPassing().Forget();
}

void SaveOnDevice() {
  // In a battle this leaves the server out; elsewhere it saves as SaveInPassing does, but notes no
  // action.
  if (BattleManager::IsExist()) return BattleManager::Instance()->SaveRepositoryWithoutServer();
  IBattleProgress::Current().SaveInPassing().Forget();
}

bool IsRune(const UserEquipModel& piece) { return piece.DataEquip()->EquipType() == E_EquipType::Rune; }

void Store(const Ref<UserEquipModel>& piece) {
  IsRune(*piece) ? New<UserEquipRuneUseCase>()->Update(piece) : New<UserEquipUseCase>()->Update(piece);
}

bool IsWorn(uint32_t uid) {
  // Looks only at the current hero's equipment, whose slots may be null.
  const auto& slots = PlaySession::CurrentHero()->Equips();
  return bool(slots.Find([&](auto& worn) { return worn && worn->Uid() == uid; }));
}

std::set<uint32_t> ToWear(const Pieces& pieces) {
  struct Spare {
    int32_t Gain, Level;
    uint32_t Uid;
    // Compares in the order of declaration: gain, then level, then uid. Of two with gain 5, level
    // 12 beats level 10, and the uid settles a full tie, so the order of the members matters.
    auto operator<=>(const Spare&) const = default;
  };
  std::map<int32_t, Spare> strongest;  // by what they are: sword, bow ...
  const GearTrial trial;
  for (auto& piece : pieces) {
    const Spare spare{trial.Gain(piece->DataEquip()), piece->TotalLevel(), piece->Uid()};
    // The first look-up of an id creates an entry of zeros, which loses to any piece that gets
    // here, since its gain is above 0.
    if (spare.Gain > 0) strongest[piece->EquipId()] = std::max(strongest[piece->EquipId()], spare);
  }
  std::set<uint32_t> uids;
  for (auto& [id, spare] : strongest) uids.insert(spare.Uid);
  return uids;
}

bool IsInPreset(uint32_t uid) {
  return bool(App::Repository()->Preset()->GetAll().Find([uid](auto& preset) { return preset->Equips.Contains(uid); }));
}

bool CanUseUp(const Pieces& pieces) {
  return std::ranges::all_of(pieces.Items(), [](auto& piece) {
    // Asks the store and not the piece at hand, whose lock may be out of date. A piece that is no
    // longer stored can't be used up; an empty list passes.
    const Ref<UserEquipEntity> stored = App::Repository()->Equip()->Get(piece->Uid());
    return stored && stored->IsLock == 0;
  });
}

void Discard(const Pieces& pieces) {
  if (pieces.empty()) return;
  const Ref<IRepository>& stores = App::Repository();
  // The first piece decides for all of them, so runes and other equipment mustn't be mixed in one
  // call.
  const bool areRunes = IsRune(*pieces.First());
  const auto gone = pieces.Select([](auto& piece) { return piece->Uid(); });
  const auto equips = New<UserEquipUseCase>();
  const auto runes = New<UserEquipRuneUseCase>();
  for (uint32_t uid : gone) areRunes ? runes->Remove(uid) : equips->Remove(uid);

  // Goes through every hero, not just the current one, so that no record keeps the uid of a
  // removed piece. Only records that had one are written.
  for (auto& hero : stores->Character()->GetAll()) {
    if (ReplaceUids(areRunes ? hero->Runes : hero->Equips, gone, 0)) stores->Character()->Set(hero);
  }
  for (auto& preset : stores->Preset()->GetAll()) {
    if (ReplaceUids(areRunes ? preset->Runes : preset->Equips, gone, UINT32_MAX)) stores->Preset()->Set(preset);
  }
}

int64_t RubyRefund(const Pieces& pieces) {
  int64_t used = 0;
  for (auto& piece : pieces) used += piece->GetUsedRuby();
  if (used < 1) return 0;
  const float share = GlobalConfigMaster::GetFloat(E_GlobalConfig::ReturnRubyRate) * float(used);
  // Rounds to the nearest whole number, and halves to the even one in the default mode: at a rate
  // of 0.5, 5 used rubies give 2 and 7 give 4.
  return int64_t(std::nearbyint(share));
}

Ref<DataRewardItem> GrantRefund(int64_t refund, const Pieces& usedUp) {
  if (refund < 1) return nullptr;
  // The amount is capped at INT32_MAX before it goes into the item.
  auto rubies = New<DataRewardItem>(E_ItemType::Ruby, std::min<int64_t>(refund, INT32_MAX));
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rubies);
  New<UserLogUseCase>()->GetItem(E_LogEvent::ReturnRuby, rubies,
                                 usedUp.Select([](auto& piece) { return piece->Uid(); }));
  return rubies;
}

void StoreChanged(const Ref<UserEquipModel>& piece, const Pieces& usedUp) {
  Store(piece);
  // A piece takes over the place of a worn one that was used up for it: if worn sword 12 goes into
  // spare sword 30, the hero then wears 30. The hero's slots must still hold the old piece when
  // this is called.
  const bool hasLostWorn = bool(usedUp.Find([](auto& gone) { return IsWorn(gone->Uid()); }));
  if (!hasLostWorn && !IsWorn(piece->Uid())) return;
  const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
  hero->SetEquip(DataEquipExtension::ConvertEquipSlot(piece->DataEquip()->EquipType()), piece);
  New<UserCharacterUseCase>()->Update(hero);
}

bool StoreSkillLocks(const Ref<UserEquipModel>& piece, const DataEquip& shown, std::string action) {
  if (!piece || piece->Uid() != shown.Uid()) return false;
  const auto& skills = piece->DataEquip()->OverSkills();
  // Locks are matched by position, so they are copied only if both sides have equally many skills;
  // otherwise the piece is stored with the locks it has.
  if (skills.size() == shown.OverSkills().size()) {
    for (size_t i = 0; i < skills.size(); ++i) skills[i]->SetLock(shown.OverSkills()[i]->IsLock());
  }
  Store(piece);
  SaveInPassing(std::move(action));
  return true;
}
}  // namespace EquipActions
