#pragma once

#include "game/minigame/model/streamer_settings.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// The home's way into the mini game, shown while the story offers a level that is still to be won.
class MiniGameAvailabilityPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<MiniGameAvailabilityPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnAvailabilityChanged();
    std::optional<int> FirstPlayableLevel() const;
    void StartMiniGame() const;

    ViewLayerPair miniGameViewPair;
    Ref<StreamerSettings> streamerSettings;
    std::optional<int> currentLevel;
};

} // namespace Pellory
