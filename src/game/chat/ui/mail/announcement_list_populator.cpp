/*
 * Fills the view of the player's mails from MailStore and opens a mail when its row is clicked.
 * Populating starts with the mails that the store already holds, and then polls for newer ones.
 * The answer isn't handled here: the rows are built again whenever the store's mails or its unread
 * count change. The status object follows the poll, so that an empty list can be explained to the
 * view.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/chat/model/mail_store.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/api/poll_api.h"
#include "game/core/records/player_text.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "runtime/text.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists the player's mails, the newest first.
class AnnouncementListPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<AnnouncementListPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void FetchMails();
    void Refill();

    AwaitedList listStatus{*this, widgetData};
    ViewLayerPair announcementView;
};

// Builds the cell of one mail. "view_params" holds the mail itself as the first element, which is
// where the "on_view" callback looks for it.
DictionaryRef DataOf(const Ref<Mail>& mail) {
    return {{"data_identifier", mail->id},
            {"title_text", Trim(mail->data->subject)},
            {"message_preview_text", PlayerText::OnOneLine(mail->data->MessagePreview())},
            {"time_text", LocalizationUtility::TimestampToTimeSince(mail->timestamp)},
            {"is_unread", !mail->data->read},
            {"view_params", ListRef{mail}}};
}

} // namespace

void AnnouncementListPopulator::Describe(Fields<AnnouncementListPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("announcementView", &AnnouncementListPopulator::announcementView);
}

void AnnouncementListPopulator::RuntimeInitialize() {
    AddCallback("on_view",
                [this](const ListRef& args) { ViewManager::Instance().PresentView(announcementView, {args.Get(0)}); });
}

void AnnouncementListPopulator::StartRuntimePopulating() {
    // Fills the list at once, so stored mails are visible while the poll is still running.
    // Observing the unread count too means that "is_unread" is computed anew when that count
    // changes but the set of mails doesn't.
    CallNowAndOnChange(&AnnouncementListPopulator::Refill, MailStore::Instance().mails,
                       MailStore::Instance().unreadCount);
    FetchMails();
}

void AnnouncementListPopulator::FetchMails() {
    // The method hands itself over as the action to repeat, so a repeat after a failure reads
    // `lastId` again and gets a status of its own.
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &AnnouncementListPopulator::FetchMails});
    PollAPI::PollMail(MailStore::Instance().lastId, {this, call.OnSuccess()}, {this, call.OnFailure()}, /*retry=*/true);
}

void AnnouncementListPopulator::Refill() {
    std::vector<Ref<Mail>> mails = MailStore::Instance().mails.Values();
    // The sort is ascending, so the key is negated to put the newest first: timestamps 100 and 200
    // become -100 and -200, and the mail from 200 leads. Widening to 64 bits comes before the
    // negation.
    SortBy(mails, [](const Ref<Mail>& mail) { return -int64_t{mail->timestamp}; });
    const CellList cells;
    for (const Ref<Mail>& mail : mails)
        cells.Add(DataOf(mail));
    widgetData["announcement_list"] = cells;
    widgetData["is_empty"] = cells.IsEmpty();
    // If the list is empty, this also tells the view why, for example because it is still loading.
    listStatus.SetIsEmpty(cells.IsEmpty());
}

const Registration announcementListPopulator([](TypeRegistry& types) { types.Add<AnnouncementListPopulator>(); });

} // namespace Pellory
