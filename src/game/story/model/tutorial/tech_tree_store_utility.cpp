/*
 * Works out from the first stage of each tutorial track whether the track can run, and keeps the
 * resulting set until the tables' version changes or a restart clears it.
 */
#include "game/story/model/tutorial/tech_tree_store_utility.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/records/tutorial_stage.h"

namespace Pellory {
namespace {

HashSet<int> PopulateValidTutorialTracks() {
    HashSet<int> tracks;
    for (const auto& [track, stages] : TechTreeStore::Tables().tutorials) {
        // Stages are numbered from 1. Later stages aren't checked, so a valid track may still
        // contain an inactive or incompatible one.
        const Ref<TutorialStage> first = stages.Get(1);
        if (IsActiveRow(first) && TutorialStageExtension::IsCompatible(*first))
            tracks.Add(track);
    }
    return tracks;
}

VersionedLazy<HashSet<int>> validTutorialTracks([] { return TechTreeStore::Tables().Version(); },
                                                &PopulateValidTutorialTracks);
const ResetOnRestart resetTracks([] { validTutorialTracks.Clear(); });

} // namespace

const HashSet<int>& TechTreeStoreUtility::ValidTutorialTracks() {
    return validTutorialTracks.GetValue();
}

} // namespace Pellory
