/*
 * Interprets the general fields of a component according to its type. A reader for the wrong type
 * returns null instead of a meaningless number.
 */
#include "game/realm/records/realm_component.h"

#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {

std::optional<AvatarInfo> RealmComponent::AsAvatarInfo(RealmComponentUserAvatarTypeId slot) const {
    if (componentType != RealmComponentType::USER_AVATAR || componentId != static_cast<int>(slot))
        return std::nullopt;
    // The level holds the avatar's type and the size its id, so level 3 and size 41 give {3, 41}.
    // A missing value becomes 0.
    return AvatarInfo{.avatarType = SaturatingCast<int>(Level()), .avatarId = SaturatingCast<int>(Size())};
}

std::optional<float> RealmComponent::HeroHealth() const {
    if (componentType != RealmComponentType::HERO)
        return std::nullopt;
    // A hero component without a size gives a health of 0, and not null.
    return static_cast<float>(Size());
}

std::string RealmComponent::ToDebugString() const {
    return Format("({0}, {1}, {2}, {3}, {4}, {5})", componentType, componentId, Size(), Level(), startTime, endTime);
}

void RealmComponent::Describe(Fields<RealmComponent>& fields) {
    fields.Add("model_type", &RealmComponent::modelType)
        .Add("component_type", &RealmComponent::componentType)
        .Add("component_id", &RealmComponent::componentId)
        .Add("level", &RealmComponent::level)
        .Add("size", &RealmComponent::size)
        .Add("start_time", &RealmComponent::startTime)
        .Add("end_time", &RealmComponent::endTime);
}

} // namespace Pellory
