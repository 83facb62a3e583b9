#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;

/// Shows the loot that one of the player's marches carries, and how much of it other players could take. The view
/// closes when the march has ended.
class MarchLootPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<March>& march) { return {march}; }

    static void Describe(Fields<MarchLootPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMarchUpdate();
    void PopulateUserMarchRewards();
    void OnDetail(const ListRef& args);
    DictionaryRef GetProtectedCapContext() const;

    ViewLayerPair rewardCapDetailBubbleView;
    /// The area in which the bubble with the details of a reward must fit.
    Handle<RectTransform> rewardCapDetailBubbleBounds;

    Ref<March> march;
};

} // namespace Pellory
