/*
 * Draws the parts that entry panels share: the ticket and advert buttons, the sweep button, and
 * the season record. The panels own the state and call the update methods whenever it changes. The
 * views keep little themselves: which hint a blocked sweep gives, and whether the rank may be
 * shown.
 */
#include "ui/modes/dungeon/EntryViews.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/social/DataRank.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/MarkPrice.h"
#include "ui/modes/dungeon/FastClear.h"
#include "ui/modes/dungeon/ModeTickets.h"

void TicketButtons::Initialize(const ModeTickets& tickets) {
  UIExtension::LoadIcon(_entryIcon, tickets.Model()->Data());
  UpdateView(tickets);
}

void TicketButtons::UpdateView(const ModeTickets& tickets) {
  UIExtension::Set(_entryTicketCount, tickets.CountText());
  MarkPrice(*_entryTicketCount, tickets.HasEnough());
  UIExtension::Set(_adCount, Format("{0}/{1}", tickets.AdvertsLeft(), ModeTickets::AdvertsOfADay()));
  // Both lines ask the same question, so exactly one of the advert and the entry button is
  // switched on.
  UIExtension::SetActive(_adButton, tickets.IsAdvertOffered());
  _buttonRoot->SetActive(!tickets.IsAdvertOffered());
}

void FastClearButton::Awake() {
  UIExtension::LoadIcon(_fastIcon, FastClear::Item()->Data());
  // The text is read at the click, so NeedWonLevel may still change it after Awake.
  ButtonClickEventHelper::OnClickEvent(_needs).Subscribe(
      this, [this] { return PopupExtension::ShowOk(App::Popup(), _needsText); });
}

void FastClearButton::Initialize(const ModeTickets& tickets) {
  UIExtension::LoadIcon(_entryIcon, tickets.Model()->Data());
}

void FastClearButton::UpdateView(bool isAllowed, const std::string& entries) {
  const int64_t held = FastClear::Item()->Count();
  UIExtension::Set(_fastTicketCount, Format("{0}/{1}", held, 1));
  UIExtension::Set(_entryCount, entries);
  // The item is tested here whatever the caller allows: with none held, the count reads "0/1" and
  // the hint button takes over. It is active just while the start can't be pressed.
  _fastStart->SetInteractable(isAllowed && held > 0);
  UIExtension::SetActive(_needs, !_fastStart->IsInteractable());
}

// Has to come before the ranking methods: until then _showsRank is false and they show no rank.
void SeasonRecordView::Initialize(const std::string& score, bool showsRank) {
  _showsRank = showsRank;
  UIExtension::Set(_myScore, score.empty() ? Localize::Get(E_Localize::DefenceRankMyScoreEmpty)
                                           : Localize::GetWithArgs(E_Localize::DefenceRankMyScoreFormat, score));
  UIExtension::SetActive(_btnRank, showsRank);
}

Task<> SeasonRecordView::ShowRankAsync(std::function<Task<RankingUseCase::Standings>()> read) {
  UpdateRankingView(nullptr);
  const auto [top, mine] = co_await read();
  // The view may have been destroyed during the wait, so nothing of it is touched before this
  // test.
  if (!IsDestroyed()) UpdateRankingView(mine);
}

void SeasonRecordView::UpdateRankingView(const Ref<DataRank>& myRank) {
  UIExtension::SetActive(_rank, myRank && _showsRank);
  // The text is reset as well as switched off, so that no earlier rank stays in it.
  if (!myRank || !_showsRank) return UIExtension::Set(_rank, "-");
  const int32_t rank = myRank->Rank();
  // The first three ranks have formats of their own; rank 57 takes the general one with 57 filled
  // in.
  const E_Localize format = rank == 1   ? E_Localize::RankFormat1
                            : rank == 2 ? E_Localize::RankFormat2
                            : rank == 3 ? E_Localize::RankFormat3
                                        : E_Localize::RankFormat;
  UIExtension::Set(_rank, format, rank);
}
