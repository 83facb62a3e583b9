#pragma once

#include "game/realm/records/realm_component.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/records/scope.h"
#include "runtime/text.h"

namespace Pellory {

/// What sites, marches and activities share. A record is replaced, never edited, when a newer
/// version arrives. Times are Unix seconds.
struct RealmObject : Object {
    int worldId = 0;
    int objectType = 0;
    int64_t objectId = 0;
    std::optional<int> ownerUserId;
    std::string ownerUsername;
    std::optional<int> ownerGroupId;
    /// The group's tag.
    std::string ownerGroupName;
    std::string name;
    /// Details packed as comma-separated slots.
    std::string description;
    std::optional<int> level;
    std::optional<uint64_t> size;
    std::optional<int> state;
    std::optional<int64_t> stateExpiryTime;
    std::vector<Ref<RealmComponent>> components;
    int64_t timestamp = 0;
    uint64_t rowVersion = 0;

    /// The first two integers of a text such as "(220, 77)", whatever stands around them.
    static std::optional<RealmKey> GetObjectKey(std::string_view serializedKey);
    /// The key of a packet's entry: the record's own, or that of the text for a deleted one.
    static std::optional<RealmKey> GetObjectKey(std::string_view serializedKey, const Ref<RealmObject>& realmObject);
    static std::optional<RealmKey> GetObjectKeyOrNull(std::optional<int> objectType, std::optional<int64_t> objectId);

    RealmKey Key() const { return {objectType, objectId}; }
    bool HasOwner() const { return ownerUserId.has_value(); }
    uint64_t Size() const { return size.value_or(0); }

    /// The owner's name, after the tag of their group; the object's own name when it has no owner.
    virtual std::string DisplayName() const;

    /// Nothing once the state has expired.
    std::optional<int> ActiveState() const;

    virtual bool OwnedByMe() const;
    /// False for the player's own.
    virtual bool OwnedByMyClanMember() const;
    bool OwnedByMeOrMyClanMember() const { return OwnedByMe() || OwnedByMyClanMember(); }

    /// The first of that type, or null.
    Ref<RealmComponent> GetRealmComponent(RealmComponentType type) const;
    uint64_t GetAccumulatedComponentSize(RealmComponentType type) const;
    uint64_t GetReinforcementCap(bool offensive) const;
    uint64_t GetReinforcementSize(bool offensive) const;
    std::optional<AvatarInfo> GetAvatarInfo(RealmComponentUserAvatarTypeId slot) const;
    ScopeInfo GetScope() const;

    static void Describe(Fields<RealmObject>& fields);

protected:
    /// One slot of the description; nothing when the description ends before it.
    std::optional<std::string_view> Slot(int index) const;
    std::string TextSlot(int index) const { return std::string(Slot(index).value_or("")); }

    /// An integer or an enumeration; nothing when the slot is missing, empty or no such number.
    template <class T>
    std::optional<T> NumberSlot(int index) const {
        const auto number = TryParse<std::conditional_t<std::is_enum_v<T>, int, T>>(Slot(index).value_or(""));
        return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
    }
};

} // namespace Pellory
