#pragma once
#include <string>
#include <utility>

#include "domain/data/skill/DataHeroSkill.h"
#include "engine/core/Subject.h"
#include "master/define/SkillEnums.h"

class DataCharacterHero;
class GoCharacterHero;
class Node;
class UserStatisticsModel;

/// Carries out one passive skill. `Apply` makes it act on a hero and `Release` undoes all that. The kinds are written
/// on `PassiveKind`.
///
/// One that is made for an estimate of combat power has hero data but no hero, and is never applied.
class HeroSkillApplyHandler : public Object {
public:
  /// The initialised handler of a skill; null for a type that has none. Takes a hero, or else its data.
  static Ref<HeroSkillApplyHandler> Generate(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill,
                                             Ref<DataCharacterHero> dataHero);

  const Ref<DataHeroSkill>& Data() const { return _data; }
  const Ref<DataCharacterHero>& DataHero() const { return _dataHero; }

  virtual void Initialize(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill, Ref<DataCharacterHero> dataHero);
  /// `isFirstApply`: the skill joins during play, not with the hero's set-up.
  virtual void Apply(Handle<GoCharacterHero> hero, bool isFirstApply);
  virtual void Release();
  /// What a skill that counts has counted in this game; null for the others.
  virtual Ref<UserStatisticsModel> GetUserStatisticsModel() const { return nullptr; }

  // Whether it acts beside a later skill of the same row or type. Where not, the higher value stays, on a tie the old.
  virtual bool IsOverlapSameId() const { return true; }
  virtual bool IsOverlapSameType() const { return true; }
  virtual int32_t CompareValue() const { return _data->Level(); }

  // The estimate: damage a second, weighted.
  virtual int64_t GetBattleRate() const;
  virtual E_HeroAttackType GetDamageType() const { return E_HeroAttackType::Skill; }
  virtual float GetCooltimeForBattleRate() const;  ///< Seconds between uses.
  virtual float GetUsageWeight() const;
  virtual float GetDamageRate() const;

  /// Whether a battle runs and the skill has firings left.
  virtual bool CanActive() const;
  void AddActiveCount() { ++_currentActiveCount; }
  /// A league opponent is that of its own side.
  bool IsMainHero() const;

  /// Starts a beat at which the skill becomes ready again, whenever it has fired in between; 0 for always ready.
  void SetCooltimeChecker(int32_t milliseconds);
  bool IsCooltimeReady() const { return !_disposeCooltimeTimer.IsActive() || _isCooltimeReady; }
  void ResetCooltime() { _isCooltimeReady = false; }
  // Seconds, less what the skill's properties take off.
  float GetTriggerCooltimeByHero(float seconds) const;
  /// Only what lies above the active time shrinks.
  float GetResultCooltimeByHero(float seconds, float activeSeconds) const;
  float GetDashCooltime() const;
  /// Two times in seconds from one number: 1234 is 1.2 and 3.4.
  static std::pair<float, float> GetParamToTimeTwo(int32_t param);

  // A name that is empty or has no row applies nothing.
  void ApplyTimeEffect(const std::string& name);
  static void StaticApplyTimeEffect(const std::string& name, Handle<GoCharacterHero> hero,
                                    const Ref<DataHeroSkill>& data);

  /// Shows an effect at the hero's feet until the release; one of this name that is there already is taken over.
  Task<> AttachEffectAsync(std::string effectName);

protected:
  /// Subscribes until the release, or until the hero or the handler has gone. Takes streams, filters and timers.
  template <class Stream, class Handler>
  Link Listen(const Stream& stream, Handler handler) {
    Link link = stream.Subscribe(HeroObject(), std::move(handler));
    _listening.Add(link);
    return link;
  }

  Handle<GoCharacterHero> _hero;
  Handle<Node> _attachEffect;
  int32_t _currentActiveCount = 0;
  bool _isCooltimeReady = true;

private:
  const Object* HeroObject() const;

  Ref<DataHeroSkill> _data;
  Ref<DataCharacterHero> _dataHero;
  Subscription _disposeCooltimeTimer;
  Subscriptions _listening;
  bool _isReleased = false;
};
