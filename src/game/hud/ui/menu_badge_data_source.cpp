#include "engine/data/type_registry.h"
#include "game/common/badges/abstract_badge_data_source.h"
#include "game/common/badges/badge_controller.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// The source for the badge on the button that opens a menu. It adds up the counts on the badges of the menu's entries,
/// even if the entries are hidden.
class MenuBadgeDataSource final : public AbstractBadgeDataSource, public IBadgeDataConsumer {
public:
    static void Describe(Fields<MenuBadgeDataSource>& fields);

    void StopObserving() override;
    void OnDriverUpdate() override { UpdateBadgeCount(); }

private:
    void Observe() override;
    void UpdateBadgeCount() override;

    Handle<SceneNode> entries;
    std::vector<Handle<AbstractBadgeDataSource>> sources;
};

} // namespace

void MenuBadgeDataSource::Observe() {
    for (const Handle<BadgeController>& badge : entries->GetComponentsInChildren<BadgeController>(Inactive::Include)) {
        if (!badge->ShowsCount())
            continue;
        for (const Handle<AbstractBadgeDataSource>& source : badge->Node().GetComponents<AbstractBadgeDataSource>()) {
            sources.push_back(source);
            source->SetBadgeConsumer(this);
            source->StartObserving(); // Counts, but doesn't notify this object yet.
        }
    }
    // `OnBadgeStart` lets a source notify this object of new counts. While the list was incomplete, this object would
    // have added up only a part of them.
    for (const Handle<AbstractBadgeDataSource>& source : sources)
        source->OnBadgeStart();
}

void MenuBadgeDataSource::StopObserving() {
    for (const Handle<AbstractBadgeDataSource>& source : std::exchange(sources, {})) {
        if (source)
            source->StopObserving();
    }
    AbstractBadgeDataSource::StopObserving();
}

void MenuBadgeDataSource::UpdateBadgeCount() {
    int count = 0;
    for (const Handle<AbstractBadgeDataSource>& source : sources)
        count += source->GetCount();
    SetCount(count);
}

void MenuBadgeDataSource::Describe(Fields<MenuBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>().Add("entries", &MenuBadgeDataSource::entries);
}

const Registration menuBadgeDataSource([](TypeRegistry& types) { types.Add<MenuBadgeDataSource>(); });

} // namespace Pellory
