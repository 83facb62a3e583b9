#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/minigame/model/item_type.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Closes its own view, and opens the view of a mini game instead. For the streamer game, the parameter `data` of
/// `BuildArgs` is the index of the level.
class MiniGameLauncherPopulator final : public ViewWidgetPopulator {
public:
    struct MiniGameEntry {
        MiniGameType type = MiniGameType();
        ViewLayerPair pairAsset;

        static void Describe(Fields<MiniGameEntry>& fields);
    };

    static ListRef BuildArgs(MiniGameType type, int data) { return {type, data}; }

    static void Describe(Fields<MiniGameLauncherPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;

private:
    std::vector<MiniGameEntry> games;
};

} // namespace Pellory
