/*
 * Hires and drops allies through chains of asynchronous steps: local checks, a server call, and
 * then a toast, popup or error chosen from the answer. A purchase sends the cost in the given
 * record; if the server reports a price mismatch, the player is asked, and a yes starts the
 * purchase again with the server's record. A drop first fetches the refund, then asks, and only a
 * yes sends the request. No state is kept between calls, so each callback captures its own
 * references to the ally and the settings.
 */
#include "game/groups/ui/allies/ui_ally_service.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/alert_popup_populator.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/records/ally.h"
#include "game/groups/records/ally_packets.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/inventory/model/resource_utility.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Settings = Ref<AllyDisplaySetting>;

// True means that the action must end here. Both public functions check this before they contact
// the server.
bool DisplayViewIfNotUnfolded() {
    return UIUnfoldingService::DisplayViewIfNotUnfolded("ALLY");
}

// Compares with the cost in the record that is passed in, which can be older than the server's.
bool DisplayViewIfTooExpensive(const Ally& ally) {
    return UIInventoryService::DisplayViewIfResourceUnmet(AllyExtension::costResource, ally.cost);
}

// Passes the same four arguments for every format, in this order: ally name, username, amount,
// resource name. Callers whose text needs no amount leave it at 0.
std::string FormatAllyText(const LocalizedString& format, const Ally& ally, int64_t amount = 0) {
    return Format(format, AllyExtension::GetName(ally), ally.username, LocalizationUtility::FormatDecimal(amount),
                  ResourceUtility::GetResourceName(AllyExtension::costResource));
}

void OnBuyAllySuccess(const Ref<AllyUpdatePacket>& packet, const Ally& allyBeforePurchase, const Settings& settings) {
    // The ally's cost rises when it is hired. So the player has paid its previous cost, which can be lower than the one
    // that the client knew before.
    const int64_t paidCost = packet && packet->updatedAlly ? packet->updatedAlly->previousCost : 0;
    // 0 means that the answer contained no cost, so it must not count as a discount. With a known
    // cost of 500, a paid cost of 450 leads to the popup, while 500 or 0 leads to the toast.
    const bool wasCheaper = paidCost > 0 && paidCost < allyBeforePurchase.cost;
    if (!wasCheaper)
        return PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::AllyHiredBySelf, FormatAllyText(settings->buySuccessMessageFormat, allyBeforePurchase));
    ViewManager::Instance().PresentView(
        settings->alertViewPair,
        AlertPopupPopulator::BuildArgs(
            settings->buySuccessAtReducedCostTitle,
            FormatAllyText(settings->buySuccessAtReducedCostMessageFormat, allyBeforePurchase, paidCost),
            LocalizedString("Got it")));
}

/// Parses the answer to a failed call. Returns null if this isn't possible, for example because the connection was
/// lost.
Ref<AllyUpdateFailurePacket> ReadFailure(const Value& answer) {
    try {
        return FromValue<Ref<AllyUpdateFailurePacket>>(answer);
    } catch (const DataError&) {
        return nullptr;
    }
}

void OnBuyAllyFailure(const Value& answer, const std::string& message, const Ally& ally, const Settings& settings) {
    // The packet and its data can both be null, so each is checked before it is read.
    const Ref<AllyUpdateFailurePacket> failure = ReadFailure(answer);
    const std::string code = failure ? failure->code : "";
    const Ref<Ally> updatedAlly = failure && failure->data ? failure->data->updatedAlly : nullptr;
    // The updated ally is required as well, because the question shows its cost and the next
    // attempt sends it. A mismatch without it ends in the plain error message.
    if (code == AllyUpdateFailurePacket::ALLY_PRICE_MISMATCH && updatedAlly) {
        // A yes runs `BuyAlly` from the start, so the balance is checked against the new cost, and
        // another price change leads to another question. If the cost went from 500 to 550, the
        // second request sends 550.
        ConfirmationPopupController::Instance().Show(
            settings->confirmBuyAtNewPriceTitle,
            FormatAllyText(settings->confirmBuyAtNewPriceMessageFormat, *updatedAlly, updatedAlly->cost),
            [updatedAlly, settings] { UIAllyService::BuyAlly(updatedAlly, settings); },
            settings->confirmBuyAtNewPriceButtonText, LocalizedString("Cancel"));
        return;
    }
    // If the server says that the player can't afford the ally, tells them how to get more of the resource. If the
    // client's own balance seems sufficient, shows the server's message after all.
    const bool isExplained = code == AllyUpdateFailurePacket::INSUFFICIENT_RESOURCES && DisplayViewIfTooExpensive(ally);
    if (!isExplained)
        ShowErrorMessageToPlayer(message);
}

void DropAllyWithoutAsking(const Ref<Ally>& ally, const Settings& settings) {
    const auto onSuccess = [ally, settings](const Ref<AllyUpdatePacket>& packet) {
        // If the answer lacks the ally, the toast uses the record from before the drop.
        const Ref<Ally> droppedAlly = packet && packet->updatedAlly ? packet->updatedAlly : ally;
        PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::AllyDroppedBySelf, FormatAllyText(settings->dropSuccessMessageFormat, *droppedAlly));
    };
    AllyAPI::DropAlly(ally->userId, ally->allyId, onSuccess, GetPlayerFacingFailureCallback(),
                      /*retry=*/true);
}

} // namespace

void UIAllyService::BuyAlly(const Ref<Ally>& ally, const Settings& settings) {
    // `||` stops at the first check that shows a view, so the two never open on top of each other.
    if (DisplayViewIfNotUnfolded() || DisplayViewIfTooExpensive(*ally))
        return;
    // The known cost goes along with the request. If it no longer matches, the answer arrives in
    // the failure callback, which can ask the player.
    AllyAPI::BuyAlly(
        ally->userId, ally->allyId, ally->cost,
        [ally, settings](const Ref<AllyUpdatePacket>& packet) { OnBuyAllySuccess(packet, *ally, settings); },
        [ally, settings](const Value& answer, const std::string& message) {
            OnBuyAllyFailure(answer, message, *ally, settings);
        },
        /*retry=*/true);
}

void UIAllyService::DropAlly(const Ref<Ally>& ally, const Settings& settings) {
    if (DisplayViewIfNotUnfolded())
        return;
    // Runs once the refund is known. Without refund data, the question shows an amount of 0.
    const auto askForConfirmation = [ally, settings](const Ref<AllyRefundInfo>& refund) {
        ConfirmationPopupController::Instance().Show(
            settings->confirmDropTitle,
            FormatAllyText(settings->confirmDropMessageFormat, *ally, refund ? refund->amount : 0),
            [ally, settings] { DropAllyWithoutAsking(ally, settings); }, settings->confirmDropButtonText,
            LocalizedString("Cancel"), {.isDestructive = true});
    };
    // If this request fails, the player sees the error but no question, and nothing is dropped.
    AllyAPI::GetDropAllyRefund(ally->userId, ally->allyId, askForConfirmation, GetPlayerFacingFailureCallback(),
                               /*retry=*/true);
}

} // namespace Pellory
