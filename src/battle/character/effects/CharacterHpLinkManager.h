#pragma once
#include <vector>

#include "battle/character/status/CharacterStatus.h"

class GoCharacterBase;

/// Hit points that several characters share. Every hit and heal of a member goes here, every gauge shows them, and when
/// none are left the members die one after the other.
class CharacterHpLinker : public Object {
public:
  /// Each member brings this share of its own.
  explicit CharacterHpLinker(float hpRate) : _hpRate(hpRate) {}

  void Link(const Handle<GoCharacterBase>& character);
  CharacterStatus::HpParam GetHpInfo() const;
  /// Its members have all died or left the field.
  bool IsSpent() const;

private:
  /// A figure comes back with another status.
  struct Member {
    Handle<GoCharacterBase> Character;
    Handle<CharacterStatus> Status;
    bool IsAlive() const;
    void Kill() const;
  };

  void Damaged(const Member& member, int64_t damage);
  bool TryLastStand(const Member& member);
  void Heal(int64_t amount);
  void TellMembers() const;
  Task<> DieProcessAsync(Member first);

  int64_t _currentHp = 0, _maxHp = 0;
  float _hpRate;
  List<Member> _characters;
  List<int32_t> _lastHash;  // the heroes that have had their last stand
};

/// The shared hit points of one battle, by their keys.
class CharacterHpLinkManager : public Object {
public:
  /// The rate counts only for a new one, which takes the place of one that is spent.
  Ref<CharacterHpLinker> GetLinker(const std::string& key, float rate);
  void AddLink(const std::string& key, const Handle<GoCharacterBase>& character, float rate) {
    GetLinker(key, rate)->Link(character);
  }

private:
  Map<std::string, Ref<CharacterHpLinker>> _linkers;
};
