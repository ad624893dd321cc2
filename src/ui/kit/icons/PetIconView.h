#pragma once
#include "ui/kit/icons/CompanionIconView.h"

class DataCharacterPet;
class UserPetModel;

/// A pet; one of the player's with its cards against those of the next level. Its piece is `PetCell`.
class PetIconView : public CompanionIconView {
public:
  Task<> InitializeAsync(Ref<DataCharacterPet> pet);
  Task<> InitializeAsync(Ref<UserPetModel> userPet);
  void UpdateView(const Ref<UserPetModel>& userPet);

  /// The cards against those of the next level; after the last one they are only counted.
  static void ShowCards(const UserPetModel& pet, const Maybe<Text>& count, const Maybe<Slider>& gauge);
};
