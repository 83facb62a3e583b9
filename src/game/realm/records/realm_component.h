#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

enum class RealmComponentModelType { SITE = 1, MARCH, ACTIVITY };

NAMED_ENUM(RealmComponentType,
           TROOP = 1,
           HERO = 2,
           SPELL = 3,
           RESOURCE = 4,
           INJURED_TROOP = 5,
           USER_AVATAR = 6,
           DEFENSIVE_REINFORCEMENT_CAP = 10,
           DEFENSIVE_REINFORCEMENT_SIZE = 11,
           OFFENSIVE_REINFORCEMENT_CAP = 15,
           OFFENSIVE_REINFORCEMENT_SIZE = 16,
           ACCESSIBILITY = 30,
           ACTIVATED_TIME = 40,
           FINAL_TARGET = 50,
           RAID = 60,
           SCOPE = 71);

/// Tells whose avatar a `USER_AVATAR` component contains.
enum class RealmComponentUserAvatarTypeId { INITIATOR_ID = 1, TARGET_ID };

struct AvatarInfo {
    int avatarType = 0;
    int avatarId = 0;

    bool operator==(const AvatarInfo&) const = default;
};

/// An additional detail of a site, march or activity, such as a hero. The component's type decides what its id, level
/// and size mean.
struct RealmComponent : Object {
    RealmComponentModelType modelType{};
    RealmComponentType componentType{};
    int componentId = 0;
    std::optional<int64_t> level;
    std::optional<uint64_t> size;
    std::optional<int64_t> startTime;
    std::optional<int64_t> endTime;

    int64_t Level() const { return level.value_or(0); }
    uint64_t Size() const { return size.value_or(0); }

    std::optional<AvatarInfo> AsAvatarInfo(RealmComponentUserAvatarTypeId slot) const;
    /// Returns the hero's health, or null if this isn't a `HERO` component.
    std::optional<float> HeroHealth() const;

    std::string ToDebugString() const;
    static void Describe(Fields<RealmComponent>& fields);
};

} // namespace Pellory
