#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Nuvo {

/// Describes a scene that can be presented. `AddressableSceneManager` uses the name of this asset as the key for the
/// scene's state.
class AddressableSceneItem : public Asset {
public:
    /// The texts of the loading screen. The progress texts are format strings for the current and the total amount.
    struct SequenceSet {
        LocalizedString loadingText;
        LocalizedString loadingProgressText;
        LocalizedString warmupText;
        LocalizedString warmupProgressText;
        LocalizedString unloadingText;

        static void Describe(Fields<SequenceSet>& fields);
    };

    const SequenceSet& CurrentLoadingTexts();
    void RandomizeCurrentSequence();

    static void Describe(Fields<AddressableSceneItem>& fields);

    /// The scene's address.
    std::string sceneName;
    /// Addresses or labels of the assets that are downloaded together with the scene.
    std::vector<std::string> requiredAdressableGroups;

    bool allowPreload = false;
    int maxPreloadAttempts = 1;
    int preloadDelayInSeconds = 0;

    /// The position of the progress bar, from 0 to 1, while the previous scene is being closed.
    float preloadProgressBarPercent = 0.1f;
    /// The position of the progress bar, from 0 to 1, when the download of this scene begins.
    float unloadProgressBarPercent = 0.25f;
    /// The position of the progress bar, from 0 to 1, when the download of this scene is complete.
    float loadingProgressBarPercent = 0.9f;

private:
    std::vector<SequenceSet> sequences;
    std::optional<SequenceSet> currentSequence;
};

} // namespace Nuvo
