/*
 * Turns a gift into the entries that its cell displays. The caller passes one dictionary to the
 * `Populate` methods, which write separate keys, so they do not depend on each other's order.
 * `HasKnownReward` guards the parts that need details of the reward.
 */
#include "game/groups/ui/gifts/gift_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/user_preview.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/records/group.h"

namespace Pellory {

bool GiftWidgetDataFactory::HasKnownReward(const GiftRequest& gift) {
    // The type is checked first, so that the lookup by id only runs for a type that has a factory.
    return RewardService::HasDetailFactory(gift.rewardType) &&
           RewardService::GetRewardTypeDetailFactory(gift.rewardType).GetDetail(gift.rewardId);
}

void GiftWidgetDataFactory::PopulateBaseGiftWidgetData(const DictionaryRef& data, const Ref<GiftRequest>& gift) {
    data["data_identifier"] = gift->giftId;
    data["gift_message_text"] = gift->message;
    // A reward is unknown if the client doesn't support its type, or can't find it in the tables.
    const bool isKnown = HasKnownReward(*gift);
    data["is_furniture_item"] = isKnown && gift->rewardType == RewardType::EQUIPMENT;
    // A gift with a confirm date shows the time since then, and a gift without one shows the time
    // since the request.
    data["received_time_text"] =
        LocalizationUtility::TimestampToTimeSince(gift->confirmDate.value_or(gift->requestDate));
    data["has_accepted"] = gift->status == GiftRequestStatus::ACCEPTED;
    // For an unknown reward, the key is still written, with an empty value, so that a dictionary
    // that is filled again does not keep the previous reward.
    data["reward"] =
        isKnown ? RewardDetailWidgetDataFactory::PopulateReward(/*data=*/{}, GiftRequestExtension::ToReward(*gift))
                : std::nullopt;
}

void GiftWidgetDataFactory::PopulateEquipmentGiftWidgetData(const DictionaryRef& data, const Ref<GiftRequest>& gift) {
    using InfoExtension = GiftEquipmentInstanceInfoExtension;
    const Ref<EquipmentGiftRequest> equipmentGift = gift.As<EquipmentGiftRequest>();
    // The cast gives null for a gift of another type. Returning here leaves the dictionary
    // untouched, including entries from an earlier call.
    if (!equipmentGift || !HasKnownReward(*gift))
        return;
    const Ref<GiftEquipmentInstanceInfo>& info = equipmentGift->rewardInstanceInfo;
    // The gift only has an info record, so a piece is built from it. The helpers below work on
    // such a piece.
    const Ref<UserEquipmentInstance> piece = InfoExtension::ToUserEquipmentInstance(info, *gift);
    const int level = piece->aProgression;
    const int tier = piece->bProgression;
    // A separate dictionary keeps the keys of the card apart from those of the cell. It is nested
    // under `furniture_icons` below.
    const DictionaryRef card;
    FurnitureWidgetDataFactory::PopulateEquipmentCard(card, piece->equipmentId);
    data["rarity_number"] = UserEquipmentInstanceExtension::GetDisplayRarity(*piece);
    data["furniture_item_img"] = UserEquipmentInstanceExtension::GetAssetName(*piece);
    data["furniture_item_level_count"] = level;
    // Here, the star tier is the tier of the piece.
    data["star_tier"] = DictionaryRef{{"furniture_tier", tier}, {"furniture_item_enable_progression", true}};
    // The card says whether the piece is for a room or for a hero. The view shows an icon for this.
    data["furniture_icons"] = card;
    data["on_item_detail_params"] = ListRef{piece, Value::Box(InfoExtension::GetUserEquipmentAttributeUnlocks(info))};
}

// Without a sender, this writes a full set of placeholders: a loading text, no group, an empty
// group name and avatar 0. A later call with the sender overwrites all four keys, so it is fine to
// call this twice for the same cell.
void GiftWidgetDataFactory::PopulateSender(const DictionaryRef& data, const Ref<GiftRequest>& gift,
                                           const Ref<UserPreview>& sender) {
    data["sender_name_text"] = sender ? sender->username : LocalizedString("Loading...").ToString();
    data["has_group"] = sender && sender->groupInfo;
    data["group_text"] = sender && sender->groupInfo ? sender->groupInfo->groupName : "";
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(sender ? sender->avatarId : 0, /*context=*/gift);
}

} // namespace Pellory
