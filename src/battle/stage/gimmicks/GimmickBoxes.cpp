/*
 * Runs two boxes that react to contacts: a chest that rewards the player's team for touching it,
 * and a crate that missiles break. The chest drops its contact subscription as it opens, then
 * gives coins or healing and plays its clip. The crate filters each contact by missile, team and
 * time since the last hit, swaps its model per hit, and at zero may fire a script of its own
 * before its node goes. Both finish in tasks that nobody awaits, so their state is changed before
 * the first wait.
 */
#include "battle/stage/gimmicks/GimmickBoxes.h"

#include "base/sound/SoundExtension.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/drops/GoDropItem.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"

Task<> GoGimmickRandomBox::InitializeAsync(Handle<GimmickCreatorRandomBox> settings) {
  _collisionEventHandler = GetNode().Add<CollisionEventHandler>();
  // Type and value are copied into the callback, so a later touch doesn't read the settings again.
  // The subscription is kept because OpenAsync ends it.
  _disposable = _collisionEventHandler->OnEnterTrigger().Subscribe(
      [this, type = settings->RewardType, value = settings->RewardValue](Collider& other) {
        if (TeamOf(other) == E_Team::Player) OpenAsync(type, value).Forget();
      });
  co_return;
}

// Activates the contact handler after the appearing clip has been awaited, so InitializeAsync must
// have added that handler before.
Task<> GoGimmickRandomBox::ShowAnimationAsync() {
  GetNode().SetActive(true);
  co_await _player->PlayAsync();
  _collisionEventHandler->Activate();
}

Task<> GoGimmickRandomBox::OpenAsync(GimmickCreatorRandomBox::E_RewardType rewardType, int32_t rewardValue) {
  // Flags and subscription change before the first wait; otherwise another touch during the
  // opening clip could pay the reward again.
  _isOpened = _isAnimationPlaying = true;
  _disposable.Dispose();
  _subjectOpen.Send();
  SoundExtension::PlayBattleSe("se_chest_open");

  // The cast relies on Soul and Heal standing first in the enum. A kind put before them would
  // change what is drawn.
  if (rewardType == E_BoxRewardType::Random) rewardType = E_BoxRewardType(Random::Shared().Range(0, 2));
  if (rewardType == E_BoxRewardType::Soul) {
    // The value is a multiple of the world's base coin: 10 at a base of 3 pays 30.
    DropCoins(rewardValue * BattleManager::Instance()->DataWorld()->BaseCoin());
  } else if (auto hero = BattleManager::PlayersHero()) {
    // The setting is in thousandths, so 300 heals at a rate of 0.3. Without a hero nothing is
    // given, but the box opens all the same.
    hero->HealByRate(float(GlobalConfigMaster::GetInt(E_GlobalConfig::HealKit)) * 0.001f);
  }
  co_await _boxAnimation->PlayAsync();
  _boxAnimation->GetNode().Parent()->SetActive(false);
  _isAnimationPlaying = false;
}

void GoGimmickRandomBox::DropCoins(int32_t value) {
  BattleManager::Instance()->AddCoin(value, 0);  // before they have flown: the player may leave meanwhile
  // Five coins fly however large the sum is, as the whole of it has been credited above.
  for (int32_t i = 0; i < 5; ++i) {
    auto coin = BattleManager::Instance()->FieldDrop()->DropCoin(GetNode().Position(), true);
    if (coin) coin->MoveToPlayerAsync().Forget();
  }
}

Task<> GoGimmickFragileBox::InitializeAsync(Handle<GimmickCreatorFragileBox> settings) {
  _settings = std::move(settings);
  SetActiveBox(_hp = 2);
  if (auto contacts = Get<CollisionEventHandler>()) {
    contacts->OnEnterTrigger().Subscribe(this, [this](Collider& other) {
      if (IsHitBy(other)) TakeHit();
    });
  }
  co_return;
}

// Picks the model by hits left, clamped to the list. With two models, 2 and 1 both show the last
// and 0 shows the first. An empty list is fine, since the loop that clamps never runs.
void GoGimmickFragileBox::SetActiveBox(int32_t hp) {
  auto count = int32_t(_boxModels.size());
  for (int32_t i = 0; i < count; ++i) _boxModels[i]->SetActive(i == std::clamp(hp, 0, count - 1));
}

// Counts battle time since the last accepted hit, or since creation before the first, so a new
// crate also waits out its ignore time.
void GoGimmickFragileBox::Update() { _curCollisionIgnoreTime += BattleTime::DeltaTime(); }

// Neutral missiles never count, and a crate set to a team yields to that team's missiles alone.
// The test of `_hp` keeps further hits out while BreakAsync is still waiting for its shot.
bool GoGimmickFragileBox::IsHitBy(const Collider& other) const {
  auto missile = other.Get<GoMissileBase>();
  if (_hp < 1 || !missile || missile->MyTeam() == E_Team::Neutral) return false;
  if (_settings->DamageTeam != E_Team::Neutral && _settings->DamageTeam != missile->MyTeam()) return false;
  return _curCollisionIgnoreTime >= _settings->CollisionIgnoreTime;
}

void GoGimmickFragileBox::TakeHit() {
  // Restarted by accepted hits only; a missile that comes too early doesn't prolong the wait.
  _curCollisionIgnoreTime = 0;
  if (auto& overlay = BattleManager::Instance()->Overlay()) {
    overlay->DamageTextManager()->Spawn(GetNode().Position() + Up, 1, false, false);
  }
  SetActiveBox(--_hp);
  if (_hp < 1) BreakAsync().Forget();
}

// Marks the state invisible before anything is awaited, then shoots if a script is set. The node
// goes last, because the damage names it as its source and the shot is awaited first.
Task<> GoGimmickFragileBox::BreakAsync() {
  StateRawData->IsVisible = false;
  auto util = BattleManager::Instance()->Util();
  Vec3 middle = GetNode().Position() + Up;
  util->CreateEffectAsync("fx_splinters", middle, 2).Forget();
  if (!_settings->DestroyMissileScriptId.empty()) {
    constexpr int32_t thousandthsOfHp = 100;
    // The base is 100 thousandths of HP, a tenth, and the rate is in thousandths too: 1000 gives a
    // factor of 1, 500 one of 0.5.
    auto damage =
        New<DamageParameter>(E_DamageType::Trap, thousandthsOfHp, &GetNode(), float(_settings->DamageRate) * 0.001f,
                             DamageParameter::DamageCalculateType::PercentHp);
    auto shooter = util->CreateMissileShooter(_settings->MissileTeam, nullptr);
    co_await shooter->ShootAsync(middle, ConstExtension::ConvertWorldVector(_settings->Direction),
                                 New<DataMissileScript>(_settings->DestroyMissileScriptId), damage);
  }
  GetNode().Destroy();
}
