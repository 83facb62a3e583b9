#pragma once

#include "engine/scene/component.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Stands beside the populator of a screen whose messages can be reported. It keeps the one that the player has
/// selected, and the time between two reports.
class ReportMessageBehaviour : public Component {
public:
    /// `refresh` fills the rows again.
    void Initialize(Callback<> refresh);

    void PopulateMessage(const ValueDictionary& row, int messageId) const;
    /// Selecting it again lets go of it.
    void SetSelectedMessageId(int messageId);

    /// The "on_report_clicked" callback. It takes the text, its timestamp, the ids of the reported and of the targeted
    /// user, the source, and when the player last reported something from there.
    void OnReportClicked(const ValueList& args);

    /// Below 1 when another report may be made.
    int64_t GetSecondsToNextReport(std::optional<int64_t> lastReportTimestamp) const;
    bool IsReportMessageCooldownExpired(std::optional<int64_t> lastReportTimestamp) const {
        return GetSecondsToNextReport(lastReportTimestamp) < 1;
    }

    static void Describe(Fields<ReportMessageBehaviour>& fields);

private:
    void ShowTimeForNextReport(std::optional<int64_t> lastReportTimestamp) const;
    void OnMessagesUpdated();

    ViewLayerPair reportedMessageChooseReasonView;
    std::optional<int> selectedMessageId;
    Callback<> onMessagesUpdated;
    int reportedMessageCooldownSeconds = 0;
};

} // namespace Pellory
