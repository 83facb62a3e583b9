#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;

/// What one of the player's marches carries home, and what of it could be looted on the way. It closes when the march
/// has gone.
class MarchLootPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const Ref<March>& march) { return {march}; }

    static void Describe(Fields<MarchLootPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMarchUpdate();
    void PopulateUserMarchRewards();
    void OnDetail(const ValueList& args);
    ValueDictionary ProtectedCapContext() const;

    ViewLayerPair rewardCapDetailBubbleView;
    /// Keeps the bubble within the popup.
    Handle<RectTransform> rewardCapDetailBubbleBounds;

    Ref<March> march;
};

} // namespace Pellory
