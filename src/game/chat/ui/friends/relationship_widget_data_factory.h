#pragma once

#include "game/chat/records/relationship.h"
#include "runtime/value.h"

namespace Pellory {

/// The data of a cell that shows a friend, or somebody who has asked or was asked to become one.
class RelationshipWidgetDataFactory {
public:
    static void PopulateBaseRelationshipWidgetData(const ValueDictionary& data, const Ref<Relationship>& other);
    /// Also what the buttons of a friend's cell send.
    static void PopulateFriendWidgetData(const ValueDictionary& data, const Ref<Relationship>& other);
    static void PopulateFriendParams(const ValueDictionary& data, int userId);
};

} // namespace Pellory
