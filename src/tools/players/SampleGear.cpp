/*
 * Makes equipment and runes for the player of the session directly in the stores, without a
 * reward. `Give` generates, raises and stores the pieces, and `Wear` uses it for a single one,
 * puts that on the hero and stores the hero.
 */
#include "tools/players/SampleGear.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"

namespace {
void RaiseSample(UserEquipModel& piece, int32_t overGrade) {
  const int32_t table = New<DataEquipSkillTree>(piece.DataEquip()->Master()->EquipSkillTree)->GetSkillTable(5);
  // The seed comes from the piece and its present over-grade, so equal pieces at equal steps draw
  // equal skills.
  auto draw = [&] {
    return EquipGenerateSystem::GenerateSkills(table, 1, int32_t(piece.Uid()) + piece.OverGrade()).First();
  };
  // The steps build on one another: 3 runs all of them in this order, and 0 leaves the piece as
  // generated.
  if (overGrade >= 1) piece.OverGradeUp(draw());
  if (overGrade >= 2) piece.MythicGradeUp(draw());
  if (overGrade >= 3) piece.AbyssGradeUp(draw());
}
}  // namespace

List<Ref<UserEquipModel>> SampleGear::Give(int32_t equipId, int32_t count, int32_t overGrade) {
  const bool isRune = EquipMaster::Get(equipId)->EquipType == ToText(E_EquipType::Rune);
  const Ref<UserEquipRepository> store =
      isRune ? Ref<UserEquipRepository>(App::Repository()->Rune()) : App::Repository()->Equip();
  List<Ref<UserEquipModel>> pieces;
  for (int32_t i = 0; i < count; ++i) {
    const uint32_t uid = store->Add(EquipGenerateSystem::Generate(0, equipId, store->Count() + 1));
    pieces.Add(New<UserEquipModel>(store->Get(uid), 0));
    RaiseSample(*pieces.Last(), overGrade);
    // Raising changed the model only, so its entity now replaces the one added above.
    store->Set(pieces.Last()->ToEntity());
  }
  return pieces;
}

Ref<UserEquipModel> SampleGear::Wear(int32_t equipId, int32_t overGrade) {
  auto piece = Give(equipId, 1, overGrade).First();
  const Ref<UserCharacterModel> hero = PlaySession::CurrentHero();
  hero->SetEquip(DataEquipExtension::ConvertEquipSlot(piece->DataEquip()->EquipType()), piece);
  New<UserCharacterUseCase>()->Update(hero);
  return piece;
}
