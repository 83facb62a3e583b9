/*
 * Maps the fields of a scene's asset to their names in the data, and picks the texts for its
 * loading screen. One set of texts is drawn at random and kept, so all steps of a presentation
 * show texts that belong together until the next draw.
 */
#include "ui/scenes/addressable_scene_item.h"

#include "foundation/collections/list_extension.h"
#include "runtime/fields.h"

namespace Nuvo {

void AddressableSceneItem::SequenceSet::Describe(Fields<SequenceSet>& fields) {
    fields.Add("loadingText", &SequenceSet::loadingText)
        .Add("loadingProgressText", &SequenceSet::loadingProgressText)
        .Add("warmupText", &SequenceSet::warmupText)
        .Add("warmupProgressText", &SequenceSet::warmupProgressText)
        .Add("unloadingText", &SequenceSet::unloadingText);
}

const AddressableSceneItem::SequenceSet& AddressableSceneItem::CurrentLoadingTexts() {
    // Covers a caller that asks for texts before the first draw, when the optional is still empty.
    if (!currentSequence)
        RandomizeCurrentSequence();
    return *currentSequence;
}

void AddressableSceneItem::RandomizeCurrentSequence() {
    // An item without texts gets one set of empty ones, so that there is always an element to
    // draw.
    if (sequences.empty())
        sequences.emplace_back();
    currentSequence = ListExtension::GetRandomElement(sequences);
}

void AddressableSceneItem::Describe(Fields<AddressableSceneItem>& fields) {
    fields.Add("scene", &AddressableSceneItem::sceneName)
        .Add("sequences", &AddressableSceneItem::sequences)
        .Add("requiredGroups", &AddressableSceneItem::requiredAdressableGroups)
        .Add("allowPreload", &AddressableSceneItem::allowPreload)
        .Add("maxPreloadAttempts", &AddressableSceneItem::maxPreloadAttempts)
        .Add("preloadDelayInSeconds", &AddressableSceneItem::preloadDelayInSeconds)
        .Add("preloadProgressBarPercent", &AddressableSceneItem::preloadProgressBarPercent)
        .Add("unloadProgressBarPercent", &AddressableSceneItem::unloadProgressBarPercent)
        .Add("loadingProgressBarPercent", &AddressableSceneItem::loadingProgressBarPercent);
}

} // namespace Nuvo
