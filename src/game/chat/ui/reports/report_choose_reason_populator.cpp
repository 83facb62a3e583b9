/*
 * Shows one cell per report reason and passes the chosen one on to the next view. The cells are
 * built once, at initialization. The arguments about the message are kept in fields until a click,
 * when they are sent on together with the reason.
 */
#include "engine/data/type_registry.h"
#include "game/chat/ui/ui_chat_service.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lets the player choose why they report a message. Then opens the next view with the same arguments and the reason.
class ReportChooseReasonPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ReportChooseReasonPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

    std::string message;
    int64_t messageTimestamp = 0;
    std::optional<int> authorId;
    std::optional<int> profileWallOwnerId;
    int source = 0;
    Callback<> onMessagesUpdated;
    ViewLayerPair reportedMessageContextView;
};

} // namespace

void ReportChooseReasonPopulator::Describe(Fields<ReportChooseReasonPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("contextView", &ReportChooseReasonPopulator::reportedMessageContextView);
}

void ReportChooseReasonPopulator::RuntimeInitialize() {
    // Reads the fields at the time of the click, so it may be registered before `RuntimeSetup` has
    // filled them. The order of the arguments matters: ReportContextInputPopulator reads them by
    // position, with the reason before the callback.
    AddCallback("on_reason_clicked", [this](int reason) {
        ViewManager::Instance().PresentView(
            reportedMessageContextView,
            {message, messageTimestamp, authorId, profileWallOwnerId, source, reason, onMessagesUpdated});
    });
    const CellList reasons;
    // Runs over the enum itself, so a reason added there appears here too, but needs a text from
    // UIChatService.
    for (const ReportedMessageReason reason : EnumValues<ReportedMessageReason>()) {
        reasons.Add({{"reason_text", UIChatService::GetReportedMessageReasonString(reason)},
                     {"reason_clicked_params", ListRef{reason}}});
    }
    widgetData["reason_list"] = reasons;
    SetDirty();
}

// The order must match the list that `ReportMessageBehaviour::OnReportClicked` passes when it
// presents its view.
void ReportChooseReasonPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, message, messageTimestamp, authorId, profileWallOwnerId, source, onMessagesUpdated);
}

const Registration reportChooseReasonPopulator([](TypeRegistry& types) { types.Add<ReportChooseReasonPopulator>(); });

} // namespace Pellory
