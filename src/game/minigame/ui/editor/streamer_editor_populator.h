#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/streamer_settings.h"

namespace Engine {
class InputField;
}

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

class MiniGameFloatField;
class StreamerLevelEditor;

/// Lets a designer change the streamer game's levels on the device, and hand them on as texts.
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
    void DeserializeLevel() { ReadLevel(false); }
    void DecompressAndDeserializeLevel() { ReadLevel(true); }

    void ReadLevel(bool isCompressed);
    void AddAndSelect(const Ref<Streamer::Level>& level);
    const Ref<Streamer::Level>& SelectedLevel() const {
        return streamerSettings->levels.at(streamerSettings->selectedLevel);
    }
    /// Keeps the selection within the levels.
    void ValidateLevel();
    /// Saves, and shows the form of the selected level.
    void ResetLevel();

    Handle<ObjectPool> editorPool;
    Handle<SceneNode> parentContainer;
    Ref<StreamerSettings> streamerSettings;
    Handle<InputField> levelJsonDataInput;
    Handle<StreamerLevelEditor> levelEditor;
    Handle<MiniGameFloatField> selectedLevelField;
};

} // namespace Pellory
