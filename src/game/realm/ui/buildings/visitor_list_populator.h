/*
 * A visitor list for one building, which callers name either by its record or by its coordinate.
 * The flag given along with it narrows the list to marches in the lobby, and both values live in
 * the populator as the choice that its list depends on.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct March;
struct MultiSite;

/// Lists all heroes who are in a building, or only those in its lobby.
class VisitorListPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<MultiSite>& building, bool onlyShowLobbyMarches);
    static ListRef BuildArgs(RealmCoordinate building, bool onlyShowLobbyMarches);

    static void Describe(Fields<VisitorListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void Refresh();
    void RecallMarch(const Ref<March>& march);

    ViewLayerPair visitorPreviewView;
    LocalizedString lobbyVisitorTitle;
    LocalizedString allVisitorTitle;

    // Holds the empty coordinate, not that of some building, until one has been set.
    RealmCoordinate xy = RealmCoordinate::Empty();
    bool onlyShowLobbyMarches = false;
    TimedRefresh scheduledRefresh;
};

} // namespace Pellory
