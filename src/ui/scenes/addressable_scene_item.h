#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Nuvo {

/// Describes a scene that can be presented. The scene's state is recorded under this asset's name.
class AddressableSceneItem : public Asset {
public:
    /// What the loading screen says. The progress texts get the current amount and the total.
    struct SequenceSet {
        LocalizedString loadingText;
        LocalizedString loadingProgressText;
        LocalizedString warmupText;
        LocalizedString warmupProgressText;
        LocalizedString unloadingText;

        static void Describe(Fields<SequenceSet>& fields);
    };

    const SequenceSet& CurrentSequence();
    void RandomizeCurrentSequence();

    static void Describe(Fields<AddressableSceneItem>& fields);

    /// The scene's address.
    std::string sceneName;
    /// Keys whose dependencies are downloaded with the scene.
    std::vector<std::string> requiredAdressableGroups;

    bool allowPreload = false;
    int maxPreloadAttempts = 1;
    int preloadDelayInSeconds = 0;

    /// Where the bar stands as a presentation, its download and its preparation begin.
    float preloadProgressBarPercent = 0.1f;
    float unloadProgressBarPercent = 0.25f;
    float loadingProgressBarPercent = 0.9f;

private:
    std::vector<SequenceSet> sequences;
    std::optional<SequenceSet> currentSequence;
};

} // namespace Nuvo
