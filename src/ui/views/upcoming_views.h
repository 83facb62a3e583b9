#pragma once

#include "engine/assets/asset.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {

/// The views and scenes that the game leads to but does not ship yet: `data/settings/upcoming_views.xml`.
/// An address stops being upcoming once it has a file. One that is not listed fails like any other mistake.
class UpcomingViews final : public Asset {
public:
    static bool Contains(const std::string& address);
    /// Whether it has a file, or is listed.
    static bool IsKnown(const std::string& address);
    /// What the player is shown instead.
    static ViewLayerPair StandIn();

    static void Describe(Fields<UpcomingViews>& fields);

private:
    static Ref<UpcomingViews> Load();

    std::vector<std::string> addresses;
    ViewLayerPair standIn;
};

} // namespace Nuvo
