#include "game/chat/ui/friends/relationship_widget_data_factory.h"

#include "game/common/ui/widgets/avatar_widget_populator.h"

namespace Pellory {

void RelationshipWidgetDataFactory::PopulateBaseRelationshipWidgetData(const DictionaryRef& data,
                                                                       const Ref<Relationship>& other) {
    data["data_identifier"] = other->userId;
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(other->avatarId, other);
    data["name_text"] = other->username;
    data["is_sent_request"] = RelationshipExtension::HasOutgoingFriendRequest(*other);
    data["is_blocked"] = RelationshipExtension::IsBlocked(*other);
    data["is_friend"] = RelationshipExtension::IsFriend(*other);
    data["time_text"] = "";
    // The crew becomes known later. If the cell is filled again, it keeps the crew.
    if (!data.Contains("has_group"))
        data["has_group"] = false;
    if (!data.Contains("group_text"))
        data["group_text"] = "";
}

void RelationshipWidgetDataFactory::PopulateFriendWidgetData(const DictionaryRef& data,
                                                             const Ref<Relationship>& other) {
    PopulateBaseRelationshipWidgetData(data, other);
    PopulateFriendParams(data, other->userId);
}

void RelationshipWidgetDataFactory::PopulateFriendParams(const DictionaryRef& data, int userId) {
    for (const char* key : {"on_chat_params", "on_cancel_params", "on_add_friend_params", "on_unblock_params"})
        data[key] = ListRef{userId};
}

} // namespace Pellory
