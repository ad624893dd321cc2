/*
 * Holds what the player owns: Awake loads it, fallen monsters and Pay change it, and Save writes
 * it as one record and sends its JSON.
 */
#include "sample/saves/Belongings.h"

#include "engine/data/Json.h"
#include "sample/battle/Campaign.h"
#include "sample/saves/BelongingsSaveData.h"

namespace {
Handle<Belongings> current;
}

Belongings& Belongings::Current() { return *current; }

void Belongings::Awake() {
  // Set and loaded here, since others such as PurseView ask for Current in their Start.
  current = this;
  auto saved = BelongingsSaveData::Load();
  Coins.Set(saved->Coins);
  Gems.Set(saved->Gems);
  BladeLevel.Set(saved->BladeLevel);
  IsBladeWorn.Set(saved->IsBladeWorn);
}

void Belongings::Start() {
  Campaign::Current().OnMonsterFall().Subscribe(this, [this] {
    Coins.Set(Coins + _coinsForMonster);
    // _fallen isn't part of the saved record, so the count towards a gem begins at 0 each time.
    if (++_fallen % _monstersForGem == 0) Gems.Set(Gems + 1);
  });
}

bool Belongings::Pay(int64_t coins) {
  if (Coins < coins) return false;
  Coins.Set(Coins - coins);
  return true;
}

void Belongings::Save() const {
  auto saved = New<BelongingsSaveData>();
  saved->Coins = Coins;
  saved->Gems = Gems;
  saved->BladeLevel = BladeLevel;
  saved->IsBladeWorn = IsBladeWorn;
  saved->Save();
  _subjectSave.Send(Json::Write(*saved));
}
