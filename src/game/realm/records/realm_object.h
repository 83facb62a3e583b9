#pragma once

#include "game/realm/records/realm_component.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/records/scope.h"
#include "runtime/text.h"

namespace Pellory {

/// Base of sites, marches and activities. When a newer version of the object arrives, its record is replaced, and not
/// changed. Times are in Unix seconds.
struct RealmObject : Object {
    int worldId = 0;
    int objectType = 0;
    int64_t objectId = 0;
    std::optional<int> ownerUserId;
    std::string ownerUsername;
    std::optional<int> ownerGroupId;
    /// The tag of the owner's crew. `OwnerGroupTag` returns it.
    std::string ownerGroupName;
    std::string name;
    /// Can contain several values, separated by commas. Their meaning depends on the kind of object.
    std::string description;
    std::optional<int> level;
    std::optional<uint64_t> size;
    std::optional<int> state;
    std::optional<int64_t> stateExpiryTime;
    std::vector<Ref<RealmComponent>> components;
    int64_t timestamp = 0;
    uint64_t rowVersion = 0;

    /// Parses the first two integers of a text such as "(220, 77)". Returns null if the text lacks them.
    static std::optional<RealmKey> GetObjectKey(std::string_view serializedKey);
    /// Returns the key of an object that a packet contains. If `realmObject` is null because the object was deleted,
    /// reads the key from `serializedKey`.
    static std::optional<RealmKey> GetObjectKey(std::string_view serializedKey, const Ref<RealmObject>& realmObject);
    static std::optional<RealmKey> GetObjectKeyOrNull(std::optional<int> objectType, std::optional<int64_t> objectId);

    RealmKey Key() const { return {objectType, objectId}; }
    bool HasOwner() const { return ownerUserId.has_value(); }
    const std::string& OwnerGroupTag() const { return ownerGroupName; }
    uint64_t Size() const { return size.value_or(0); }

    /// Returns the tag of the owner's crew and the owner's name. If the object has no owner, this returns the object's
    /// own name.
    virtual std::string DisplayName() const;

    /// Returns `state`, or null once the state has expired.
    std::optional<int> ActiveState() const;

    virtual bool OwnedByMe() const;
    /// Whether the object belongs to a crewmate. False for the player's own objects.
    virtual bool OwnedByMyClanMember() const;
    bool OwnedByMeOrMyClanMember() const { return OwnedByMe() || OwnedByMyClanMember(); }

    /// Returns the first component of this type, or null if there is none.
    Ref<RealmComponent> GetRealmComponent(RealmComponentType type) const;
    uint64_t GetAccumulatedComponentSize(RealmComponentType type) const;
    uint64_t GetReinforcementCap(bool offensive) const;
    uint64_t GetReinforcementSize(bool offensive) const;
    std::optional<AvatarInfo> GetAvatarInfo(RealmComponentUserAvatarTypeId slot) const;
    ScopeInfo GetScope() const;

    static void Describe(Fields<RealmObject>& fields);

protected:
    /// Returns one of the values in `description`, or null if `description` has fewer values.
    std::optional<std::string_view> DescriptionPart(int index) const;
    std::string DescriptionText(int index) const { return std::string(DescriptionPart(index).value_or("")); }

    /// Parses one of the values in `description` as an integer or an enumeration. Returns null if it is missing or
    /// isn't a valid number.
    template <class T>
    std::optional<T> DescriptionNumber(int index) const {
        const auto number =
            TryParse<std::conditional_t<std::is_enum_v<T>, int, T>>(DescriptionPart(index).value_or(""));
        return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
    }
};

} // namespace Pellory
