#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Engine {
class Text;
}

namespace Pellory {

/// A badge for the sum of the counts of all badge sources on its node and below it. While the sum is 0, the node is
/// hidden, unless `displayIfZero` is set. A hidden badge continues to observe its sources.
class BadgeController : public Component, public IBadgeDataConsumer {
public:
    /// Whether badges may read the stores. False in previews of views, because the stores don't exist there.
    static inline bool BadgeDriverDataSourcesAvailable = true;

    int Count() const { return count; }
    bool ShowsCount() const { return badgeText != nullptr; }
    bool DataSourcesObserving() const { return dataSourcesObserving; }

    void OnDriverUpdate() override;
    void StartDriverObserving();
    void StopDriverObserving();
    void UpdateTextState();
    void UpdateBadgeState();
    virtual std::string FormatBadgeText(std::optional<int> badgeCount) const;

    static void Describe(Fields<BadgeController>& fields);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void ForEachSource(void (AbstractBadgeDataSource::*method)());

    bool displayAsNumber = true;
    std::string textToDisplay = "!";
    bool displayIfZero = false;
    Handle<Text> badgeText;

    std::vector<Handle<AbstractBadgeDataSource>> dataSources;
    bool dataSourcesObserving = false;
    bool started = false;
    int count = 0;
};

} // namespace Pellory
