/*
 * Takes one side box through its life on a field without waves: a ring arrives while the box is
 * hidden, the box slides in, its slot is tapped and the back key closes it. Two marks for new gear
 * are followed on the way, the outer one handed to the box and the one inside the slot.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "battle/Field.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipRuneRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/PanelManager.h"

TEST(SideEquipBox, MarksNewGearUntilItsSlotIsTappedAndIgnoresOrdersWhileItSlides) {
  Field field{{.waves = false}};
  auto root = Prefab::Load("Prefab/Piece/SideEquipBox")->CopyTo(PanelManager::Instance()->GetNode());
  auto box = root->Get<SideEquipBoxView>();
  auto mark = Node::Create("mark");
  box->SetNewRoot(mark);
  field.Run(box->InitializeAsync());
  EXPECT_FALSE(mark->IsSelfActive());

  auto ring = New<UserEquipEntity>();
  ring->EquipId = EquipMaster::By<&EquipMaster::EquipType>("Ring").First()->id;
  App::Repository()->Equip()->Add(ring);
  auto slot = root->Find("ring");
  EXPECT_FALSE(slot->Find("plus")->IsActive());  // a tap fills nothing here
  EXPECT_TRUE(mark->IsSelfActive() && slot->Find("new")->IsSelfActive());

  // The order to hide comes before the slide has been run to its end. It is dropped and counts as
  // done at once, so the box ends up shown.
  auto showing = box->ShowAsync();
  EXPECT_TRUE(box->HideAsync().IsDone());
  field.Run(showing);
  EXPECT_TRUE(box->IsShow());
  slot->GetBelow<Button>()->Click();
  // The saved flag must go out with both marks, since a flag left behind would still call the slot
  // new.
  EXPECT_FALSE(mark->IsSelfActive() || slot->Find("new")->IsSelfActive() ||
               App::NewFlag()->IsNewSlot(E_EquipType::Ring));

  auto rune = New<UserEquipEntity>();
  rune->EquipId = 17101;
  App::Repository()->Rune()->Add(rune);
  slot->GetBelow<Button>()->Click();
  EXPECT_FALSE(mark->IsSelfActive()) << "runes have no place in it";

  BackKey::Press();
  field.Play(1);
  EXPECT_FALSE(root->IsSelfActive());
}
