/*
 * Defines the item types of the streamer game, and derives the category of a type from its number.
 */
#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

NAMED_ENUM(MiniGameType, STREAMER = 0);

} // namespace Pellory

namespace Pellory::Streamer {

NAMED_ENUM(ItemType, BIRTHDAY = 100, HELLO = 101, ENAMORED = 102, JOY = 103, EYE_STAR = 104, SUNGLASSES = 105,
           BOMB = 200, ANGRY = 201, NAUSEA = 202, BOLT = 300, STAR = 301, UP_ARROW = 302);
NAMED_ENUM(ItemCategoryType, POSITIVE = 0, NEGATIVE = 1, SPECIAL = 2);

struct ItemTypeExtension {
    static ItemCategoryType GetCategoryType(ItemType type) {
        const int number = static_cast<int>(type);
        // These ranges must match the numbers in `ItemType`. For example, 201 is negative and 301
        // is special. Any number outside both ranges counts as positive, so a new type 203 would
        // too until the range is extended.
        if (number >= 200 && number <= 202)
            return ItemCategoryType::NEGATIVE;
        return number >= 300 && number <= 302 ? ItemCategoryType::SPECIAL : ItemCategoryType::POSITIVE;
    }
};

} // namespace Pellory::Streamer
