/*
 * Keeps a list of the characters inside an area and tells subscribers when one enters or leaves,
 * and at intervals who is there. Contacts fill and empty the list through `Admit` and the exit
 * handler, while `CountTime` sends the repeats and ends the field when its life is over. `Release`
 * stops all of this and sends the exits still due.
 */
#include "battle/stage/gimmicks/GoGimmickAreaField.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleTime.h"
#include "engine/core/FrameLoop.h"
#include "master/define/CharacterEnums.h"

Task<> GoGimmickAreaField::InitializeAsync(E_Team applyTeam, float lifetime, float repeatTime) {
  _applyTeam = applyTeam;
  _age = _sinceRepeat = 0;
  _disposables.Dispose();
  auto contacts = GetNode().Ensure<CollisionEventHandler>();
  _disposables.Add(contacts->OnEnterTrigger().Subscribe([this](Collider& other) {
    if (auto character = Admit(other)) _subjectEnter.Send(character);
  }));
  // Lists one who was inactive on entering; no enter event is sent.
  _disposables.Add(contacts->OnStay().Subscribe([this](Collider& other) { Admit(other); }));
  _disposables.Add(contacts->OnExit().Subscribe([this](Collider& other) {
    // Somebody hidden inside must still get the exit, so activity isn't asked here. Being listed
    // is enough.
    auto character = LeaverOf(other);
    if (character && _applyCharacters.Remove(character)) _subjectExit.Send(character);
  }));
  _disposables.Add(EveryFrame().Subscribe([=, this] { CountTime(lifetime, repeatTime); }));
  co_return;
}

Handle<GoCharacterBase> GoGimmickAreaField::Considered(const Collider& other) const {
  return _applyTeam == E_Team::Neutral || TeamOf(other) == _applyTeam ? CharacterOf(other) : nullptr;
}

Handle<GoCharacterBase> GoGimmickAreaField::Admit(const Collider& other) {
  auto character = Considered(other);
  if (!character || _applyCharacters.Contains(character)) return nullptr;
  _applyCharacters.Add(character);
  return character;
}

void GoGimmickAreaField::CountTime(float lifetime, float repeatTime) {
  float delta = BattleTime::GetDeltaTime(_applyTeam);
  // With a lifetime of 3 and a repeat of 1, the first repeat comes after about a second, not at
  // once. Exits go out before the end event.
  if ((_age += delta) > lifetime) {
    Release();
    return _subjectEnd.Send();
  }
  if ((_sinceRepeat += delta) < repeatTime) return;
  _sinceRepeat = 0;
  _applyCharacters.RemoveIf([](auto& character) { return !character; });
  _subjectStay.Send(_applyCharacters);
}

void GoGimmickAreaField::Release() {
  _disposables.Dispose();
  // The list is emptied first, so a subscriber that calls `Release` again sends nothing twice.
  for (auto& character : std::exchange(_applyCharacters, {})) {
    if (character) _subjectExit.Send(character);
  }
}
