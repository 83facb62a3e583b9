/*
 * Keeps the notifications for finished researches in step with the store. After the base class's
 * setup, the producer subscribes to changes in the store's researches, and for each changed id it
 * either schedules a notification or clears the old one. The text comes from the requirement's
 * name in the tables and the level in the research record.
 */
#include "game/research/model/research_notification_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/user_requirement_extension.h"

namespace Pellory {
namespace {

const LocalizedString TITLE("Pellory Academy Ready");
const LocalizedString MESSAGE_FORMAT("{0} level {1} is ready to complete!");
const LocalizedString DEFAULT_RESEARCH_NAME("Research");
/// The minimum time between scheduling a notification and showing it.
constexpr TimeSpan minimumDelay = TimeSpan::FromTicks(2 * TimeSpan::ticksPerSecond);

// A requirement named "Masonry" at level 4 gives "Masonry level 4 is ready to complete!". If the
// requirement is missing or has an empty name, the text starts with "Research level 4" instead.
std::string MessageFor(const Research& research) {
    const Ref<Requirement> requirement = ResearchExtension::GetRequirement(research);
    const bool isNamed = requirement && !requirement->name.empty();
    return Format(MESSAGE_FORMAT, isNamed ? requirement->name : DEFAULT_RESEARCH_NAME.ToString(), research.level);
}

} // namespace

void ResearchNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->researches.ObserveDiff({this, &ResearchNotificationProducer::ProduceNotificationsForResearch});
}

void ResearchNotificationProducer::ProduceNotificationsForResearch(const Dictionary<int64_t, Ref<Research>>& diff) {
    // The diff serves only to tell which ids changed. The old value is ignored and the current one
    // is read from the store, so a research that is no longer there loses its notification.
    for (const auto& [researchId, before] : diff) {
        // The level is not part of the id, so clearing needs only the research id, which is still
        // known after the record has gone.
        const int id = GetId(NotificationType::ResearchComplete, researchId);
        if (const Ref<Research> research = observedStore->researches.Get(researchId))
            ProduceNotificationWithServerTimestamp(id, TITLE, MessageFor(*research), research->completionDate,
                                                   minimumDelay);
        else
            ClearNotification(id);
    }
}

} // namespace Pellory
