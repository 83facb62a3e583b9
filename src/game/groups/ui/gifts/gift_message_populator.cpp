/*
 * Lets the player send one reward to another user, together with a message. `RuntimeSetup` reads
 * the receiver and the reward from the view's arguments and turns them into widget data. `OnSend`
 * later combines the same fields with the amount and the text that the player has entered, and
 * passes them to `GiftAPI`. Setup therefore has to succeed before anything can be sent.
 */
#include "game/groups/ui/gifts/gift_message_populator.h"

#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "game/common/player_facing_errors.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/user.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/groups/model/gift_api.h"
#include "game/store/ui/buy_count_input_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void GiftMessagePopulator::Describe(Fields<GiftMessagePopulator>& fields) {
    using Self = GiftMessagePopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("buyCountInput", &Self::buyCountInputPopulator)
        .Add("messageInput", &Self::messageInput)
        .Add("successMessage", &Self::giftSuccessToastMessage);
}

void GiftMessagePopulator::RuntimeInitialize() {
    AddCallback("on_send", &GiftMessagePopulator::OnSend);
}

void GiftMessagePopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    // The designer has no receiver to send to, so the button gets a callback that does nothing.
    AddCallback("on_send", [] {});
}

void GiftMessagePopulator::RuntimeSetup(const ListRef& args) {
    // Callers must pass the arguments in this order. The instance id may be absent, as for a
    // reward that isn't an individual piece of equipment.
    ReadArguments(args, receiver, rewardType, rewardId, rewardInstanceId);
    // `OnSend` uses the receiver's user without checking it again, so setup must stop here if it
    // is missing.
    if (!receiver || !receiver->user)
        throw ArgumentError("A gift needs somebody to receive it.");
    // If there is no detail for this id, an empty one takes its place, and the lines below need no
    // check.
    const Reward::Detail detail =
        RewardService::GetRewardTypeDetailFactory(rewardType).GetDetail(rewardId).value_or(Reward::Detail());
    widgetData["item_img"] = detail.assetName;
    // The view shows "gift_img". An improved piece of furniture may have its own picture.
    const Ref<UserEquipmentInstance> piece =
        EquipmentStore::Instance().userEquipmentInstances.Get(rewardInstanceId.value_or(0));
    widgetData["gift_img"] = piece ? UserEquipmentInstanceExtension::GetAssetName(*piece) : detail.assetName;
    widgetData["item_name_text"] = detail.name;
    widgetData["item_description_text"] = detail.description;
    widgetData["has_amount_choice"] = HasAmountChoice();
    widgetData["buy_count_input"] = BuyCountInputPopulator::PopulateWidgetData(/*minimum=*/1, GetMaxGiftAmount());
    widgetData["receiver_name_text"] = receiver->user->username;
    widgetData["send_button_actionable"] = true;
}

// The upper limit of the amount input, whose minimum is 1. A player who owns 7 of a reward can
// choose from 1 to 7; without a choice of amount, the range is 1 to 1.
int64_t GiftMessagePopulator::GetMaxGiftAmount() const {
    return HasAmountChoice()
               ? RewardService::GetRewardTypeDetailFactory(rewardType).GetOwnedAmount(rewardId, /*offsetAmount=*/0)
               : 1;
}

// Falls back to a single gift if the view has no amount input.
int64_t GiftMessagePopulator::GetGiftAmount() const {
    return buyCountInputPopulator ? buyCountInputPopulator->GetBuyAmount() : 1;
}

void GiftMessagePopulator::OnSend() {
    // The callback doesn't capture `this`, because it must also run if the player closes the view before the server
    // answers.
    const auto onSuccess = [text = giftSuccessToastMessage.ToString(),
                            view = GetViewController()->viewHash](const Value&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, text);
        ViewManager::Instance().DismissView(view);
    };
    // The amount and the text are read at the moment of the tap, so later typing doesn't change
    // this request.
    GiftAPI::SendGiftRequest(receiver->user->userId, rewardType, rewardId, rewardInstanceId, GetGiftAmount(),
                             messageInput->GetText(), onSuccess, GetPlayerFacingFailureCallback(),
                             /*retry=*/true);
}

const Registration giftMessagePopulator([](TypeRegistry& types) { types.Add<GiftMessagePopulator>(); });

} // namespace Pellory
