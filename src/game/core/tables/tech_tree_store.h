#pragma once

#include "app/stores/base_store.h"
#include "engine/frame/routine.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/tech_tree_update.h"
#include "observation/simple_observable.h"
#include "runtime/event.h"

#include <filesystem>

namespace Pellory {

/// The steps of loading the tables, either from the cache ("patched") or from a copy that can ship with the build
/// ("bundled" and "loaded").
NAMED_ENUM(DeserializationStatus, deserializingPatchedData, deserializingPatchedDataError,
           deserializingPatchedDataSuccess, loadingBundledData, loadingBundledDataError, deserializingLoadedData,
           deserializingLoadedDataError, deserializingLoadedDataSuccess, deserializingFailed);

/// Stores the configuration tables. Tables from answers don't take effect at once: `OnTechTreeUpdateCompleteAsync`
/// applies them all together, after a login or a resume.
class TechTreeStore : public BaseStore<TechTreeStore> {
public:
    using AttributeGroupSets = Dictionary<std::string, Dictionary<std::string, std::vector<Ref<AttributeGroup>>>>;
    using StatusCallback = Completion<void(DeserializationStatus)>;

    /// An update of the tables needs the code of its language, which can arrive after the tables. The store checks
    /// every 50 ms whether the code has arrived. After this many checks, it gives up, and asks the player to restart
    /// the game.
    static constexpr int MAX_TECH_TREE_UPDATE_DELAY_COUNT = 50;
    static constexpr const char* BUNDLED_TECH_TREE_ADDRESS = "Data/TechTree/Branch";

    /// Returns the tables, as in `TechTreeStore::Tables().items[id]`. Throws `NullReferenceError` if there are none.
    static const AccessibleTechTree& Tables() { return *Instance().techTree; }
    /// Returns the tables, or null if there are none. Don't store the pointer, because an update may replace the
    /// object.
    static const AccessibleTechTree* TryTables() { return TryInstance() ? Instance().techTree.Get() : nullptr; }

    /// Returns the version of the client's tables, so that the server needn't send them again. Returns 0 if there are
    /// no tables in the current language, so that the server sends all of them.
    static int VersionToUpdateFrom();

    static std::filesystem::path PatchedTechTreePath();

    /// Starts to collect the tables that answers contain. Call this when all stores exist.
    void Initialize();

    /// Applies the collected tables, unless they are outdated. Then writes all tables to the cache, except after a
    /// partial update, and invokes `OnTechTreeUpdated`.
    Ref<Task> OnTechTreeUpdateCompleteAsync();
    /// The task that `OnTechTreeUpdateCompleteAsync` last returned.
    const Ref<Task>& LastUpdateTask() const { return lastUpdateTask; }
    /// Merges the update into the tables. If there are no tables yet, or if they are in another language, the update
    /// becomes the new tables.
    void UpdateTechTree(const Ref<TechTree>& update);
    void InvokeTechTreeUpdatedEvent() const { OnTechTreeUpdated.Invoke(techTree); }

    /// Loads the tables from the cache, or else a copy that can ship with the build. That copy is only used if
    /// `useBundledTechtree` is set and the game's language is English.
    Ref<Task> Deserialize(StatusCallback onStatus = {});
    /// Writes the tables to the cache, in place of the previous ones.
    Ref<Task> SerializeAsync();
    /// Deletes the cache, and removes the tables from the store.
    Ref<Task> ClearLocalTechTreeData();

    /// Null while there are no tables. Only the store sets it.
    Ref<AccessibleTechTree> techTree;
    /// Invoked after the tables have been loaded or updated. The argument is `techTree`, which may be null.
    Event<const Ref<AccessibleTechTree>&> OnTechTreeUpdated;
    /// Meant for changes of the attribute groups, but the store never notifies these observers. Observe
    /// `OnTechTreeUpdated` instead.
    SimpleObservable<AttributeGroupSets> OnAttributeGroupSetsUpdated;

private:
    void OnTechTreeVersionUpdate(int version);
    void OnTechTreeIsPartialUpdate(bool isPartial);
    void OnTechTreeLanguageUpdate(const std::optional<std::string>& code);

    Routine ApplyPendingTables(Ref<Task> earlierUpdateTask);
    Routine AwaitLanguageOrTimeout();
    bool ShouldApply(const TechTree& update) const;
    bool CanMerge(const TechTree& update) const { return techTreeData && DoesUpdateLanguageMatch(update); }
    bool DoesUpdateLanguageMatch(const TechTree& update) const;

    void ReplaceTables(const Ref<TechTree>& tables);
    bool ReplaceTablesIfValid(const Ref<TechTree>& tables);
    void ResetTechTreeData();

    Routine Load(StatusCallback reportStatus);
    Routine LoadCached(StatusCallback reportStatus);
    Routine LoadBundled(StatusCallback reportStatus);
    Routine Clear();
    void ReportFailedLoad(const StatusCallback& reportStatus) const;

    Ref<TechTree> techTreeData;
    TechTreeUpdate pendingUpdate;
    Ref<Task> lastUpdateTask = Task::Completed();
    /// Whether the task `lastUpdateTask` is still waiting to apply the tables in `pendingUpdate`. It will also handle
    /// tables that arrive until then, so they need no other task.
    bool isUpdateTaskWaiting = false;
};

} // namespace Pellory
