/*
 * Draws a button for each skill in the battle's row and passes touches back to that row. Follow
 * subscribes to the row, and each change destroys all buttons and builds them anew from the
 * template. A button loads its icons once, then reads cool-down, mana and bless state from the
 * hero in every Update. The manager itself only reacts to mana heals, with a short flash over the
 * bar.
 */
#include "ui/main/controls/ActiveSkillButtonManager.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/PointerHandler.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> ActiveSkillButtonView::InitializeAsync(Handle<GoCharacterHero> hero, Ref<DataHeroActiveSkill> skill) {
  _hero = hero;
  _data = skill;
  UIExtension::LoadIcon(_icon, skill);
  // The level shown depends on the hero's equipment, so the card is built again after each change.
  _dispose = hero->DataHero()->OnEquipChange().Subscribe(this, [this](auto...) { return ShowMainSkillAsync(); });
  return ShowMainSkillAsync();
}

Task<> ActiveSkillButtonView::ShowMainSkillAsync() {
  int32_t id = _data->IdForMainSKill();
  auto owned = New<UserMainSkillUseCase>()->GetModel(id);
  // The hero's extra levels count only for a skill that the player owns at level 1 or higher.
  if (owned && owned->Level() > 0) owned->AddLevelByHeroSkill(_hero->DataHero()->GetMainSkillLevelByHeroSkill(id));
  Ref<DataMainSkill> card = owned ? owned->Data() : New<DataMainSkill>(id, 0, 0);
  if (!card->Master()) co_return;
  co_await _skillView->InitializeAsync(card);
  _skillView->HideSlotMark();
}

void ActiveSkillButtonView::Update() {
  // Update may run before InitializeAsync has set the hero, or while no cool-down is kept for this
  // skill.
  if (!_hero || !_hero->Cootime()->Get(_data->Id())) return;
  const CooltimeManager& cooltimes = *_hero->Cootime();
  const CharacterStatusHero& status = *_hero->StatusHero();
  int32_t id = _data->Id();
  bool isReady = cooltimes.IsSkillReady(id);

  // The fill shrinks as the skill recovers: a rate of 0.25 leaves 0.75 covered.
  _fill->SetFillAmount(isReady ? 0 : 1 - cooltimes.GetRate(id));
  _root->SetAlpha(isReady && status.IsMana(_data) ? 1 : 0.5f);
  _blessRoot->SetActive(status.IsBlessSkill(_data));

  // Text is set only when the shown tenth changes, not every frame. With 2.34 seconds left this
  // gives 23, shown as 2.3, and stays until it turns 22.
  int32_t tenths = isReady ? -1 : RoundEven(cooltimes.GetRemainTime(id) * 10);
  if (tenths == std::exchange(_shownTenths, tenths)) return;
  _cooltime->SetText(isReady ? "" : Format("{0:N1}", float(tenths) / 10));
}

void ActiveSkillButtonManager::Follow(Handle<ActiveSkillRow> row) {
  _row = row;
  _following = row->OnChanged().Subscribe(this, [this] { Rebuild(); });
  Rebuild();
}

void ActiveSkillButtonManager::Rebuild() {
  // The list is emptied before the nodes are destroyed, so Buttons() doesn't hand out old ones.
  for (auto& button : std::exchange(_caches, {})) button->GetNode().Destroy();
  int32_t count = _row->Hero() ? _row->Skills().Count() : 0;
  _manaRoot->SetActive(count > 0);
  if (count == 0) return;

  _manaHealMark->GetNode().SetActive(false);
  _manaHeals = _row->Hero()->StatusHero()->OnManaHeal().Subscribe(this, [this](float) { FlashManaHeal(); });

  constexpr int32_t fullRow = 5, longRow = 7;
  _layoutGroup->SetSpacing(count < fullRow ? 50 : 0);
  // Up to 5 skills keep full size, 6 get 0.85 and 7 get 0.7. From 8 on the row's width decides: 5
  // / 8 = 0.625.
  _layoutGroup->GetNode().SetLocalScale(count > longRow ? float(fullRow) / float(count)  // as large as the row takes
                                                        : 1 - 0.15f * float(std::max(0, count - fullRow)));
  for (auto& skill : _row->Skills()) AddButton(skill);
}

void ActiveSkillButtonManager::AddButton(const Ref<DataHeroActiveSkill>& skill) {
  auto button = _buttonTemplate->GetNode().CopyTo(_layoutGroup->GetNode())->Get<ActiveSkillButtonView>();
  _caches.push_back(button);
  button->InitializeAsync(_row->Hero(), skill).Forget();
  button->GetNode().SetActive(true);
  // A locked skill returns before the touches are wired, so pressing it never reaches the row.
  if (_row->IsLock(*skill)) return button->Lock();

  // Sliding off a held button counts as letting go.
  EventTriggerHandler& touches = *button->EventHandler();
  auto lift = [row = _row, skill](const PointerEvent&) { row->Lift(skill); };
  touches.OnEventDown().Subscribe(this, [row = _row, skill](const PointerEvent&) { row->Press(skill); });
  touches.OnEventUp().Subscribe(this, lift);
  touches.OnEventExit().Subscribe(this, lift);
}

void ActiveSkillButtonManager::FlashManaHeal() {
  // An earlier flash still running would fade the mark, and hide it, in the middle of the new one.
  Tween::KillAll(_manaHealMark.get());
  Tween::KillAll(_manaHealEffect.get());
  _manaHealMark->SetColor(Palette::White);
  _manaHealMark->GetNode().SetActive(true);
  _manaHealEffect->SetGlow(Palette::Mana, 1);

  // The mark stays for half a second, then fades for one. The real clock keeps this independent of
  // the battle's speed.
  FadeTo(_manaHealMark, 0, 1).Wait(0.5f).On(Clock::Real).OnEnd([mark = _manaHealMark] {
    mark->GetNode().SetActive(false);
  });
  Tween(_manaHealEffect.get(), 1, [glow = _manaHealEffect](float t) {
    glow->SetGlow(Palette::Mana, 1 - t);
  }).On(Clock::Real);
}
