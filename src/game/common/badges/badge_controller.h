#pragma once

#include "game/common/badges/abstract_badge_data_source.h"

namespace Engine {
class Text;
}

namespace Pellory {

/// Shows the sum of the sources on its node and beneath it, and hides the node when there is nothing to
/// show. A hidden badge goes on counting.
class BadgeController : public Component, public IBadgeDataConsumer {
public:
    /// False in a scene that runs the interface without the stores.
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
    void ForEachSource(void (AbstractBadgeDataSource::*step)());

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
