#include "ui/ascension/AscendPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/text/Localize.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/ascension/Ascension.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"

Task<bool> AscendConfirmPopup::ShowAsync(int32_t ascendPoint, int32_t ascendStatusPoint, Ref<AscendUseCase> usecase) {
  SetTitle(Localize::Get(E_Localize::POPUP_ASCEND_TITLE));
  _rewards->Show(ascendPoint, ascendStatusPoint, *usecase, "x{0:N0}");
  return ShowUntilAnswered(this, E_Localize::POPUP_ASCEND_BUTTON_NAME, E_Localize::SYSTEM_POPUP_CANCEL);
}

Task<> AscendPopup::ShowAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> userCharacterModel,
                              int32_t world, int32_t index) {
  _userModel = userDataModel;
  _charcterModel = userCharacterModel;
  _ascension = New<Ascension>(_userModel, _charcterModel, DataWorld::GetStageCount(world, index));
  ShowProgress();
  _rewards->Show(_ascension->Points(), _ascension->StatusPoints(), *_ascension->UseCase(), "+{0}");
  _shopView->InitializeAsync(_userModel, _charcterModel).Forget();

  UIExtension::SetActive(_btn_ascendStatus, Ascension::HasStatusPoints());
  if (_ascendStatusNew) {
    auto held = New<UserItemUseCase>()->GetModel(Ascension::StatusPointItem());
    _ascendStatusNew->SetActive(held->Count() >
                                GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusCheckNewCount, 100));
  }
  ButtonClickEventHelper::OnClickEvent(_btn_ascendStatus).Subscribe(this, [this] { return OpenStatusAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btn_ascend).Subscribe(this, [this] { return AscendAsync(); });
  AddCloseTask(_ascended.Wait(), 1);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close).First(), -1);

  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  const bool hasAscended = co_await WaitInputAsync() == 1;
  co_await HideAsync();
  if (hasAscended) co_await _ascension->MoveToBossRushAsync();
}

void AscendPopup::ShowProgress() {
  const int32_t stage = _ascension->CurrentStage();
  auto next = AscendRewardMaster::GetList().Find([&](auto& row) { return row->Stage > stage; });
  if (!next) return _stage_slider->SetValue(1);

  auto [from, to] = _ascension->UseCase()->GetRewardArea();
  const int32_t last = to - 1;
  UIExtension::Set(_txt_chest_count, Format("+{0}", next->TreasureCount));
  UIExtension::Set(_txt_pre_stage, DataWorld::GetStageText(from, E_Localize::SurvivorWorldTextFormat));
  UIExtension::Set(_txt_next_stage, DataWorld::GetStageText(last, E_Localize::SurvivorWorldTextFormat));
  const bool hasWay = from != last;  // else each stage earns a chest
  _txt_pre_stage->GetNode().SetActive(hasWay);
  _stage_slider->GetNode().SetActive(hasWay);
  _stage_slider->SetValue(hasWay ? float(stage - from) / float(last - from) : 0);
}

Task<> AscendPopup::OpenStatusAsync() {
  if (_ascendStatusNew) _ascendStatusNew->SetActive(false);
  return OpenWindow<AscendStatusUpPopup>(_userModel, _charcterModel);
}

bool AscendPopup::Refuses() const {
  if (DataWorld::IsSameSceneMode() && App::FlashMemory()->AutoBattle) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::AscendBeforeTurnOffAutoBattle).Forget();
    return true;
  }
  if (_ascension->Points() < 1) {
    const int32_t needed =
        _ascension->LastAscendStage() + GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStageMin, 5);
    PopupExtension::ShowOkText(App::Popup(), DataWorld::GetStageText(needed, E_Localize::NotEnoughStageAscend))
        .Forget();
    return true;
  }
  return !UserEquipUseCase::CheckInventoryCount(true);
}

Task<> AscendPopup::AscendAsync() {
  if (Refuses()) co_return;
  _btn_ascend->SetInteractable(false);
  const bool isConfirmed =
      co_await OpenWindow<AscendConfirmPopup>(_ascension->Points(), _ascension->StatusPoints(), _ascension->UseCase());
  if (!isConfirmed || _ascendProcess) co_return _btn_ascend->SetInteractable(true);

  _btn_close->SetInteractable(false);  // who left now would stay on a halted field
  // Behind the window the idle stage may just begin anew, or the battle have handed over to one with models of its own.
  co_await Until(
      [] { return !BattleManager::IsExist() || BattleManager::Instance()->Phase() == BattlePhase::Fighting; });
  if (PlaySession::CurrentUser() != _userModel) co_return _btn_close->SetInteractable(true);

  _ascendProcess = true;
  if (!co_await _ascension->PerformAsync()) co_return;
  App::Sound()->PlaySe("se_ascend");
  _ascended.Set();
}
