#include "ui/widgets/collections/tab_group_widget.h"

#include "engine/controls/toggle.h"
#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Nuvo {
namespace {

const Value& TitleOf(const Value& entry) {
    return entry.Get("tab_title");
}

} // namespace

void TabGroupWidget::Slot::DestroyWidget() {
    if (widget)
        widget->DestroyWidget();
    widget = nullptr;
    loadedAddress.clear();
}

void TabGroupWidget::Slot::SetUnused(bool value) {
    if (isUnused == value)
        return;
    isUnused = value;
    widget->Node().SetActive(!value);
    // When the list has an entry for this widget again, `BindToEntry` makes the model listen again.
    if (value)
        widget->GetModel()->StopListening();
}

void TabGroupWidget::UpdateFromCollection() {
    const Value chosenTitle = TitleOf(dataList.Get(chosenPageIndex));
    CollectionWidget::UpdateFromCollection();
    // `dataList` may be another list now. Finds the chosen entry by its title, because its index changes if entries
    // before it were added or removed.
    if (TitleOf(dataList.Get(chosenPageIndex)) != chosenTitle) {
        const auto chosen = std::ranges::find(dataList, chosenTitle, TitleOf);
        if (chosen != dataList.end())
            chosenPageIndex = static_cast<int>(chosen - dataList.begin());
    }
    if (const Value* startingIndex = widgetModel->Data().Find(startingPageIndexOverrideKey.keyAsString))
        startingPageIndex = startingIndex->As<int>();
    tabCount = dataList.Count();
    RemoveExcessTabsAndTabPages();
    if (hidesLoneTab)
        header->SetActive(tabCount > 1);
    // These pages are written in the XML of the view. Other pages get their entries in `FillSlot`.
    for (const auto& [index, page] : tabPages) {
        if (page.IsFromXml() && index < tabCount)
            BindToEntry(*page.widget->GetModel(), index);
    }
    chosenPageIndex = std::min(chosenPageIndex, tabCount - 1);
    const bool isPageChosen = chosenPageIndex != -1;
    LoadAndShowPage(isPageChosen ? chosenPageIndex : std::min(startingPageIndex, tabCount - 1),
                    {this, &TabGroupWidget::UpdateTabs});
}

void TabGroupWidget::OnToggleToPage(int index, Callback<> callback) {
    // Loads the page if that has not happened yet, or if its entry now names another template.
    const Slot& page = tabPages[index];
    if (!page.widget || page.loadedAddress != AddressOf(index, tabPagePrefabKey))
        return LoadAndShowPage(index, std::move(callback));
    // The chosen page is only shown when it has loaded, which is already the case here.
    chosenPageIndex = index;
    SelectPage(index);
    callback.InvokeIfSet();
}

void TabGroupWidget::SelectPage(int index, bool isFreshLoad) {
    const int previous = std::exchange(visiblePageIndex, index);
    for (const auto& [pageIndex, page] : tabPages) {
        if (page.widget)
            page.widget->Node().SetActive(pageIndex == index);
    }
    if (!tabChangeMethodKey.empty() && (index != previous || isFreshLoad))
        CallMethod(tabChangeMethodKey, /*argsKey=*/{}, {index});
}

void TabGroupWidget::Describe(Fields<TabGroupWidget>& fields) {
    fields.Inherit<CollectionWidget>()
        .Add("call", &TabGroupWidget::tabChangeMethodKey)
        .Add("startingPageIndex", &TabGroupWidget::startingPageIndex)
        .Add("startingPageKey", &TabGroupWidget::startingPageIndexOverrideKey)
        .Add("tabPrefabKey", &TabGroupWidget::tabPrefabKey)
        .Add("tabPagePrefabKey", &TabGroupWidget::tabPagePrefabKey)
        .Add("hidesLoneTab", &TabGroupWidget::hidesLoneTab)
        .Add("header", &TabGroupWidget::header)
        .Add("pageContents", &TabGroupWidget::pageContents)
        .Add("toggleGroup", &TabGroupWidget::toggleGroup)
        .Add("tabs", &TabGroupWidget::tabList)
        .Add("pages", &TabGroupWidget::tabPageList);
}

void TabGroupWidget::Wire(TabGroupWidget& group) {
    if (!group.header)
        group.header = &group.Node().Child(0);
    if (!group.pageContents)
        group.pageContents = &group.Node().Child(1);
    if (!group.toggleGroup)
        group.toggleGroup = group.header->GetOrAddComponent<ToggleGroup>();
    if (group.tabList.empty())
        group.tabList = ComponentsOfChildren<TabWidget>(*group.header);
    if (group.tabPageList.empty())
        group.tabPageList = ComponentsOfChildren<TabPageWidget>(*group.pageContents);
}

void TabGroupWidget::OnCreate() {
    for (int index = 0; index < ssize(tabList); ++index)
        tabs[index].widget = tabList[index];
    for (int index = 0; index < ssize(tabPageList); ++index)
        tabPages[index].widget = tabPageList[index];
    CollectionWidget::OnCreate();
}

std::string TabGroupWidget::AddressOf(int index, const std::string& addressKey) const {
    return dataList.Get(index).Get(addressKey).AsOrDefault<std::string>();
}

template <class TabOrPage>
void TabGroupWidget::FillSlot(Slots& slots, int index, const std::string& addressKey, const Handle<SceneNode>& parent,
                              Callback<> onDone) {
    if (index < 0 || index >= tabCount)
        return;
    const std::string address = AddressOf(index, addressKey);
    Slot& slot = slots[index];
    if (slot.widget && address == slot.loadedAddress) {
        BindToEntry(*slot.widget->GetModel(), index);
        return onDone();
    }
    slot.DestroyWidget();
    const Ref<AbstractWidgetAssetProvider> provider = GetAssetProvider();
    const bool isAlreadyLoading = slot.loadingAddress == address;
    slot.loadingAddress = address;
    if (address.empty() || !provider)
        return; // There is nothing to load, or nothing that can load it.
    // If an earlier call is still loading this template, only its own `onDone` runs. It sets up the same tab or page.
    if (isAlreadyLoading)
        return;

    const auto onLoaded = [this, &slots, index, address, onDone](Handle<TabOrPage> widget) {
        if (IsDestroyed() || slots[index].loadingAddress != address) {
            if (widget)
                widget->DestroyWidget();
            return;
        }
        slots[index] = {.widget = widget, .loadedAddress = address, .loadingAddress = {}};
        if (widget)
            BindToEntry(*widget->GetModel(), index);
        onDone();
    };
    provider->Instantiate<TabOrPage>(address, /*releaseOnDestroy=*/false, {this, onLoaded}, parent);
}

void TabGroupWidget::LoadTabPage(int index, Callback<> onDone) {
    const auto placePage = [this, index, onDone] {
        const Slot& page = tabPages[index];
        // A page from the XML of the view is already in its place, and needs no time to load.
        if (page.widget && !page.IsFromXml()) {
            page.widget->Node().SetLocalScale(Vector3::One());
            page.widget->GetComponent<RectTransform>()->SetAnchors(AnchorPreset::Stretch);
            // Hides this page if another one was chosen while it was loading, unless it is the visible page itself.
            // Otherwise it could cover the visible page.
            page.widget->Node().SetActive(index == chosenPageIndex || index == visiblePageIndex);
        }
        onDone();
    };
    FillSlot<TabPageWidget>(tabPages, index, tabPagePrefabKey, pageContents, {this, placePage});
}

// Chooses a page, and shows it as soon as it has loaded, unless another page was chosen meanwhile.
void TabGroupWidget::LoadAndShowPage(int index, Callback<> callback) {
    chosenPageIndex = index;
    // Selects the page even if it has failed to load. Otherwise the tabs may not be set up, and the player could not go
    // to another page.
    const auto select = [this, index, callback] {
        const bool isOtherPageChosen = chosenPageIndex != index;
        if (isOtherPageChosen)
            return;
        SelectPage(index);
        callback.InvokeIfSet();
    };
    LoadTabPage(index, {this, select});
}

void TabGroupWidget::UpdateTabs() {
    for (int index = 0; index < tabCount; ++index)
        FillSlot<TabWidget>(tabs, index, tabPrefabKey, header, {this, [this, index] { SetupTab(index); }});
}

void TabGroupWidget::SetupTab(int index) {
    const Handle<TabWidget> tab = tabs[index].widget.As<TabWidget>();
    if (!tab)
        return;
    tab->Connect(toggleGroup, {this, [this, index] { OnToggleToPage(index); }});
    // Puts all tabs in the order of their entries, because they may be loaded in any order.
    int position = 0;
    for (const auto& [_, other] : tabs) {
        if (other.widget)
            other.widget->Node().SetSiblingIndex(position++);
    }
    // While another page is loading, switching this tab on would choose the visible page again.
    const bool isOtherPageLoading = chosenPageIndex != visiblePageIndex;
    if (index == visiblePageIndex && !isOtherPageLoading)
        tab->SetToggle(true);
}

void TabGroupWidget::RemoveExcessTabsAndTabPages() {
    for (Slots* slots : {&tabs, &tabPages}) {
        for (auto& [index, slot] : *slots) {
            if (slot.IsFromXml())
                slot.SetUnused(index >= tabCount);
            else if (index >= tabCount)
                slot.DestroyWidget();
        }
        // Unused tabs and pages are from the XML. They stay, because they can't be loaded again.
        std::erase_if(*slots, [this](const auto& each) { return each.first >= tabCount && !each.second.isUnused; });
    }
}

} // namespace Nuvo
