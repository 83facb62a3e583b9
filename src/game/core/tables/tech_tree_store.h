#pragma once

#include "app/stores/base_store.h"
#include "engine/frame/routine.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/tech_tree_update.h"
#include "observation/simple_observable.h"
#include "runtime/event.h"

#include <filesystem>

namespace Pellory {

/// How far a load has come. "Patched" is the cache, and "bundled" or "loaded" the shipped copy.
NAMED_ENUM(DeserializationStatus, deserializingPatchedData, deserializingPatchedDataError,
           deserializingPatchedDataSuccess, loadingBundledData, loadingBundledDataError, deserializingLoadedData,
           deserializingLoadedDataError, deserializingLoadedDataSuccess, deserializingFailed);

/// Holds the configuration tables. Those in answers are only collected; they take effect when a
/// login or a resume completes the update.
class TechTreeStore : public BaseStore<TechTreeStore> {
public:
    using AttributeGroupSets = Dictionary<std::string, Dictionary<std::string, std::vector<Ref<AttributeGroup>>>>;
    using StatusCallback = Completion<void(DeserializationStatus)>;

    /// How often to wait 50 ms for an update's language.
    static constexpr int MAX_TECH_TREE_UPDATE_DELAY_COUNT = 50;
    static constexpr const char* BUNDLED_TECH_TREE_ADDRESS = "Data/TechTree/Branch";

    /// `TechTreeStore::Tables().items[id]`. Throws `NullReferenceError` while there are none.
    static const AccessibleTechTree& Tables() { return *Instance().techTree; }
    /// Null while there are none. Not to be stored.
    static const AccessibleTechTree* TryTables() { return TryInstance() ? Instance().techTree.Get() : nullptr; }

    /// The server sends what is newer. That is everything for a client without tables in the current language, since an
    /// update in another one takes their place.
    static int VersionToAskFrom();

    static std::filesystem::path PatchedTechTreePath();

    /// Starts collecting, once all stores exist.
    void Initialize();

    /// Applies what has been collected unless it is stale, caches it if complete, and announces it.
    Ref<Task> OnTechTreeUpdateCompleteAsync();
    /// Of the latest update, with its caching.
    const Ref<Task>& LastCompletion() const { return lastCompletion; }
    /// Merges the update, or adopts it whole when there are no tables in its language.
    void UpdateTechTree(const Ref<TechTree>& update);
    void InvokeTechTreeUpdatedEvent() const { OnTechTreeUpdated.Invoke(techTree); }

    /// Loads the cache, or else the shipped copy, or else leaves the store without tables.
    Ref<Task> Deserialize(StatusCallback onStatus = {});
    /// Replaces the cache.
    Ref<Task> SerializeAsync();
    /// Deletes the cache and drops the tables.
    Ref<Task> ClearLocalTechTreeData();

    /// Null while there are no tables. Only the store sets it.
    Ref<AccessibleTechTree> techTree;
    /// Gets `techTree`, null or not.
    Event<const Ref<AccessibleTechTree>&> OnTechTreeUpdated;
    /// It can be observed, but the store announces nothing on it.
    SimpleObservable<AttributeGroupSets> OnAttributeGroupSetsUpdated;

private:
    void OnTechTreeVersionUpdate(int version);
    void OnTechTreeIsPartialUpdate(bool isPartial);
    void OnTechTreeLanguageUpdate(const std::optional<std::string>& code);

    Routine CompleteUpdate(Ref<Task> earlierCompletion);
    Routine AwaitLanguage();
    bool ShouldApply(const TechTree& update) const;
    bool CanMerge(const TechTree& update) const { return techTreeData && DoesUpdateLanguageMatch(update); }
    bool DoesUpdateLanguageMatch(const TechTree& update) const;

    void Adopt(const Ref<TechTree>& tables);
    bool ValidateTechTree(const Ref<TechTree>& tables);
    void ResetTechTreeData();

    Routine Load(StatusCallback report);
    Routine LoadPatched(StatusCallback report);
    Routine LoadBundled(StatusCallback report);
    Routine Clear();
    void FailLoad(const StatusCallback& report) const;

    Ref<TechTree> techTreeData;
    TechTreeUpdate pending;
    Ref<Task> lastCompletion = Task::Completed();
    /// Whether `lastCompletion` has yet to take the pending update.
    bool isCompletionWaiting = false;
};

} // namespace Pellory
