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
};
