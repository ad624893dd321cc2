/*
 * Fills a pet's cell either from a pet's data alone or from the player's own pet, which also turns
 * the card gauge on. The icon is loaded once in InitializeAsync, so UpdateView can run again by
 * itself when level or cards have changed.
 */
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
  ShowCards(*userPet, _count, _levelSlider);
}

// Static, so that it can fill widgets of other views too. With 3 cards of 10 it writes 3/10 and
// sets the gauge to 0.3; at the last level it skips the division and leaves the gauge at 0.
void PetIconView::ShowCards(const UserPetModel& pet, const Maybe<Text>& count, const Maybe<Slider>& gauge) {
  const int32_t cards = pet.CardCount(), need = pet.NeedCount();
  const bool isMax = pet.IsMaxLevel();
  UIExtension::Set(count, isMax ? Format("{0}/<color=red>MAX</color>", cards) : Format("{0}/{1}", cards, need));
  if (gauge) gauge->SetValue(isMax ? 0 : float(cards) / float(need));
}
