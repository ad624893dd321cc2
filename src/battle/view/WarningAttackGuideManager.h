#pragma once
#include <set>

#include "battle/root/BattlePrefabCache.h"
#include "battle/view/WarningAttackGuides.h"

class GoCharacterBase;

/// Makes the guides that announce attacks, and destroys each when its owner hides it. Where a prefab is missing there
/// is no guide, and the handle is empty.
class WarningAttackGuideManager : public Object {
public:
  explicit WarningAttackGuideManager(Ref<BattlePrefabCache> templateCache) : _templateCache(std::move(templateCache)) {}

  Task<Handle<WarningAttackGuideGround>> SpawnGround(std::string templateName, Vec3 pos, float size);
  Task<Handle<WarningAttackGuideLine>> SpawnLine(Handle<Node> characterTrm, float size, uint32_t layermask,
                                                 int32_t reflectCount, float customAngle, float limitDistance);
  Task<Handle<WarningAttackGuideTrail>> SpawnTrail(Handle<Node> characterTrm, float lifeTime, float size,
                                                   uint32_t layermask, int32_t maxDistance);
  void Clear();
  /// Those that announce a blow within `margin` of this point.
  std::vector<Handle<WarningAttackGuideBase>> Covering(Vec3 point, float margin) const;
  /// While the sign of an attack shows over this one's head. Signs may overlap.
  bool IsAnnouncing(const Node& character) const { return _announcers.contains(&character); }
  void BeginSign(GoCharacterBase& character);
  void EndSign(const Node& character) { _announcers.erase(_announcers.find(&character)); }

private:
  template <class Guide>
  Task<Handle<Guide>> MakeAsync(std::string name);
  /// Tells newcomers once a battle what to do: not at a sign, when there is nothing yet to get away from, but when a
  /// mark lies under their hero. Each sign begins it anew: the one before may have come from somebody who fell since.
  void ExplainAtMark(Handle<GoCharacterBase> announcer);

  Ref<BattlePrefabCache> _templateCache;
  std::vector<Handle<Node>> _caches;
  std::multiset<const Node*> _announcers;
  bool _hasExplained = false;
  Subscription _untilMark;
};
