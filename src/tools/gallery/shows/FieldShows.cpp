/*
 * Stages one battlefield picture from a prefab field, with a following camera, warning guides on
 * the ground, and gauges and damage texts over named nodes. The session is opened on stage
 * parameters before the field is built and closed once everything is spawned. The overlay takes
 * the camera and the prefab cache, so both exist before it is initialized, and the guides draw on
 * the same cache. Time is stopped at the very end, which holds the texts in mid-flight.
 */
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/IBattleScreen.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "engine/core/Time.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"

namespace {
Ref<DataCharacterEnemy> FirstEnemyOfGrade(E_EnemyGrade grade) {
  for (auto& row : EnemyMaster::GetList()) {
    // The grade is asked of the built data, so an object is made for each row until one matches,
    // and the first in table order wins. The callers pass the result on unchecked, so the table
    // needs both a Normal and a Boss row.
    if (auto enemy = New<DataCharacterEnemy>(row, 24); enemy->Grade() == grade) return enemy;
  }
  return nullptr;
}

void ShowGauges(FieldOverlay& overlay, Node& field) {
  auto goblin = FirstEnemyOfGrade(E_EnemyGrade::Normal);
  overlay.SpawnEnemyHp({goblin, field.Find("left"), 0.4f});
  auto shielded = overlay.SpawnEnemyHp({goblin, field.Find("right"), 1});
  overlay.SpawnSheildHp(shielded->GetNode(), false)->UpdateGauge(0.6f);

  auto boss = overlay.SpawnEnemyHp({FirstEnemyOfGrade(E_EnemyGrade::Boss), field.Find("boss"), 0.79f});
  boss->UpdateGauge(0.74f, 1'284'900);
  // The cast is to a reference, so it throws if the bar spawned for the boss is of another class,
  // rather than giving null.
  dynamic_cast<EnemyBossHpBar&>(*boss).ShowRage(0.86f, 4);

  auto hero = overlay.SpawnHeroHp({goblin, field.Find("hero"), 1});
  hero->UpdateGauge(0.8f, 8'400);
  hero->Get<HeroHpBar>()->GetSubBar()->SetSubGauge(0.6f);
  overlay.SpawnFieldTextView(field.Find("drop"), Localize::Get("RecoveryMana"));
}

void ShowNumbers(BattleDamageTextManager& texts, Node& field) {
  using enum BattleDamageTextManager::TextType;
  // This already takes one Up off the node's position. The two hero texts subtract it again and so
  // start two below their node, the others one.
  auto at = [&](const char* id) { return field.Find(id)->Position() - Up; };
  for (auto type : {Damage, SkillDamage, Damage, Critical, Damage}) texts.Spawn(type, at("boss"), "1284");
  texts.Spawn(SuperCritical, at("left"), "99400");
  texts.Spawn(Evasion, at("right"), Localize::Get("MissText"));
  texts.Spawn(PlayerDamage, at("hero") - Up, "312");
  texts.Spawn(Heal, at("hero") - Up, "+120");
}
}  // namespace

void AddFieldShows(Gallery& gallery) {
  gallery.Add("FieldOverlay", [](Driver& game) {
    auto param = New<SceneParam>();
    game.Await(param->InitializeNormalStageAsync(1, 1));
    auto session = New<PlaySession>();
    session->Open(param);

    auto field = Prefab::Load("Prefab/Gallery/Skirmish")->CopyTo(Scenes::Active()->Top());
    auto camera = field->GetBelow<BattleCamera>();
    camera->Initialize(10);
    camera->Follow(field);
    game.Wait(2);

    auto prefabs = New<BattlePrefabCache>(*field);
    auto overlay = field->GetBelow<FieldOverlay>();
    game.Await(overlay->InitializeAsync(camera->Camera(), prefabs, New<IBattleScreen>()));
    auto guides = New<WarningAttackGuideManager>(prefabs);
    game.Await(guides->SpawnGround("GroundWarning", {-2.5f, 0, -5}, 4));
    game.Await(guides->SpawnLine(field->Find("right"), 0.4f, Layers::Mask({"Wall"}), 0, 0, 0));
    game.Await(guides->SpawnTrail(field->Find("left"), 0.3f, 1, 0, 500));
    ShowGauges(*overlay, *field);
    ShowNumbers(*overlay->DamageTextManager(), *field);
    session->Close();
    // The texts need this quarter of a second to get under way, as nothing scaled by time moves
    // after the next line.
    game.Wait(0.25);
    Time::SetScale(0);
  });
}
