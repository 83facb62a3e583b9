#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// Contains the texts of the splash screen and the loading screen during the start-up, and says how full the progress
/// bar is after each part of the start-up.
class LoadingDisplaySetting final : public Asset {
public:
    static constexpr int TOTAL_STAGES = 5;
    static constexpr int STAGE_INITIALIZE_TECH_TREE = 1;
    static constexpr int STAGE_LOGIN = 2;
    static constexpr int STAGE_FETCH_TECH_TREE = 3;
    static constexpr int STAGE_LOAD_PESISTENT_SCENE = 4;
    static constexpr int STAGE_LOAD_HOME_SCENE = 5;

    /// One text for each stage. The texts of a set belong together, since the player reads them one after another.
    struct SequenceSet {
        LocalizedString deserializeTechTree = "Grabbing Local Data...";
        LocalizedString startLogin = "Logging In...";
        LocalizedString fetchTechTree = "Updating Game Data...";
        LocalizedString loadPersistentScene = "Success! Loading Persistent...";
        LocalizedString loadHomeScene = "Going Home...";

        static void Describe(Fields<SequenceSet>& fields);
    };

    void RandomizeCurrentSequence();

    /// Returns the text with the number of its stage, such as "[2/5] Logging In...".
    std::string StageText(int stage, const std::string& text) const;

    std::string DeserializeTechTreeText() const { return currentTexts.deserializeTechTree; }
    std::string StartLoginText() const { return currentTexts.startLogin; }
    std::string FetchTechTreeText() const { return currentTexts.fetchTechTree; }
    std::string LoadPersistentSceneText() const { return currentTexts.loadPersistentScene; }
    std::string LoadHomeSceneText() const { return currentTexts.loadHomeScene; }
    std::string DeserializeTechTreeError() const;
    std::string DeserializeTechTreeSuccess() const;
    /// This and the next function return format strings, which take the completed amount and the total.
    std::string FetchTechTreeProgress() const { return FetchTechTreeText() + std::string(progressSuffix); }
    std::string LoadHomeSceneProgressText() const { return LoadHomeSceneText() + std::string(progressSuffix); }

    static void Describe(Fields<LoadingDisplaySetting>& fields);

    LocalizedString createAccount = "Creating Your Account...";
    LocalizedString loadingBundledTechTree = "Loading Bundled Data...";
    LocalizedString clearLocalTechTree = "Clearing Local Data...";
    LocalizedString checkAssetUpdates = "Checking For Asset Updates...";
    /// This and the next two members are format strings, which take the error message and the remaining seconds.
    LocalizedString createAccountFailure = "{0} - Could Not Create :(\nRetrying In {1}...";
    LocalizedString retryLoadingHomeScene = "{0}\nRetrying In {1}...";
    LocalizedString retryLogin = "{0}\nRetrying In {1}...";

    /// This and the next four members say how full the progress bar is after each part of the start-up, from 0 to 1.
    float stageInitializeTechTreeCompletedPercentage = 0.1f;
    float stageLoginCompletedPercentage = 0.15f;
    float stageDownloadTechTreeCompletedPercentage = 0.45f;
    float stageUpdateAssetsCompletedPercentage = 0.5f;
    float stageLoadPersistentSceneCompletedPercentage = 0.55f;

private:
    LocalizedString prefix = "[{0}/{1}] {2}";
    LocalizedString progressSuffix = " {0}/{1}";
    LocalizedString deserializeTechTreeError = "{0} Error";
    LocalizedString deserializeTechTreeSuccess = "{0} Success";
    /// `RandomizeCurrentSequence` chooses one of these sets as `currentTexts`.
    std::vector<SequenceSet> textSequences;
    SequenceSet currentTexts;
};

} // namespace Pellory
