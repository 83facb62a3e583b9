#include "game/common/badges/badge_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "foundation/localization/localized_string.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

// The "driver" stands for the badge's sources, which can call this when their counts change.
void BadgeController::OnDriverUpdate() {
    int64_t sum = 0;
    for (const Handle<AbstractBadgeDataSource>& source : dataSources) {
        if (!source)
            continue;
        const bool countsAtLeastOne = source->CapCountAtOne(); // This "cap" is a lower limit.
        sum += countsAtLeastOne ? std::max(source->GetCount(), 1) : source->GetCount();
    }
    count = SaturatingCast<int>(sum);
    UpdateTextState();
    UpdateBadgeState();
}

void BadgeController::StartDriverObserving() {
    if (dataSourcesObserving || !started)
        return;
    ForEachSource(&AbstractBadgeDataSource::StartObserving);
    dataSourcesObserving = true;
}

void BadgeController::StopDriverObserving() {
    if (!dataSourcesObserving)
        return;
    dataSourcesObserving = false;
    ForEachSource(&AbstractBadgeDataSource::StopObserving);
}

void BadgeController::UpdateTextState() {
    if (badgeText)
        badgeText->SetText(FormatBadgeText(count));
}

void BadgeController::UpdateBadgeState() {
    if (started)
        Node().SetActive(count >= 1 || displayIfZero);
}

std::string BadgeController::FormatBadgeText(std::optional<int> badgeCount) const {
    const int shown = std::max(badgeCount.value_or(0), 0);
    if (shown > 0 && !displayAsNumber)
        return textToDisplay;
    return shown > 99 ? LocalizedString("99+").ToString() : std::to_string(shown);
}

void BadgeController::Describe(Fields<BadgeController>& fields) {
    fields.Add("displayAsNumber", &BadgeController::displayAsNumber)
        .Add("textToDisplay", &BadgeController::textToDisplay)
        .Add("displayIfZero", &BadgeController::displayIfZero)
        .Add("badgeText", &BadgeController::badgeText);
}

void BadgeController::OnCreate() {
    dataSources = Node().GetComponentsInChildren<AbstractBadgeDataSource>();
}

void BadgeController::OnStart() {
    started = true;
    // This flag is false in previews of views, because the stores that the sources read don't exist there.
    if (!BadgeDriverDataSourcesAvailable)
        return;
    StartDriverObserving();
    // The sources don't notify the badge before `OnBadgeStart`, so this adds up their first counts.
    OnDriverUpdate();
    ForEachSource(&AbstractBadgeDataSource::OnBadgeStart);
}

void BadgeController::OnDestroy() {
    const BaseApplication* application = BaseApplication::TryInstance();
    if (!application || !application->Quitting())
        StopDriverObserving();
}

void BadgeController::ForEachSource(void (AbstractBadgeDataSource::*method)()) {
    for (const Handle<AbstractBadgeDataSource>& source : dataSources) {
        if (source)
            (*source.*method)();
    }
}

const Registration badgeController([](TypeRegistry& types) { types.Add<BadgeController>(); });

} // namespace Pellory
