/*
 * Fills labels that float over nodes of the battlefield and fades their text boxes in and out. A
 * label has to go through InitializeAsync before its box is shown, since that sets the target and
 * the box adjuster which ShowTextBox uses. The manager copies labels from a template, keeps them,
 * and passes Hide and Clear on to those it keeps.
 */
#include "ui/main/hud/TreasureInfoView.h"

#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "engine/ui/InterfaceTweens.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
constexpr float TextBoxFadeSeconds = 0.2f;

Ref<FloatingElement> KeepOver(const Handle<Node>& target, Node& view) {
  auto floating = BattleManager::Instance()->Util()->GenerateFloatingUI(target, &view);
  floating->Floating(false);
  return floating;
}
}  // namespace

Task<> TreasureInfoView::InitializeAsync(Handle<Node> target, Ref<DataHeroSkill> data) {
  UIExtension::Set(_title, data->Name());
  UIExtension::Set(_desc, data->Desc());
  UIExtension::Set(_price, data->Price());
  _textRoot->SetAlpha(0);
  _targetTreasure = target;
  _adjustTextBox.emplace(_textFrame);
  co_await UIExtension::LoadIconAsync(_icon, data);
  _floatingPrice = KeepOver(target, *_iconPriceRoot);
}

void TreasureInfoView::ShowTextBox() {
  // The exchange sets the flag and returns its old value, so a second call while the box is shown
  // doesn't start the fade again.
  if (std::exchange(_flagShow, true)) return;
  // Made at the first showing and reused for later ones.
  if (!_floating) _floating = KeepOver(_targetTreasure, _textRoot->GetNode());
  _adjustTextBox->Auto();
  FadeTo(_textRoot, 1, TextBoxFadeSeconds);
}

void TreasureInfoView::HideTextBox() {
  if (!std::exchange(_flagShow, false)) return;
  FadeTo(_textRoot, 0, TextBoxFadeSeconds);
  _adjustTextBox->Stop();
}

void TreasureInfoView::HideAll() {
  HideTextBox();
  _iconPriceRoot->SetActive(false);
}

Task<Handle<TreasureInfoView>> TreasureInfoViewManager::CreateAsync(Handle<Node> target, Ref<DataHeroSkill> data) {
  auto label = _labelTemplate->CopyTo(*_root)->Get<TreasureInfoView>();
  co_await label->InitializeAsync(target, data);
  label->GetNode().SetActive(true);
  // Kept only once its icon has loaded, so Hide() and Clear() don't reach a label that is still
  // being prepared.
  _caches.push_back(label);
  co_return label;
}

void TreasureInfoViewManager::Hide() {
  for (auto& label : _caches) label->HideTextBox();
}

void TreasureInfoViewManager::Clear() {
  for (auto& label : _caches) label->HideAll();
}

void SanctuaryInfoView::Initialize(Handle<Node> target, int32_t price) {
  UpdatePrice(price);
  _floating = KeepOver(target, GetNode());
}
