/*
 * Puts numbers and words over hits and keeps them readable in a crowd. Each Spawn ends in Show,
 * which drops the text, adds it to a number already on the screen, or rents a view and finds room
 * for it. SpawnQueue holds texts back by source, and a timer lets one of each source through per
 * tick. _shown ties this together: joining and placing both search it, and an entry leaves when
 * its view completes. InitializeAsync comes first, as it makes the pool, loads the templates and
 * starts the timer.
 */
#include "battle/view/overlay/BattleDamageTextManager.h"

#include "base/device/OptionSaveData.h"
#include "base/scene/SimplePool.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/view/overlay/GoDamageText.h"
#include "battle/view/overlay/ScreenArea.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"

namespace {
constexpr double SecondsToGrow = 0.4;  // before a number fades
constexpr float Rise = 90;             // of a text, by its clip

/// Whether one number may tell of both: what the player's side has dealt, or what it has taken.
bool AreSummable(BattleDamageTextManager::TextType one, BattleDamageTextManager::TextType other) {
  using enum BattleDamageTextManager::TextType;
  auto isDealt = [](auto type) {
    return type == Damage || type == Critical || type == SuperCritical || type == SkillDamage ||
           type == CriticalSkill || type == SuperCriticalSkill;
  };
  auto isTaken = [](auto type) { return type == PlayerDamage || type == PlayerDamageCritical; };
  // Damage goes with CriticalSkill, for example, while Heal, Evasion and the other types outside
  // both groups go only with their own.
  return one == other || (isDealt(one) && isDealt(other)) || (isTaken(one) && isTaken(other));
}

/// Of a hit, in sizes of its text: the nearest first, and rather above than below.
std::vector<Vec2> PlacesAround() {
  std::vector<Vec2> places;
  for (int32_t row = -2; row <= 5; ++row) {
    // Columns lie 0.6 of a width apart, closer than a text is wide, so a text can slip into a
    // narrow gap.
    for (int32_t column = -5; column <= 5; ++column) places.push_back({float(column) * 0.6f, row});
  }
  // A text counts as 2.5 times as wide as it is high, and the way down counts double. One row up
  // costs 1, one column aside 1.5 and one row down 2, so they are tried in that order after the
  // hit itself, which costs 0. Ties keep the order of the loops, left before right.
  std::ranges::stable_sort(places, std::less(), [](Vec2 place) {
    constexpr float widthOfHeight = 2.5f, below = 2;
    return glm::length(Vec2(place.x * widthOfHeight, place.y < 0 ? place.y * below : place.y));
  });
  return places;
}
}  // namespace

BattleDamageTextManager::BattleDamageTextManager(Handle<Node> root, Handle<Node> root2, Handle<Camera> worldCamera,
                                                 Ref<IBattleScreen> screen)
    : _root(root), _root2(root2), _worldCamera(worldCamera), _screen(std::move(screen)) {}

BattleDamageTextManager::~BattleDamageTextManager() = default;

Task<> BattleDamageTextManager::InitializeAsync(Ref<BattlePrefabCache> prefabs) {
  using enum TextType;
  static constexpr std::pair<TextType, const char*> paths[]{{Damage, "UI/DamageText"},
                                                            {Critical, "UI/DamageTextCritical"},
                                                            {SuperCritical, "UI/DamageTextSuperCritical"},
                                                            {SkillDamage, "UI/DamageTextSkill"},
                                                            {Heal, "UI/HealText"},
                                                            {Evasion, "UI/MissText"},
                                                            {RecoveryMana, "UI/ManaText"},
                                                            {PlayerDamage, "UI/DamageTextPlayer"},
                                                            {RecoveryHp, "UI/RecoveryText"},
                                                            {PlayerDamageCritical, "UI/DamageTextPlayerCritical"},
                                                            {CriticalSkill, "UI/DamageTextCriticalSkill"},
                                                            {SuperCriticalSkill, "UI/DamageTextSuperCriticalSkill"}};
  // Made before the first wait: as soon as one template is there, Show may rent from the pool
  // while the others still load.
  _pool = New<SimplePool>(false);
  for (auto [type, path] : paths) _dicTemplate[size_t(type)] = co_await prefabs->GetOrLoadAsync(path);
  // Starts after the last template, so queued texts wait until all have been loaded. It ends
  // itself once the root is gone.
  _ticks = Interval(0.05f).Subscribe(this, [this](int64_t) { _root ? SpawnOneOfEachQueue() : _ticks.Dispose(); });
}

void BattleDamageTextManager::Spawn(Vec3 position, int64_t damage, bool isCrtical, bool isSuperCritical) {
  using enum TextType;
  // The super critical flag is tested first and decides whatever the other one says.
  Spawn(isSuperCritical ? SuperCritical : isCrtical ? Critical : Damage, position, damage);
}

void BattleDamageTextManager::Spawn(TextType textType, Vec3 position, int64_t damage) {
  Show(textType, position, std::to_string(damage), damage);
}

void BattleDamageTextManager::Spawn(TextType textType, Vec3 position, std::string text) {
  // With a damage of 0 a ready text never adds to a number, nor a number to it. Of these, only a
  // miss can join another.
  Show(textType, position, std::move(text), 0);
}

void BattleDamageTextManager::Show(TextType textType, Vec3 position, std::string text, int64_t damage) {
  auto& prefab = _dicTemplate[size_t(textType)];
  if (!prefab || _screen->IsCovered() || OptionSaveData::Instance()->HideDamage) return;

  Vec3 point = _worldCamera->WorldToScreen(position);
  // Asked before a node is rented, since a hit that joins needs none.
  if ((damage > 0 || textType == TextType::Evasion) && JoinsAnother(textType, Vec2(point), damage)) return;

  auto node = _pool->Rent(&prefab->Template());
  node->SetParent(&RootOf(textType), false);
  node->SetLocalScale(1);
  node->SetPosition(point);
  node->SetAsLastSibling();

  auto view = node->Get<GoDamageText>();
  view->Initailze(std::move(text), textType == TextType::RecoveryMana || textType == TextType::Evasion);
  // Needs the text and the position set above, because it measures the view's area. It must also
  // run before the view enters _shown, or the text would avoid itself.
  FindRoom(*view);
  // Keeps the point of the hit and not the place the text was moved to, so that later hits are
  // compared with hits.
  _shown.push_back({Time::Now(Clock::Game), Vec2(point), textType, view, damage});
  view->OnComplete().SubscribeOnce(this, [this, node, view] {
    // Leaves the list before the node goes back, as the pool may rent the same view out again for
    // another text.
    std::erase_if(_shown, [&](const Shown& other) { return other.View == view; });
    _pool->Return(node);
  });
  // Comes last, so the view wakes with its text, place and listener ready.
  node->SetActive(true);
}

Node& BattleDamageTextManager::RootOf(TextType type) const {
  bool isSuper = type == TextType::SuperCritical || type == TextType::SuperCriticalSkill;
  // Only super criticals move to the second root, and only where there is one and the setting is
  // 1.
  bool standsApart = isSuper && _root2 && GlobalConfigMaster::GetInt(E_GlobalConfig::SuperCriticalTextUI) == 1;
  return standsApart ? *_root2 : *_root;
}

/// In a crowd a hit adds to the number of its kind that has just shown up beside it, and in a thick one to any that
/// it may be added to: a heap of numbers would hide the fight, and nobody could read one of them. One miss says as much
/// as several.
bool BattleDamageTextManager::JoinsAnother(TextType type, Vec2 point, int64_t damage) {
  constexpr int32_t crowd = 3, thickCrowd = 4;
  const float reach = 200 * _root->WorldScale().x;
  const double growsSince = Time::Now(Clock::Game) - SecondsToGrow;
  int32_t neighbours = 0;
  Shown *latest = nullptr, *latestKin = nullptr;
  for (auto& other : _shown) {
    if (glm::distance(other.Hit, point) > reach) continue;
    // Every text in reach makes the crowd, even one that is fading or of a kind that can't be
    // joined.
    ++neighbours;
    // A number past its time to grow is left alone. Its start isn't renewed by a hit, so no number
    // goes on growing through a long fight.
    if (other.Since < growsSince || !AreSummable(other.Type, type) || (other.Damage > 0) != (damage > 0)) continue;
    // New texts are added at the end of _shown, so the last match is the youngest.
    latestKin = &other;
    if (other.Type == type) latest = &other;
  }
  // With three neighbours a hit joins only its own type. With four, a plain 30 that finds no plain
  // number may join a critical 120, which then reads 150 and keeps its look.
  if (!latest && neighbours >= thickCrowd) latest = latestKin;
  if (neighbours < crowd || !latest) return false;
  latest->Damage += damage;
  if (damage > 0) latest->View->Rewrite(std::to_string(latest->Damage));
  return true;
}

/// Moves a new text to the nearest place where it covers no other, and never comes over a hero. Where there is none, it
/// covers as few as can be.
void BattleDamageTextManager::FindRoom(GoDamageText& view) const {
  static const std::vector<Vec2> places = PlacesAround();
  constexpr ptrdiff_t weight = 1000;  // of what has to stay clear: more than of all texts
  const Vec2 rise{0, Rise * _root->WorldScale().y};
  const Rect area = view.Area();
  ptrdiff_t fewest = PTRDIFF_MAX;
  Vec2 best{0, 0};
  for (Vec2 place : places) {
    // Against the parts to keep clear, the whole rise of the text counts; against other texts,
    // only the place where it starts.
    const Rect there{area.Min + place * area.Size, area.Size}, way{there.Min, there.Size + rise};
    // Covering two texts costs 2 and touching one part that must stay clear costs 1000, so a text
    // rather lies on others.
    const ptrdiff_t covered =
        weight * std::ranges::count_if(_clear, [&](auto& part) { return ScreenArea::Overlap(way, part); }) +
        std::ranges::count_if(_shown, [&](auto& other) { return ScreenArea::Overlap(there, other.View->Area()); });
    // On a tie the earlier place stays, which is the nearer one. For the same reason the first
    // free place ends the search.
    if (covered >= fewest) continue;
    fewest = covered;
    best = place * area.Size;
    if (covered == 0) break;
  }
  view.StandAside(best);
}

void BattleDamageTextManager::SpawnQueue(int32_t hash, TextType textType, Vec3 position, std::string format,
                                         int64_t amount) {
  constexpr size_t crowd = 4;
  if (_screen->IsCovered()) return;
  auto source = std::ranges::find(_queue, hash, &Source::Hash);
  auto& texts = (source == _queue.end() ? _queue.emplace_back(hash) : *source).Texts;
  auto kin = std::ranges::find(texts, textType, &Waiting::Type);
  // With four texts waiting, a heal of 20 adds to the oldest waiting heal of 50, which becomes 70
  // and keeps its own position and format. A type that isn't waiting yet is still appended, so a
  // queue can grow past four.
  if (texts.size() >= crowd && kin != texts.end()) {
    kin->Amount += amount;
  } else {
    texts.push_back({textType, position, std::move(format), amount});
  }
}

void BattleDamageTextManager::SpawnOneOfEachQueue() {
  for (auto& source : _queue) {
    // A source in the queue has at least one text, since SpawnQueue fills a new one at once and
    // the sweep below removes those that ran empty. At a tick of 0.05 seconds, five waiting texts
    // take about a quarter of a second.
    Waiting oldest = std::move(source.Texts.front());
    source.Texts.pop_front();
    // The text has left its queue by now, so one that fails isn't tried again at the next tick. It
    // goes out as ready text, and its amount no longer joins a number on the screen.
    Guard([&] { Spawn(oldest.Type, oldest.Position, Localize::WithArgs(oldest.Format, oldest.Amount)); });
  }
  std::erase_if(_queue, [](const Source& source) { return source.Texts.empty(); });
}
