/*
 * Declares the view in which a designer picks a type of game and a level with two dropdowns, and
 * then starts the level or opens the editor.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/streamer_settings.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Dropdown;
}

namespace Pellory {

/// Lets a designer play any level. With a type and a level for arguments, it starts that one at once.
class MiniGameSelectLevelPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MiniGameSelectLevelPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<MiniGameSettings> GetMiniGameSettings(MiniGameType type) const;
    void UpdateDropdowns();
    static void SetupDropdown(Dropdown& dropdown, const std::vector<std::string>& options, int selected);
    void OnGameUpdated(int index);
    void OnLevelUpdated(int index);
    void StartMiniGame(MiniGameType type, int level);

    ViewLayerPair miniGameViewPair;
    ViewLayerPair editorViewPair;
    Handle<Dropdown> gameTypeDropdown;
    Handle<Dropdown> selectedLevelDropdown;
    // `GetMiniGameSettings` searches this list by type, and returns null if no entry matches.
    std::vector<Ref<StreamerSettings>> gameSettings;
    // The type selected at first, and the fallback when the chosen type has no settings.
    MiniGameType defaultGameType = MiniGameType::STREAMER;
    // The entry of `gameSettings` that the dropdowns act on. It also stores the selected level.
    Ref<MiniGameSettings> currentSettings;
};

} // namespace Pellory
