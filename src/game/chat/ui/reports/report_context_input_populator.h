#pragma once

#include "game/chat/model/chat_api.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Lets the player say what is wrong with a message, and sends the report.
class ReportContextInputPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

    void OnInputReportContext(const std::string& context);
    void OnSubmitReportContext(const std::string& context);
    void Send(const std::string& context);

    /// All but its context.
    MessageReport report;
    Callback<> onMessagesUpdated;
    int reportContextMaxLength = 0;
    int reportContextMinLength = 0;
};

} // namespace Pellory
