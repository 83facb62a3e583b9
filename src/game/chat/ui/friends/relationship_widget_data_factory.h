#pragma once

#include "game/chat/records/relationship.h"
#include "runtime/value.h"

namespace Pellory {

/// Fills the widget data of cells that show a friend, or a player who has sent or received a friend request.
class RelationshipWidgetDataFactory {
public:
    static void PopulateBaseRelationshipWidgetData(const DictionaryRef& data, const Ref<Relationship>& relationship);
    /// Writes the same as `PopulateBaseRelationshipWidgetData`, and also the parameters for the callbacks of the cell's
    /// buttons.
    static void PopulateFriendWidgetData(const DictionaryRef& data, const Ref<Relationship>& relationship);
    static void PopulateFriendParams(const DictionaryRef& data, int userId);
};

} // namespace Pellory
