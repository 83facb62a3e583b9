/*
 * Turns the configured `tabs` into the widget data of the ally dialog's tab bar, and has
 * `AllyStore` keep other players' allies between the start and the stop of populating.
 */
#include "game/groups/ui/allies/ally_main_populator.h"

#include "engine/data/type_registry.h"
#include "game/groups/model/ally_store.h"
#include "runtime/fields.h"

namespace Pellory {

void AllyMainPopulator::RuntimeInitialize() {
    TabMetricsViewPopulator::RuntimeInitialize();
    const ListRef tabList;
    // The tabs appear in the list in their configured order, and each gets a `contents` dictionary
    // of its own.
    for (const TabInfo& tab : tabs)
        tabList.Add(DictionaryRef{{"tab_key", tab.tabKey},
                                  {"tab_title", tab.tabTitle},
                                  {"tab_prefab", tab.tabPrefab},
                                  {"tab_page_prefab", tab.tabPagePrefab},
                                  {"contents", DictionaryRef()}});
    widgetData["tab_list"] = tabList;
    UpdateTabData(tabList); // For the metrics.
}

void AllyMainPopulator::StartRuntimePopulating() {
    AllyStore::Instance().SetKeepOtherAllies(true);
}

void AllyMainPopulator::StopRuntimePopulating() {
    // Must mirror the call in `StartRuntimePopulating`, or the store would go on keeping these
    // allies after the dialog is hidden.
    AllyStore::Instance().SetKeepOtherAllies(false);
}

void AllyMainPopulator::Describe(Fields<AllyMainPopulator>& fields) {
    fields.Inherit<TabMetricsViewPopulator>().Add("tabs", &AllyMainPopulator::tabs);
}

void AllyMainPopulator::TabInfo::Describe(Fields<TabInfo>& fields) {
    // These names differ from the keys in the widget data: `key` in the configuration ends up as
    // `tab_key` there.
    fields.Add("key", &TabInfo::tabKey)
        .Add("title", &TabInfo::tabTitle)
        .Add("tab", &TabInfo::tabPrefab)
        .Add("page", &TabInfo::tabPagePrefab);
}

const Registration allyMainPopulator([](TypeRegistry& types) { types.Add<AllyMainPopulator>(); });

} // namespace Pellory
