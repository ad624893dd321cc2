#include "ui/reward/RewardPanel.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/App.h"
#include "base/motion/WaitForAnimatorTransition.h"
#include "base/sound/SoundManager.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/TallBox.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/main/PanelManager.h"

namespace {
constexpr float fadeSeconds = 0.1f;
constexpr float appearSeconds = 0.3f;  // who taps twice doesn't mean what the first tap has brought
constexpr float secondsToSee = 0.7f;   // who hurries the cards along neither closes them unseen nor buys what comes up
constexpr float plainSeconds = 1, furtherSeconds = 0.5f;

/// Where the grid may stand, from the middle of the screen up.
constexpr float gridMiddle = 30, screenTop = 900, belowTitle = 500, aboveOffers = -505, aboveHint = -735;
constexpr float columnWidth = 194, largestCell = 160, leastCell = 112;

Tween FadeIn(const Handle<CanvasGroup>& group, float seconds = fadeSeconds) {
  return FadeTo(group, 1, seconds).On(Clock::Real);
}

/// Whether this is the text of that name, whatever stands at its "{0}".
bool IsTextOf(const std::string& text, E_Localize name) {
  const std::string form = Localize::Get(name);
  const size_t gap = form.find("{0}");
  if (gap == std::string::npos) return text == form;
  return text.starts_with(form.substr(0, gap)) && text.ends_with(form.substr(gap + 3));
}

/// These titles tell of something that has happened to the player; the others answer a tap, and some hold a fight.
bool IsNews(const std::string& title) {
  using enum E_Localize;
  return !title.empty() &&
         std::ranges::any_of(std::array{RewardTitleLeagueUp, LeagueRewardTitle, RankingEventRewardTitle},
                             [&](E_Localize news) { return IsTextOf(title, news); });
}

/// How long coins and the like show without a tap; all else waits for one, and so does news. A second is enough for one
/// thing, and half a second more for each further one that is to be read, as a line of the title is.
std::optional<float> SecondsToShow(const List<Ref<DataRewardItem>>& rewards, const std::string& title) {
  const auto needsTap = [](auto& reward) { return !reward->IsItemForIcon() || reward->TreasureData(); };
  if (IsNews(title) || rewards.Find(needsTap)) return {};
  const auto lines = title.empty() ? 0 : 1 + std::ranges::count(title, '\n');
  return plainSeconds + furtherSeconds * float(rewards.Count() - 1 + lines);
}

/// Who gives one thing at a time takes the next tap only when the last reward has gone. What else has come up by then,
/// as news does, covers the button: the tap didn't mean that.
Task<> TakeNextAsync(Handle<Button> gift, PointerEvent tap) {
  co_await Until([] { return !PanelManager::Instance()->IsShowRewardPanel(); });
  if (gift && LateTaps::FindGift(tap.Position) == gift) gift->OnPointerClick(tap);
}

/// Chests with equipment come first, other chests last.
int RevealRank(const Ref<DataRewardItem>& reward) {
  if (!reward->TreasureData()) return 1;
  return E_ItemType(reward->TreasureData()->ItemType) == E_ItemType::Equip ? 0 : 2;
}
}  // namespace

Task<> RewardPanel::ShowAsync(Ref<DataRewardItem> data, std::string rewardTitle, bool showTreasureAnimation) {
  Begin(true, rewardTitle, SecondsToShow({data}, rewardTitle));
  _wings->SetActive(data->ItemType() == E_ItemType::AscendPoint);
  UIExtension::Set(_rewardName, RewardIconView::NameOf(*data));
  co_await _rewardIconView->InitializeAsync(data);
  // An item's name tells enough: who taps its picture wants to go on.
  _rewardIconView->SetInjectButtonEvent([isItem = data->IsItemForIcon()] { return isItem; });
  PassTouchesOf(_rewardIconView);
  co_await FadeIn(_root);
  co_await IntroAsync(data, showTreasureAnimation);
  co_await FadeIn(_rewardCanvas, appearSeconds);
  co_await WaitForTapAsync();
  co_await CloseAsync(true);
}

Task<> RewardPanel::ShowAsync(Ref<DataEquip> equip) {
  Begin(true, "", {});
  _wings->SetActive(false);
  UIExtension::Set(_rewardName, equip->Name());
  co_await _rewardIconView->InitializeAsync(equip);
  _dispose.Add(
      _rewardIconView->OnTouch().Subscribe(this, [equip] { return OpenWindow<EquipDetailPopup>(equip, false); }));
  co_await FadeIn(_root, 2 * fadeSeconds);
  co_await IntroAsync(nullptr, false);
  _rewardCanvas->SetAlpha(1);
  co_await WaitForAnimatorTransition(_animator);
  co_await _button->OnClick().First();
  co_await CloseAsync(true);
}

Task<Ref<DataShop>> RewardPanel::ShowAsync(List<Ref<DataRewardItem>> datas, std::string rewardTitle,
                                           bool showTreasureAnimation, Ref<DataShop> shoptData, Ref<DataShop> more2x,
                                           bool isGacha) {
  Begin(false, rewardTitle, shoptData ? std::nullopt : SecondsToShow(datas, rewardTitle));
  co_await FillGridAsync(datas, isGacha);
  FitGrid(datas.size(), bool(shoptData));
  co_await PrepareOffersAsync(shoptData, more2x);
  co_await FadeIn(_root);
  co_await IntroAsync(datas.empty() ? nullptr : datas[0], showTreasureAnimation);
  co_await RevealAsync();
  Ref<DataShop> next = co_await WaitForChoiceAsync();
  co_await CloseAsync(!next);
  co_return next;
}

Task<> RewardPanel::HideAsync(bool isFade) {
  _dispose.Dispose();
  if (isFade) co_await FadeTo(_root, 0, fadeSeconds).On(Clock::Real);
  BackKey::Unregister(_treasureButton);
  BackKey::Unregister(_button);
  GetNode().SetActive(false);
  _isShow = false;
}

void RewardPanel::Begin(bool isSingle, const std::string& title, std::optional<float> seconds) {
  _isShow = true;
  _seconds = seconds;
  _root->SetAlpha(0);
  GetNode().SetActive(true);
  BackKey::Register(_button);  // at once, so that the key never reaches what lies beneath
  UIExtension::SetActive(_treasureCanvas, false);
  UIExtension::SetActive(_rewardCanvas, false);
  _singleRoot->SetActive(isSingle);
  _singleRoot->Get<CanvasGroup>()->SetTouchable(!seconds);  // such goods have nothing to tell, and may hide a claim
  _multiRoot->SetActive(!isSingle);
  _gachaRoot->SetActive(false);
  UIExtension::SetActive(_rewardTitleCanvas, !title.empty());
  UIExtension::Set(_rewradTitle, title);
  TellHowToClose();
}

Task<> RewardPanel::FillGridAsync(List<Ref<DataRewardItem>> datas, bool isGacha) {
  std::vector<Ref<DataRewardItem>> inOrder;
  for (auto reward : datas) inOrder.push_back(reward);
  std::ranges::stable_sort(inOrder, {}, RevealRank);

  std::vector<Task<>> faces;
  for (size_t i = 0; auto& cell : _cacheRewardViewForMulti.Resize(_multiTemplate, inOrder.size())) {
    faces.push_back(cell->InitializeAsync(inOrder[i++], {.AsChest = !isGacha, .IsFaceDown = isGacha}));
    PassTouchesOf(cell);
  }
  return WhenAll(std::move(faces));
}

void RewardPanel::FitGrid(size_t count, bool hasOffers) {
  const float top = _rewardTitleCanvas->GetNode().IsSelfActive() ? belowTitle : screenTop;
  const float bottom = hasOffers ? aboveOffers : aboveHint;
  Box& window = _multiScroll->GetBox();
  const auto grid = _multiScroll->Content().GetNode().GetBelow<Grid>();
  for (float cell = largestCell; cell >= leastCell; cell -= 8) {
    grid->SetCells(Vec2(cell), columnWidth - cell);
    UIExtension::FitHeight(*_multiScroll, top - bottom - TallBox::MoreHeight());  // which isn't between these two
    if (_multiScroll->Content().Size().y <= window.Size().y) break;
  }
  const float scale = count <= 3 ? 1.65f : count <= 10 ? 1.1f : 1.0f, half = window.Size().y * scale / 2;
  _multiRoot->SetLocalScale(scale);
  window.SetY(std::clamp(gridMiddle, bottom + half, std::max(top - half, bottom + half)));
  _multiScroll->ScrollTo({0, 0});
}

void RewardPanel::PassTouchesOf(const Handle<RewardIconView>& cell) {
  _dispose.Add(cell->OnTouch().Subscribe(this, [this, cell] {
    if (!cell->HasDetails() || !cell->IsAutoButtonEvent()) _button->Click();
  }));
}

Task<> RewardPanel::PrepareOffersAsync(Ref<DataShop> shoptData, Ref<DataShop> more2x) {
  const auto buttons = _offers.Resize(_gachaMoreButton, !shoptData ? 0 : more2x ? 2 : 1);
  if (!buttons.empty()) co_await buttons[0]->InitializeAsync(shoptData, Localize::Get(E_Localize::OnceMore));
  if (buttons.size() > 1) co_await buttons[1]->InitializeAsync(more2x, more2x->Name());
}

/// Ends with the rewards in place, still transparent.
Task<> RewardPanel::IntroAsync(Ref<DataRewardItem> first, bool showTreasureAnimation) {
  if (showTreasureAnimation && first && first->TreasureData()) {
    co_await OpenChestAsync(first);
  } else {
    _animator->SetTrigger("Reward");
    App::Sound()->PlaySe("se_reward_open");
  }
  _rewardCanvas->SetAlpha(0);
  UIExtension::SetActive(_rewardCanvas, true);
}

Task<> RewardPanel::OpenChestAsync(Ref<DataRewardItem> data) {
  UIExtension::Set(_txtTab, E_Localize::TouchToOpen);
  UIExtension::Set(_treasureTitle, E_Localize::Chest);
  co_await UIExtension::LoadIconAsync(_treasureIcon, New<DataTreasure>(data->TreasureData()));
  _treasureCanvas->SetAlpha(0);
  UIExtension::SetActive(_treasureCanvas, true);
  FadeIn(_treasureCanvas);
  _animator->SetTrigger("Treasure");
  co_await WaitForAnimatorTransition(_animator);

  BackKey::Register(_treasureButton);
  co_await _treasureButton->OnClick().First();
  App::Sound()->PlaySe("se_chest_open");
  _animator->SetTrigger("Open");
  co_await WaitForAnimatorTransition(_animator);
  UIExtension::SetActive(_treasureCanvas, false);
}

/// A tap opens all that are left at once.
Task<> RewardPanel::RevealAsync() {
  bool isSkipped = false;
  const Subscription skip = _button->OnClick().Subscribe([&isSkipped] {
    if (!std::exchange(isSkipped, true)) App::Sound()->PlaySe("se_click");
  });
  const auto cells = _cacheRewardViewForMulti.Shown();
  const bool isAnyClosed = std::ranges::any_of(cells, [](auto& cell) { return cell->IsOpenAnimaion(); });
  if (isAnyClosed) UIExtension::Set(_dismiss, E_Localize::TouchToOpen);
  co_await FadeIn(_rewardCanvas, appearSeconds);

  for (auto& cell : cells) {
    if (!cell->IsOpenAnimaion()) continue;
    const int32_t waitMs = cell->IsRare() ? GlobalConfigMaster::GetInt(E_GlobalConfig::GachaOpenTimeRare)
                                          : GlobalConfigMaster::GetInt(E_GlobalConfig::GachaOpenTime);
    cell->GambleOpen().Forget();
    cell->TreasureOpen();
    if (!isSkipped) co_await DelayMs(waitMs, Clock::Real);
  }
  _gachaRoot->SetActive(!_offers.Shown().empty());
  if (isAnyClosed) {
    UIExtension::Set(_dismiss, "");
    co_await Delay(secondsToSee, Clock::Real);
  }
  TellHowToClose();
}

/// What goes by itself asks for no tap: one that came too late would hit what lies beneath.
void RewardPanel::TellHowToClose() { UIExtension::Set(_dismiss, _seconds ? "" : Localize::Get("TouchToClose")); }

Task<Ref<DataShop>> RewardPanel::WaitForChoiceAsync() {
  Completion<Ref<DataShop>> choice;
  _dispose.Add(_button->OnClick().SubscribeOnce(this, [choice] {
    App::Sound()->PlaySe("se_click");
    choice.Set(nullptr);
  }));
  for (auto& offer : _offers.Shown()) {
    _dispose.Add(offer->OnClick().Subscribe(this, [choice, shop = offer->Data()] { choice.Set(shop); }));
  }
  if (_seconds)
    _dispose.Add(Interval(*_seconds, Clock::Real).Subscribe(this, [choice](int64_t) { choice.Set(nullptr); }));
  return choice.Wait();
}

Task<> RewardPanel::WaitForTapAsync() {
  std::vector<Task<>> ends{_button->OnClick().First()};
  if (_seconds) ends.push_back(Delay(*_seconds, Clock::Real));
  if (co_await WhenAny(std::move(ends)) == 0) App::Sound()->PlaySe("se_close");
}

void RewardPanel::OnPointerClick(const PointerEvent& event) {
  const auto gift = LateTaps::FindGift(event.Position, &GetNode());
  if (!gift) return;
  _seconds = 0;  // the tap may have come before the rewards
  TakeNextAsync(gift, event).Forget();
}

Task<> RewardPanel::CloseAsync(bool isFade) {
  _subjectHideStart.Send();
  return HideAsync(isFade);
}

void RewardPanel::OnDestroy() { _dispose.Dispose(); }
