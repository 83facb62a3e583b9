#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Asks why the player reports a message. It passes on what it was opened with, and the reason.
class ReportChooseReasonPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ReportChooseReasonPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

    std::string message;
    int64_t messageTimestamp = 0;
    std::optional<int> reportedUserId;
    std::optional<int> targetedUserId;
    int source = 0;
    Callback<> onMessagesUpdated;
    ViewLayerPair reportedMessageContextView;
};

} // namespace Pellory
