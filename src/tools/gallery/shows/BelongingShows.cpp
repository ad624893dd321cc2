/*
 * Registers the shows of items and gifts. Each fills the current player's items or the mailbox
 * first and opens the window afterwards, so that the window finds them.
 */
#include "base/App.h"
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/items/GiftPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/items/ItemInventoryPopup.h"
#include "ui/kit/icons/ItemIconView.h"

namespace {

// Adds two of item 201 and returns its model. The inventory show calls it just for the adding and
// drops the result.
Ref<UserItemModel> HeldTickets() {
  auto items = New<UserItemUseCase>();
  items->Add(201, 2);
  return items->GetModel(201);
}

void ShowGifts(Driver& game) {
  auto mailbox = App::Gift()->Gifts();
  // Two gifts carry a reward and the short text; the third has reward 0, which picks the long text
  // in each of the four languages.
  for (int32_t reward : {201, 221, 0}) {
    auto gift = New<DataRemoteGiftEntity::DTO>();
    gift->GiftId = std::to_string(reward);
    gift->En = reward ? "Thank you for playing!" : "Sorry for the long wait during the maintenance of this morning.";
    gift->Desc = reward ? "플레이해 주셔서 감사합니다!" : "오늘 아침 점검으로 오래 기다리게 해 드려 죄송합니다.";
    gift->Jp = reward ? "遊んでくれてありがとう！" : "今朝のメンテナンスでは、長くお待たせして申し訳ありませんでした。";
    gift->Cn = reward ? "感谢你的陪伴！" : "今早的维护让大家久等了，非常抱歉。";
    gift->RewardId = reward;
    gift->EndDate = "2027/01/20 00:00:00";
    mailbox.Add(New<DataRemoteGiftEntity>(gift));
  }
  // Gift ids are the reward numbers as text, so this marks the second gift as opened, beside two
  // that are not. It comes before the popup is opened.
  PlaySession::CurrentUser()->GiftOpen("221");
  game.Open<GiftPopup>();
  game.Wait(1);
}

void ShowGottenItem(Driver& game) {
  auto window = game.Open<ItemGetPopup>();
  window->SetTitle(Localize::Get("REWARD_VIEW"));
  // Awaited, so that the icon is ready before the step ends.
  game.Await(window->GetNode().GetBelow<ItemIconView>()->InitializeAsync(HeldTickets()));
}

}  // namespace

void AddBelongingShows(Gallery& gallery) {
  gallery.Add("ItemDetailPopup", [](Driver& game) { game.Open<ItemDetailPopup>(HeldTickets()); });
  gallery.Add("ItemInventoryPopup", [](Driver& game) {
    HeldTickets();
    game.Open<ItemInventoryPopup>();
  });
  gallery.Add("ItemGetPopup", ShowGottenItem);
  gallery.Add("GiftPopup", ShowGifts);
}
