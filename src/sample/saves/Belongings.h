#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

/// What the player owns in the sample world. It is saved when the app pauses or ends, and by whoever has sold
/// something.
class Belongings : public Component {
public:
  static Belongings& Current();

  Reactive<int64_t> Coins, Gems;
  Reactive<int32_t> BladeLevel;
  Reactive<bool> IsBladeWorn;

  /// False where there is too little, and nothing is taken.
  [[nodiscard]] bool Pay(int64_t coins);
  void Save() const;
  /// What was saved, as JSON.
  Observable<std::string>& OnSave() { return _subjectSave; }

protected:
  void Awake() override;
  void Start() override;
  void OnPause(bool paused) override {
    if (paused) Save();
  }
  void OnDisable() override { Save(); }

private:
  int32_t _coinsForMonster = 125;
  int32_t _monstersForGem = 8;
  FIELDS(_coinsForMonster, _monstersForGem)

private:
  int32_t _fallen = 0;
  Subject<std::string> _subjectSave;
};
