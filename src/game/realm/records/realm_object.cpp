/*
 * Answers questions about an object on the map from its record: its key, its owner, its current
 * state, and the totals, avatar and scope held in its components. `Describe` binds the fields to
 * their names in the data, and the other methods only read them. Time, user and crew come from
 * stores and services, so some answers can change while the record stays the same. Values packed
 * into texts, such as serialized keys and `description`, are split on demand.
 */
#include "game/realm/records/realm_object.h"

#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Removes the first integer and everything before it from `text`, and returns the integer's digits with their minus
/// sign. Returns an empty text if there are no digits.
std::string_view TakeInteger(std::string_view& text) {
    constexpr std::string_view digits = "0123456789";
    size_t start = text.find_first_of(digits);
    if (start == std::string_view::npos)
        return {};
    // If the digits run to the end of the text, the search returns `npos`. The limit keeps `end`
    // valid for `remove_prefix`, which must not remove more than the text has.
    const size_t end = std::min(text.find_first_not_of(digits, start), text.size());
    // Only a minus directly before the digits counts. A hyphen used as a separator would therefore
    // make the next integer negative: "1-2" gives 1 and then -2.
    if (start > 0 && text[start - 1] == '-')
        --start;
    const std::string_view integer = text.substr(start, end - start);
    text.remove_prefix(end);
    return integer;
}

} // namespace

std::optional<RealmKey> RealmObject::GetObjectKey(std::string_view serializedKey) {
    // Each call shortens `serializedKey`, so the type has to be read in a statement of its own. As
    // two arguments of one call, they could be evaluated in either order, which could swap type
    // and id. For "(220, 77)", the first call returns "220" and leaves ", 77)".
    const std::optional<int> type = TryParse<int>(TakeInteger(serializedKey));
    return GetObjectKeyOrNull(type, TryParse<int64_t>(TakeInteger(serializedKey)));
}

std::optional<RealmKey> RealmObject::GetObjectKey(std::string_view serializedKey, const Ref<RealmObject>& realmObject) {
    return realmObject ? realmObject->Key() : GetObjectKey(serializedKey);
}

std::optional<RealmKey> RealmObject::GetObjectKeyOrNull(std::optional<int> objectType,
                                                        std::optional<int64_t> objectId) {
    if (!objectType || !objectId)
        return std::nullopt;
    return RealmKey(*objectType, *objectId);
}

std::string RealmObject::DisplayName() const {
    if (!HasOwner())
        return name;
    // With the tag "TAG" and the name "Hazel", this gives "[TAG] Hazel".
    return ownerGroupName.empty() ? ownerUsername : "[" + ownerGroupName + "] " + ownerUsername;
}

std::optional<int> RealmObject::ActiveState() const {
    // The state already counts as expired in the second of its expiry time. Without an expiry
    // time, it stays active.
    const bool hasExpired = stateExpiryTime && *stateExpiryTime <= TimeSyncStore::Instance().CurrentServerTimestamp();
    return hasExpired ? std::nullopt : state;
}

bool RealmObject::OwnedByMe() const {
    return ownerUserId == UserStore::Instance().UserId();
}

bool RealmObject::OwnedByMyClanMember() const {
    return GroupService::IsMyGroup(ownerGroupId) && !OwnedByMe();
}

Ref<RealmComponent> RealmObject::GetRealmComponent(RealmComponentType type) const {
    for (const Ref<RealmComponent>& component : components) {
        if (component->componentType == type)
            return component;
    }
    return nullptr;
}

uint64_t RealmObject::GetAccumulatedComponentSize(RealmComponentType type) const {
    // The type decides what the size is, such as the number of marches that can reinforce a site.
    uint64_t sum = 0;
    // The sum is 0 if no component has this type, so callers can't tell a missing component from
    // one of size 0.
    for (const Ref<RealmComponent>& component : components) {
        if (component->componentType == type)
            sum += component->Size();
    }
    return sum;
}

uint64_t RealmObject::GetReinforcementCap(bool offensive) const {
    using enum RealmComponentType;
    return GetAccumulatedComponentSize(offensive ? OFFENSIVE_REINFORCEMENT_CAP : DEFENSIVE_REINFORCEMENT_CAP);
}

uint64_t RealmObject::GetReinforcementSize(bool offensive) const {
    using enum RealmComponentType;
    return GetAccumulatedComponentSize(offensive ? OFFENSIVE_REINFORCEMENT_SIZE : DEFENSIVE_REINFORCEMENT_SIZE);
}

std::optional<AvatarInfo> RealmObject::GetAvatarInfo(RealmComponentUserAvatarTypeId slot) const {
    // The first component that yields an avatar for the slot wins, so the order of `components`
    // matters.
    for (const Ref<RealmComponent>& component : components) {
        if (const std::optional<AvatarInfo> avatar = component->AsAvatarInfo(slot))
            return avatar;
    }
    return std::nullopt;
}

ScopeInfo RealmObject::GetScope() const {
    const Ref<RealmComponent> component = GetRealmComponent(RealmComponentType::SCOPE);
    if (!component)
        return {};
    // A scope component has no fields of its own for this: its id holds the kind of scope, and its
    // level holds the id within that scope.
    return {.scope = static_cast<Scope>(component->componentId), .scopeId = component->level};
}

std::optional<std::string_view> RealmObject::DescriptionPart(int index) const {
    // The server sends some values of an object as one text. That of a march begins with its target, such as
    // "Hazel,7,TAG".
    std::string_view rest = description;
    // Index 0 skips nothing and thus never gives null, even if `description` is empty. For index 2
    // of "Hazel,7", the second step finds no comma and returns null.
    for (int skipped = 0; skipped < index; ++skipped) {
        const size_t comma = rest.find(',');
        if (comma == std::string_view::npos)
            return std::nullopt;
        rest.remove_prefix(comma + 1);
    }
    // The last value has no comma after it. `find` then returns `npos`, and `substr` takes the
    // rest. The result points into `description`, so it must not outlive this object.
    return rest.substr(0, rest.find(','));
}

void RealmObject::Describe(Fields<RealmObject>& fields) {
    fields.Add("world_id", &RealmObject::worldId)
        .Add("object_type", &RealmObject::objectType)
        .Add("object_id", &RealmObject::objectId)
        .Add("owner_user_id", &RealmObject::ownerUserId)
        .Add("owner_username", &RealmObject::ownerUsername)
        .Add("owner_group_id", &RealmObject::ownerGroupId)
        .Add("owner_group_name", &RealmObject::ownerGroupName)
        .Add("name", &RealmObject::name)
        .Add("description", &RealmObject::description)
        .Add("level", &RealmObject::level)
        .Add("size", &RealmObject::size)
        .Add("state", &RealmObject::state)
        .Add("state_expiry_time", &RealmObject::stateExpiryTime)
        .Add("components", &RealmObject::components)
        .Add("timestamp", &RealmObject::timestamp)
        .Add("row_version", &RealmObject::rowVersion);
}

} // namespace Pellory
