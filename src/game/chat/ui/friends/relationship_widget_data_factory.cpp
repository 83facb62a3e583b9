/*
 * Translates a relationship into the keys of a cell's widget data, writing into the dictionary
 * passed in so that a list can update a cell it already has.
 */
#include "game/chat/ui/friends/relationship_widget_data_factory.h"

#include "game/common/ui/widgets/avatar_widget_populator.h"

namespace Pellory {

void RelationshipWidgetDataFactory::PopulateBaseRelationshipWidgetData(const DictionaryRef& data,
                                                                       const Ref<Relationship>& relationship) {
    // The relationship must not be null, since its fields are read from here on.
    data["data_identifier"] = relationship->userId;
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(relationship->avatarId, /*context=*/relationship);
    data["name_text"] = relationship->username;
    data["is_sent_request"] = RelationshipExtension::HasOutgoingFriendRequest(*relationship);
    data["is_blocked"] = RelationshipExtension::IsBlocked(*relationship);
    data["is_friend"] = RelationshipExtension::IsFriend(*relationship);
    // Emptied on each call, unlike the crew below, so a list that shows a time must set it
    // afterwards.
    data["time_text"] = "";
    // These are defaults for lists that don't set the crew. `FriendsDialogPopulator` sets it after this.
    if (!data.Contains("has_group"))
        data["has_group"] = false;
    // Checked apart from `has_group`, so a cell with only one of the two keys keeps it and gets
    // the other.
    if (!data.Contains("group_text"))
        data["group_text"] = "";
}

void RelationshipWidgetDataFactory::PopulateFriendWidgetData(const DictionaryRef& data,
                                                             const Ref<Relationship>& relationship) {
    PopulateBaseRelationshipWidgetData(data, relationship);
    PopulateFriendParams(data, relationship->userId);
}

void RelationshipWidgetDataFactory::PopulateFriendParams(const DictionaryRef& data, int userId) {
    // Each key gets a list with the id as its sole element: for user 42, `on_chat_params` holds
    // [42].
    for (const char* key : {"on_chat_params", "on_cancel_params", "on_add_friend_params", "on_unblock_params"})
        data[key] = ListRef{userId};
}

} // namespace Pellory
