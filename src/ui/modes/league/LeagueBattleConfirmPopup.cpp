/*
 * Compares the player's hero with an opponent's and lets the player pick a difficulty or close.
 * Each row ends the popup with its index, and the close button with -1; ShowAsync turns that
 * number back into a row of the master list, or null. An earlier result is only displayed here,
 * and whether a battle may follow is for the caller to decide. IconSetting fills a set of hero
 * icons for either side.
 */
#include "ui/modes/league/LeagueBattleConfirmPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/rules/score/Formula.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/hero/select/CharacterInfoPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/OtherPlayer.h"

void LeagueBattleConfirmPopupItem::Initialize(const PvpDifficultyMaster& difficulty) {
  UIExtension::Set(_text, Localize::Get(difficulty.Difficulty));
  // The rates are stored as factors and shown as percentages: 1.5 becomes 150.
  UIExtension::Set(_desc, E_Localize::PVP_BATTLE_DIFFICULT_DESC, difficulty.Attack * 100, difficulty.Hp * 100);
  UIExtension::Set(_point, difficulty.score);
}

Task<Ref<PvpDifficultyMaster>> LeagueBattleConfirmPopup::ShowAsync(Ref<UserCharacterModel> userCharacterModel,
                                                                   Ref<DataPvpBattleEntity> targetPlayer,
                                                                   Ref<PvpResult> pvpResult) {
  ShowEarlierResult(pvpResult);
  const auto difficulties = PvpDifficultyMaster::GetList();
  // The configured count is held within the list, for it serves as the bound of the index below. 5
  // with three difficulties gives 3, and a negative one gives 0.
  const int32_t count =
      std::clamp(GlobalConfigMaster::GetInt(E_GlobalConfig::PvpDifficultyCount), 0, difficulties.Count());
  // Room for one row more than there are, and for no fewer than four: 3 rows give (4 + 1) * 120 =
  // 600, 6 give 840.
  _scroll->SetHeight(float(std::max(4, count) + 1) * 120);
  auto rows = _listItems.Resize(_template, size_t(count));
  for (int32_t i = 0; i < count; ++i) {
    rows[i]->Initialize(*difficulties[i]);
    AddCloseTask(rows[i]->OnClick().First(), i);
  }

  auto hero = userCharacterModel->DataCharacter();
  UIExtension::Set(_enemyBattleRate,
                   Format("{0:N0}", App::Formula()->GetBattleRate(targetPlayer->Data()->GetCharacterMain())));
  UIExtension::Set(_myBattleRate, Format("{0:N0}", App::Formula()->GetBattleRate(hero)));
  IconSetting(_targetIcons, targetPlayer->Data()->Characters);
  IconSetting(_playerIcons, {hero});

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  const int32_t chosen = co_await WaitInputAsync();
  // A closed popup gives -1, which must not be used as an index.
  if (chosen >= 0) App::Firebase()->Event()->SelectLeague(difficulties[chosen]);
  co_await HideAsync();
  co_return chosen >= 0 ? difficulties[chosen] : nullptr;
}

void LeagueBattleConfirmPopup::ShowEarlierResult(const Ref<PvpResult>& result) {
  // This only switches the lock on. The rows are registered all the same, and
  // LeaguePanel::ChallengeAsync makes the same test again after the choice.
  _lock->SetActive(result && result->result > 0);
  auto difficulty = result ? PvpDifficultyMaster::Get(result->difficulty) : nullptr;
  // Without an earlier result, or with a difficulty that the master list doesn't have, the text
  // stays untouched.
  if (!difficulty) return;
  UIExtension::Set(_selectedDifficult, E_Localize::LeagueDifficultWithResultFormat,
                   Localize::Get(difficulty->Difficulty),
                   Localize::Get(result->result == PvpResult::Win ? E_Localize::LeagueWinWithColor
                                                                  : E_Localize::LeagueLoseWithColor));
}

void LeagueBattleConfirmPopup::IconSetting(const std::vector<Handle<CharacterIconView>>& views,
                                           const List<Ref<DataCharacterHero>>& heroes) {
  for (size_t i = 0; i < views.size(); ++i) {
    // Views beyond the heroes are hidden, and heroes beyond the views aren't shown.
    UIExtension::SetActive(views[i], i < heroes.size());
    if (i >= heroes.size()) continue;
    OtherPlayer::ShowHero(views[i], heroes[i]);
    views[i]->OnClick().Subscribe(&*views[i], [hero = heroes[i]] { return OpenWindow<CharacterInfoPopup>(hero); });
  }
  // Needs at least one view, as back() has no meaning for an empty vector.
  views.back()->ShowShadow();
}
