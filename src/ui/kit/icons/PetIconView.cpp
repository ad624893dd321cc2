#include "ui/kit/icons/PetIconView.h"

#include "domain/data/companion/DataCharacterPet.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "engine/core/Format.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> PetIconView::InitializeAsync(Ref<DataCharacterPet> pet) {
  UIExtension::LoadIcon(_icon, pet);
  ShowCompanion(pet->Level(), pet->Color());
  co_return;
}

Task<> PetIconView::InitializeAsync(Ref<UserPetModel> userPet) {
  UIExtension::LoadIcon(_icon, userPet->Data());
  UpdateView(userPet);
  co_return;
}

void PetIconView::UpdateView(const Ref<UserPetModel>& userPet) {
  ShowCompanion(userPet->Level(), userPet->Data()->Color());
  Show(_gaugeRoot, true);
  UIExtension::Set(_count, Format("{0}/{1}", userPet->CardCount(), userPet->NeedCount()));
  if (_levelSlider) _levelSlider->SetValue(float(userPet->CardCount()) / float(userPet->NeedCount()));
}
