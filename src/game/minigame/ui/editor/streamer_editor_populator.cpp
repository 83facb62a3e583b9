#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "foundation/pools/object_pool.h"
#include "foundation/utility/zip_extensions.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/editor/streamer_level_editor.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// The level editor of the streamer game. Designers use it to edit levels on the device, and to export and import
/// levels as text.
class StreamerEditorPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<StreamerEditorPopulator>& fields);

protected:
    void RuntimeInitialize() override;

private:
    void NextLevel();
    void PreviousLevel();
    void NewLevel();
    void DuplicateLevel();
    void DeleteLevel();
    void SerializeLevel();
    void CompressAndSerializeLevel();
    void DeserializeLevel() { ReadLevel(/*isCompressed=*/false); }
    void DecompressAndDeserializeLevel() { ReadLevel(/*isCompressed=*/true); }

    void ReadLevel(bool isCompressed);
    void AddAndSelect(const Ref<Streamer::Level>& level);
    const Ref<Streamer::Level>& SelectedLevel() const {
        return streamerSettings->levels.at(streamerSettings->selectedLevel);
    }
    /// Clamps the index of the selected level to the existing levels.
    void ClampSelectedLevel();
    /// Saves the levels that were created on this device, and creates a new form for the selected level.
    void SaveAndRebuildForm();

    Handle<ObjectPool> editorPool;
    Handle<SceneNode> parentContainer;
    Ref<StreamerSettings> streamerSettings;
    Handle<InputField> levelJsonDataInput;
    Handle<StreamerLevelEditor> levelEditor;
    Handle<MiniGameFloatField> selectedLevelField;
};

} // namespace

using Streamer::Level;

namespace {

void ShowToast(const char* message) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, LocalizedString(message));
}

} // namespace

void StreamerEditorPopulator::Describe(Fields<StreamerEditorPopulator>& fields) {
    using Self = StreamerEditorPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("pool", &Self::editorPool)
        .Add("container", &Self::parentContainer)
        .Add("settings", &Self::streamerSettings)
        .Add("text", &Self::levelJsonDataInput);
}

void StreamerEditorPopulator::RuntimeInitialize() {
    AddCallback("on_next", [this] { NextLevel(); });
    AddCallback("on_previous", [this] { PreviousLevel(); });
    AddCallback("on_new", [this] { NewLevel(); });
    AddCallback("on_duplicate", [this] { DuplicateLevel(); });
    AddCallback("on_delete", [this] { DeleteLevel(); });
    AddCallback("on_save", [this] { streamerSettings->Save(); });
    AddCallback("on_export", [this] { SerializeLevel(); });
    AddCallback("on_export_compressed", [this] { CompressAndSerializeLevel(); });
    AddCallback("on_import", [this] { DeserializeLevel(); });
    AddCallback("on_import_compressed", [this] { DecompressAndDeserializeLevel(); });

    streamerSettings->Initialize();
    selectedLevelField = MiniGameForm(editorPool).CreateField<MiniGameFloatField>(*parentContainer);
    selectedLevelField->Setup("SelectedLevel", ToText(streamerSettings->selectedLevel));
    // Entering a number only changes the selection. The form shows the old level until `SaveAndRebuildForm` runs.
    selectedLevelField->OnUpdated = {this, [this](float number) {
                                         streamerSettings->selectedLevel = SaturatingCast<int>(RoundHalfToEven(number));
                                         ClampSelectedLevel();
                                     }};
    // Creates the form. This also saves the levels, which isn't necessary here.
    SaveAndRebuildForm();
}

void StreamerEditorPopulator::NextLevel() {
    if (streamerSettings->selectedLevel >= streamerSettings->LevelsCount() - 1)
        return;
    ++streamerSettings->selectedLevel;
    SaveAndRebuildForm();
}

void StreamerEditorPopulator::PreviousLevel() {
    if (streamerSettings->selectedLevel <= 0)
        return;
    --streamerSettings->selectedLevel;
    SaveAndRebuildForm();
}

void StreamerEditorPopulator::NewLevel() {
    AddAndSelect(New<Level>());
}

void StreamerEditorPopulator::DuplicateLevel() {
    AddAndSelect(SelectedLevel()->CreateCopy());
}

void StreamerEditorPopulator::DeleteLevel() {
    const int selectedLevel = streamerSettings->selectedLevel;
    // Refuses to delete a shipped level. The first levels in the list count as shipped, and aren't saved. If one of
    // them were deleted, the first level that was created on this device would take its place, and would no longer be
    // saved.
    if (streamerSettings->IsShipped(selectedLevel))
        return ShowToast("This level is shipped with the game and cannot be deleted.");
    streamerSettings->levels.erase(streamerSettings->levels.begin() + selectedLevel);
    SaveAndRebuildForm();
}

void StreamerEditorPopulator::AddAndSelect(const Ref<Level>& level) {
    streamerSettings->AddLevel(level);
    streamerSettings->selectedLevel = streamerSettings->LevelsCount() - 1;
    SaveAndRebuildForm();
}

void StreamerEditorPopulator::SerializeLevel() {
    levelJsonDataInput->SetText(StreamerSettings::WriteLevel(*SelectedLevel()));
}

void StreamerEditorPopulator::CompressAndSerializeLevel() {
    levelJsonDataInput->SetText(ZipExtensions::CompressToBase64(StreamerSettings::WriteLevel(*SelectedLevel())));
}

void StreamerEditorPopulator::ReadLevel(bool isCompressed) {
    try {
        const std::string text = levelJsonDataInput->GetText();
        AddAndSelect(StreamerSettings::ReadLevel(isCompressed ? ZipExtensions::DecompressFromBase64(text) : text));
    } catch (const std::exception& error) {
        Logging::LogException(error, "The text is not a level.");
        ShowToast("The text is not a level.");
    }
}

void StreamerEditorPopulator::ClampSelectedLevel() {
    streamerSettings->selectedLevel =
        std::clamp(streamerSettings->selectedLevel, 0, streamerSettings->LevelsCount() - 1);
    selectedLevelField->SetInput(ToText(streamerSettings->selectedLevel));
}

void StreamerEditorPopulator::SaveAndRebuildForm() {
    // Adding or deleting a level ends with this function, so the levels are saved here.
    streamerSettings->Save();
    // Corrects the selected index, because the last level may have been deleted.
    ClampSelectedLevel();
    if (levelEditor)
        MiniGameForm::Remove(levelEditor->Node());
    levelEditor = MiniGameForm(editorPool).CreateField<StreamerLevelEditor>(*parentContainer);
    levelEditor->Setup(editorPool, SelectedLevel(), streamerSettings->selectedLevel);
}

const Registration streamerEditorPopulator([](TypeRegistry& types) { types.Add<StreamerEditorPopulator>(); });

} // namespace Pellory
