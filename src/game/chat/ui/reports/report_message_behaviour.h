#pragma once

#include "engine/scene/component.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Lets the player report messages on a screen. It belongs to the same node as the screen's populator. It remembers
/// which message is selected, and makes the player wait between two reports.
class ReportMessageBehaviour : public Component {
public:
    /// `refresh` runs when the selection changes, and after a report. It must then fill the screen's list of messages
    /// again.
    void Initialize(Callback<> refresh);

    void PopulateMessage(const DictionaryRef& row, int messageId) const;
    /// Selects the message, or deselects it if it is already selected.
    void SetSelectedMessageId(int messageId);

    /// Handles the callback "on_report_clicked". The arguments are the message's text and timestamp, the id of its
    /// author, the id of the player on whose wall it is (null in the chat), the `ReportedMessageSource`, and the time
    /// of the player's last report from this source.
    void OnReportClicked(const ListRef& args);

    /// Returns how many seconds the player must wait before the next report. If the result is below 1, they may report
    /// a message now.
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
