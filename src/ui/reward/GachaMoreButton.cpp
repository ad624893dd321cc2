#include "ui/reward/GachaMoreButton.h"

#include "base/screen/LookTables.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "engine/core/Palette.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> GachaMoreButton::InitializeAsync(Ref<DataShop> data, std::string title) {
  _data = data;
  UIExtension::Set(_gachaText, title);

  const auto& row = data->Master();
  auto tickets = row->TicketId > 0 ? New<UserItemUseCase>()->GetModel(row->TicketId) : nullptr;
  const bool hasTickets = tickets && tickets->Count() > 0 && tickets->Count() >= row->TicketCount;
  if (hasTickets) {
    UIExtension::Set(_gachaGem, row->TicketCount);
    UIExtension::LoadIcon(_payIcon, tickets->Data());
  } else {
    UIExtension::Set(_gachaGem, data->Price());
    _payIcon->SetSprite(PayIconTable::Get()[E_PayType::Gem]);
    UIExtension::SetActive(_payIcon, true);
  }
  const bool isShort = !hasTickets && PlaySession::CurrentUser()->Gem() < data->Price();
  _gachaGem->SetColor(isShort ? Palette::No : Palette::White);
  co_return;
}
