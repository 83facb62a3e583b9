/*
 * Supplies the texts shown while the game starts. After the setting is read from data, one set of
 * stage texts is drawn at random and copied to `currentTexts`, from which the text functions then
 * read. The error, success and stage texts are built by putting these texts into format strings
 * that also come from the data.
 */
#include "game/common/scenes/loading_display_setting.h"

#include "engine/data/type_registry.h"
#include "foundation/collections/list_extension.h"
#include "runtime/fields.h"

namespace Pellory {

void LoadingDisplaySetting::SequenceSet::Describe(Fields<SequenceSet>& fields) {
    fields.Add("deserializeTechTree", &SequenceSet::deserializeTechTree)
        .Add("startLogin", &SequenceSet::startLogin)
        .Add("fetchTechTree", &SequenceSet::fetchTechTree)
        .Add("loadPersistentScene", &SequenceSet::loadPersistentScene)
        .Add("loadHomeScene", &SequenceSet::loadHomeScene);
}

void LoadingDisplaySetting::RandomizeCurrentSequence() {
    // Data without any sequences still has to give something to draw from. The added set keeps the
    // default texts of `SequenceSet`.
    if (textSequences.empty())
        textSequences.emplace_back();
    // One draw picks the whole set, so texts from different sets don't mix. They stay the same
    // until the next call.
    currentTexts = ListExtension::GetRandomElement(textSequences);
}

std::string LoadingDisplaySetting::StageText(int stage, const std::string& text) const {
    return Format(prefix, stage, TOTAL_STAGES, text);
}

std::string LoadingDisplaySetting::DeserializeTechTreeError() const {
    // With the default texts, "{0} Error" and "Grabbing Local Data..." give "Grabbing Local
    // Data... Error".
    return Format(deserializeTechTreeError, DeserializeTechTreeText());
}

std::string LoadingDisplaySetting::DeserializeTechTreeSuccess() const {
    return Format(deserializeTechTreeSuccess, DeserializeTechTreeText());
}

// The quoted names differ from some members, such as "sequences" for `textSequences`. The draw is
// hooked to `AfterRead` because `textSequences` is only filled by then.
void LoadingDisplaySetting::Describe(Fields<LoadingDisplaySetting>& fields) {
    using Self = LoadingDisplaySetting;
    // The fields that begin with "after" say how full the progress bar is. All others are texts of the start-up.
    fields.Add("stagePrefix", &Self::prefix)
        .Add("progressSuffix", &Self::progressSuffix)
        .Add("createAccount", &Self::createAccount)
        .Add("createAccountFailure", &Self::createAccountFailure)
        .Add("retryLoadingHomeScene", &Self::retryLoadingHomeScene)
        .Add("retryLogin", &Self::retryLogin)
        .Add("deserializeTechTreeError", &Self::deserializeTechTreeError)
        .Add("deserializeTechTreeSuccess", &Self::deserializeTechTreeSuccess)
        .Add("loadingBundledTechTree", &Self::loadingBundledTechTree)
        .Add("clearLocalTechTree", &Self::clearLocalTechTree)
        .Add("checkAssetUpdates", &Self::checkAssetUpdates)
        .Add("afterInitializeTechTree", &Self::stageInitializeTechTreeCompletedPercentage)
        .Add("afterLogin", &Self::stageLoginCompletedPercentage)
        .Add("afterDownloadTechTree", &Self::stageDownloadTechTreeCompletedPercentage)
        .Add("afterUpdateAssets", &Self::stageUpdateAssetsCompletedPercentage)
        .Add("afterLoadPersistentScene", &Self::stageLoadPersistentSceneCompletedPercentage)
        .Add("sequences", &Self::textSequences)
        .AfterRead(&Self::RandomizeCurrentSequence);
}

const Registration loadingDisplaySetting([](TypeRegistry& types) { types.Add<LoadingDisplaySetting>(); });

} // namespace Pellory
