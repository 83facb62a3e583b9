/*
 * Tracks which furniture is still new to the player, and writes the sets behind this to the
 * storage on the device. `LoadViewState` fills the sets, and the queries then combine them with
 * the player's pieces and the current tables. The queries by slot or entity type pass a predicate
 * on `Equipment` to two helpers, one for the player's pieces and one for products on sale. Where a
 * marking function notifies observers, it first changes and saves the set, so that the observers
 * already read the new state.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"

namespace Pellory {
namespace {

// The lambda captures by value, so the predicate owns a copy of the slot id and may outlive the
// string that the caller passed.
auto FitsSlot(EntityType entityType, const std::string& slotId) {
    return [=](const Equipment& equipment) {
        return PelloryEquipmentExtension::IsEquipable(equipment, entityType, slotId);
    };
}

/// Returns the keys of the products on sale whose equipment fulfils `predicate`.
std::vector<EquipmentProductKey> ProductsWhere(const std::function<bool(const Equipment&)>& predicate) {
    // Without tables, the list is empty. `MarkProductsViewed` then returns before it saves or
    // notifies.
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables)
        return {};
    std::vector<EquipmentProductKey> keys;
    for (const auto& [equipmentId, products] : tables->equipmentProducts) {
        // The null check must come first because the predicate takes a reference. One test per
        // equipment id covers all products of this furniture.
        if (const Ref<Equipment>& equipment = tables->equipment[equipmentId]; !equipment || !predicate(*equipment))
            continue;
        for (const auto& [productId, product] : products) {
            if (product && EquipmentProductExtension::IsOnSale(*product))
                keys.push_back(EquipmentProductExtension::ToTuple(*product));
        }
    }
    return keys;
}

template <class T>
void Load(const IPersistentKeyValueStorage& storage, const char* key, HashSet<T>& items) {
    // Because the set is cleared before the read, a damaged list leaves it empty, and nothing from
    // a previously used storage remains.
    items.Clear();
    try {
        items.AddAll(storage.GetList<T>(key, {}));
    } catch (const DataError& error) {
        // This data only says what the player has already seen, so an error in it must not prevent the login.
        Logging::LogWarning("Ignoring a damaged preference: {0}", error.what());
    }
}

} // namespace

// Loads which furniture is marked as new. The first set contains the player's new pieces. The others contain what is no
// longer new in lists of products, in the reveal of rewards, and at the slots of rooms.
void EquipmentStore::LoadViewState() {
    BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    // A repeated call with the same storage must not overwrite the sets in memory. A different
    // storage object makes all four sets load again.
    const bool isAlreadyLoaded = persistentKeyValueStorage == storage;
    if (!storage || isAlreadyLoaded)
        return;
    // This must happen before `MarkAllEquipmentProductsViewed` runs below, since `Save` does
    // nothing while the storage is null.
    persistentKeyValueStorage = storage;
    Load(*storage, KEY_UNVIEWED_EQUIPMENT_INSTANCES, unviewedEquipmentInstanceIds);
    Load(*storage, KEY_VIEWED_EQUIPMENT_PRODUCTS, viewedEquipmentProducts);
    Load(*storage, KEY_UNBOXED_EQUIPMENT_IDS, unboxedEquipmentIds);
    Load(*storage, KEY_PREVIEWED_EQUIPMENT_IDS, previewedEquipments);
    // On a new device, nothing is saved yet. Without this step, all furniture on sale would count as new.
    if (viewedEquipmentProducts.IsEmpty())
        MarkAllEquipmentProductsViewed();
}

template <class T>
void EquipmentStore::Save(const char* key, const HashSet<T>& items) {
    // Writes the whole set, not just the change. Without a storage, the change stays in memory
    // until `LoadViewState` replaces the set.
    if (persistentKeyValueStorage)
        persistentKeyValueStorage->SetList(key, items.ToVector());
}

bool EquipmentStore::IsUnviewedEquipmentInstance(int64_t instanceId) const {
    return unviewedEquipmentInstanceIds.Contains(instanceId);
}

bool EquipmentStore::IsUnviewedEquipmentProduct(const EquipmentProduct& product) const {
    // This set lists what is no longer new, so an unknown product counts as new. For pieces it is
    // the other way round: their set lists the new ones.
    return !viewedEquipmentProducts.Contains(EquipmentProductExtension::ToTuple(product));
}

bool EquipmentStore::ExistsUnviewedEquipmentForEntityType(EntityType entityType) const {
    const auto fits = [=](const Equipment& equipment) {
        return PelloryEquipmentExtension::IsEquipable(equipment, entityType);
    };
    // The products are only searched if no new piece fits.
    return !UnviewedInstanceIds(fits).IsEmpty() || !EquipmentIdsOfUnviewedProducts(fits).IsEmpty();
}

bool EquipmentStore::ExistsUnviewedEquipmentInSlot(EntityType entityType, const std::string& slotId) const {
    return ExistsUnviewedEquipmentInstancesInSlot(entityType, slotId) ||
           ExistsUnviewedEquipmentProductsInSlot(entityType, slotId);
}

bool EquipmentStore::ExistsUnviewedEquipmentInstancesInSlot(EntityType entityType, const std::string& slotId) const {
    return !GetUnviewedEquipmentInstanceIdsInSlot(entityType, slotId).IsEmpty();
}

bool EquipmentStore::ExistsUnviewedEquipmentProductsInSlot(EntityType entityType, const std::string& slotId) const {
    return !GetUnviewedEquipmentProductIdsInSlot(entityType, slotId).IsEmpty();
}

bool EquipmentStore::ExistsUnviewedEquipmentPreviewInSlot(EntityType entityType, const std::string& slotId) const {
    return !UnpreviewedIds(entityType, slotId).IsEmpty();
}

HashSet<int64_t> EquipmentStore::GetUnviewedEquipmentInstanceIdsInSlot(EntityType entityType,
                                                                       const std::string& slotId) const {
    return UnviewedInstanceIds(FitsSlot(entityType, slotId));
}

HashSet<int64_t> EquipmentStore::GetUnviewedEquipmentProductIdsInSlot(EntityType entityType,
                                                                      const std::string& slotId) const {
    return EquipmentIdsOfUnviewedProducts(FitsSlot(entityType, slotId));
}

HashSet<int64_t> EquipmentStore::UnviewedInstanceIds(const EquipmentPredicate& predicate) const {
    HashSet<int64_t> ids;
    // An id without a known equipment is left out of the result but stays in the set.
    // `MarkEquipmentInstancesViewedForSlot` removes such ids.
    for (const int64_t instanceId : unviewedEquipmentInstanceIds) {
        if (const Ref<Equipment> equipment = EquipmentOfStoredPiece(instanceId); equipment && predicate(*equipment))
            ids.Add(instanceId);
    }
    return ids;
}

HashSet<int64_t> EquipmentStore::EquipmentIdsOfUnviewedProducts(const EquipmentPredicate& predicate) const {
    HashSet<int64_t> ids;
    for (const EquipmentProductKey& product : ProductsWhere(predicate)) {
        // Several new products of one equipment give a single id. If equipment 7 has two unviewed
        // products, the result contains 7 once, so its size is not the number of products.
        if (!viewedEquipmentProducts.Contains(product))
            ids.Add(product.equipmentId);
    }
    return ids;
}

HashSet<int64_t> EquipmentStore::UnpreviewedIds(EntityType entityType, const std::string& slotId) const {
    // Contains the instance ids of pieces and, for products, equipment ids, just like `previewedEquipments`.
    HashSet<int64_t> ids = GetUnviewedEquipmentInstanceIdsInSlot(entityType, slotId);
    ids.AddAll(GetUnviewedEquipmentProductIdsInSlot(entityType, slotId));
    // Only the local copy shrinks, and the furniture remains unviewed. If 11 and 12 are unviewed
    // and 11 is already previewed, only 12 is left.
    ids.RemoveWhere([&](int64_t id) { return previewedEquipments.Contains(id); });
    return ids;
}

void EquipmentStore::MarkAllUserEquipmentIdsUnboxed() {
    // Rebuilds the set from the current pieces. Kinds that the player no longer has drop out, and
    // several pieces of one kind add one id.
    unboxedEquipmentIds.Clear();
    for (const auto& [instanceId, piece] : userEquipmentInstances)
        unboxedEquipmentIds.Add(piece->equipmentId);
    Save(KEY_UNBOXED_EQUIPMENT_IDS, unboxedEquipmentIds);
}

void EquipmentStore::ForgetUnboxedKindsWithoutPieces() {
    const auto isGone = [&](int64_t equipmentId) {
        // The store keeps an empty list after the last piece of a kind is gone, so this looks at
        // the list and not at whether the key exists.
        return userEquipmentInstancesByEquipmentId.Get(equipmentId).empty();
    };
    // After this, a forgotten kind counts as not unboxed if the player gets it again. Nothing is
    // written if no id was removed.
    if (unboxedEquipmentIds.RemoveWhere(isGone) > 0)
        Save(KEY_UNBOXED_EQUIPMENT_IDS, unboxedEquipmentIds);
}

void EquipmentStore::MarkEquipmentInstanceViewed(int64_t instanceId) {
    // `Remove` tells whether the id was in the set, so marking a piece a second time neither saves
    // nor notifies.
    if (unviewedEquipmentInstanceIds.Remove(instanceId))
        OnUnviewedInstancesChanged();
}

void EquipmentStore::MarkEquipmentInstancesViewedForSlot(EntityType entityType, const std::string& slotId) {
    const auto isViewedOrObsolete = [&](int64_t instanceId) {
        const Ref<Equipment> equipment = EquipmentOfStoredPiece(instanceId);
        // The activity check must stay on the left, as it keeps a missing equipment from being
        // dereferenced. It also removes obsolete ids regardless of the slot that was asked for.
        return !IsActiveRow(equipment) || PelloryEquipmentExtension::IsEquipable(*equipment, entityType, slotId);
    };
    if (unviewedEquipmentInstanceIds.RemoveWhere(isViewedOrObsolete) > 0)
        OnUnviewedInstancesChanged();
}

void EquipmentStore::OnUnviewedInstancesChanged() {
    Save(KEY_UNVIEWED_EQUIPMENT_INSTANCES, unviewedEquipmentInstanceIds);
    unviewedEquipmentInstancesObservable.NotifyObserversSafe();
    // `UnpreviewedIds` starts from the unviewed pieces, so a change to them can also change the
    // preview result.
    previewedEquipmentObservable.NotifyObserversSafe();
}

void EquipmentStore::MarkEquipmentProductsViewedForSlot(EntityType entityType, const std::string& slotId) {
    MarkProductsViewed(FitsSlot(entityType, slotId));
}

void EquipmentStore::MarkAllEquipmentProductsViewed() {
    // The pointer to the data member serves as a predicate that returns the value of `active`.
    // Products of inactive furniture are not marked, so they can still count as new if it becomes
    // active later.
    MarkProductsViewed(&Equipment::active);
}

void EquipmentStore::MarkProductsViewed(const EquipmentPredicate& predicate) {
    // The list may contain products that are already in the set. Adding them again has no effect
    // on the set.
    const std::vector<EquipmentProductKey> products = ProductsWhere(predicate);
    if (products.empty())
        return;
    viewedEquipmentProducts.AddAll(products);
    Save(KEY_VIEWED_EQUIPMENT_PRODUCTS, viewedEquipmentProducts);
    viewedEquipmentProductsObservable.NotifyObserversSafe();
    // `ExistsUnviewedEquipmentPreviewInSlot` depends on the viewed products, too.
    previewedEquipmentObservable.NotifyObserversSafe();
}

// Marks the new furniture for this slot as previewed, so that the slot no longer shows the badge for new furniture. It
// doesn't count as viewed yet.
void EquipmentStore::MarkEquipmentPreviewedForSlot(EntityType entityType, const std::string& slotId) {
    // Contains only what has not been previewed yet. A second call for the same slot therefore
    // finds nothing new and returns without saving or notifying.
    const HashSet<int64_t> newIds = UnpreviewedIds(entityType, slotId);
    if (newIds.IsEmpty())
        return;
    previewedEquipments.AddAll(newIds);
    Save(KEY_PREVIEWED_EQUIPMENT_IDS, previewedEquipments);
    previewedEquipmentObservable.NotifyObserversSafe();
}

} // namespace Pellory
