#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct MarchDisplaySetting;
struct UserHeroShallow;

/// Shows one march inside a building: its owner, the health of its hero, and what the player can do about it. The view
/// closes when the march leaves.
class PlayerMarchPreviewPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<March>& march);

    static void Describe(Fields<PlayerMarchPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMarchUpdate();
    void PopulateHero();
    void FetchHeroRecord();
    void PopulateHeroRecord(const Ref<UserHeroShallow>& hero);

    void OnCauseDrama();
    void OnViewProfile();
    void OnRecall();

    ViewLayerPair marchSelectViewLayerPair;
    ViewLayerPair profileViewLayerPair;
    Ref<MarchDisplaySetting> marchSettings;

    Ref<March> march;
    int heroType = 0;
};

} // namespace Pellory
