#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct RewardDescription;

/// The definition of a crew chest, a gift that players receive through their crew.
struct ClanChest : SharedRecord {
    int id = 0;
    std::string name;
    std::string displayedAsset;
    std::string description;
    int clanChestGroupId = 0;
    int rarity = 0;
    std::vector<Ref<RewardDescription>> rewardDescriptions;

    static void Describe(Fields<ClanChest>& fields);
};

/// A group of crew chests. The dialog with the chests has a tab for each active group except the loyalty gifts. Groups
/// with the same id are equal.
struct ClanChestGroup : SharedRecord {
    enum class DisplayMode { INLINE_DISPLAY_MODE = 1, FULLSCREEN_DISPLAY_MODE = 2 };

    static constexpr int LOYALTY_GIFT_GROUP_ID = 240001;

    int id = 0;
    int sortOrder = 0;
    DisplayMode displayMode{};
    std::string header;
    std::string openAllDescription;
    std::string clearAllDescription;
    bool limited = false;
    bool active = false;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return id; }

    static void Describe(Fields<ClanChestGroup>& fields);
};

} // namespace Pellory
