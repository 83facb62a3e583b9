#include "engine/controls/dropdown.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/controls/button.h"
#include "engine/controls/toggle.h"
#include "engine/data/instantiate.h"
#include "engine/layout/layout_rebuilder.h"
#include "engine/text/text.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

/// Returns the canvas whose sorting layer and order apply to `canvas`. This can be a canvas above it.
const Canvas& SortingCanvas(const Canvas& canvas) {
    const Canvas* sorting = &canvas;
    while (!sorting->OverridesSorting() && !sorting->IsRoot())
        sorting = Canvas::Above(*sorting->Node().Parent()).Get();
    return *sorting;
}

void PlaceInFront(SceneNode& node, const Canvas& covered, int orderDifference) {
    const Canvas& sorting = SortingCanvas(covered);
    const Handle<Canvas> canvas = node.GetOrAddComponent<Canvas>();
    canvas->SetOverrideSorting(true);
    canvas->SetSortingLayer(sorting.SortingLayer());
    canvas->SetSortingOrder(sorting.SortingOrder() + orderDifference);
}

void Discard(const Handle<SceneNode>& node) {
    if (node) {
        node->SetActive(false);
        node->Destroy();
    }
}

} // namespace

void Dropdown::SetOptions(std::vector<std::string> texts) {
    if (texts != options)
        Close();
    options = std::move(texts);
    SetValueWithoutNotify(value);
}

void Dropdown::AddOptions(const std::vector<std::string>& texts) {
    std::vector<std::string> all = options;
    all.insert(all.end(), texts.begin(), texts.end());
    SetOptions(std::move(all));
}

void Dropdown::SetValue(int index) {
    const int before = value;
    SetValueWithoutNotify(index);
    if (value != before)
        onValueChanged.Invoke(value);
}

void Dropdown::SetValueWithoutNotify(int index) {
    value = options.empty() ? 0 : Clamp(index, 0, static_cast<int>(options.size()) - 1);
    if (caption)
        caption->SetText(options.empty() ? "" : options[value]);
}

void Dropdown::Open() {
    if (IsOpen() || !IsUsable() || options.empty())
        return;
    // `FitList` can change these offsets, and `Close` restores them.
    closedOffsetMin = list->OffsetMin();
    closedOffsetMax = list->OffsetMax();
    AddBlocker();
    // The list must be in front of the blocker, whose `orderDifference` is 1.
    PlaceInFront(list->Node(), /*covered=*/*GetCanvas(), /*orderDifference=*/2);
    list->Node().SetActive(true);
    for (int index = 0; index < std::ssize(options); ++index)
        AddItem(index);
    FitList();
}

void Dropdown::Close() {
    if (!IsOpen())
        return;
    Discard(std::exchange(blocker, nullptr));
    std::ranges::for_each(std::exchange(items, {}), Discard);
    list->Node().SetActive(false);
    list->SetOffsets(closedOffsetMin, closedOffsetMax);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    IsOpen() ? Close() : Open();
}

bool Dropdown::OnCancel() {
    const bool wasOpen = IsOpen();
    Close();
    return wasOpen;
}

void Dropdown::OnDeselect() {
    Selectable::OnDeselect();
    // Selects the dropdown again while its list is open, so that the back key can close the list. Otherwise, an option
    // that the player presses would receive the keys.
    if (IsOpen() && IsUsable())
        Select();
}

void Dropdown::OnEnable() {
    Selectable::OnEnable();
    SetValueWithoutNotify(value);
}

void Dropdown::OnDisable() {
    Close();
    Selectable::OnDisable();
}

void Dropdown::OnCanvasGroupChanged() {
    Selectable::OnCanvasGroupChanged();
    if (!IsUsable())
        Close();
}

void Dropdown::AddBlocker() {
    const Handle<RectTransform> rect = RectTransform::Create("Dropdown Blocker", &GetCanvas()->RootCanvas().Node());
    rect->SetAnchors(AnchorPreset::Stretch);
    blocker = &rect->Node();
    // The blocker covers the dropdown's canvas. A tap on the blocker closes the list.
    PlaceInFront(*blocker, /*covered=*/*GetCanvas(), /*orderDifference=*/1);
    blocker->AddComponent<Image>()->SetColor(Color::Clear());
    blocker->AddComponent<Button>()->onClick.Add({this, &Dropdown::Close});
}

void Dropdown::AddItem(int index) {
    const Handle<Toggle> toggle = Instantiate(*itemTemplate, itemTemplate->Node().Parent());
    // In a group, a tap on the chosen option might not invoke `onValueChanged`, and the list would stay open.
    toggle->SetGroup(nullptr);
    toggle->SetIsOnWithoutNotify(index == value);
    toggle->onValueChanged.Add({this, [this, index](bool) { Choose(index); }});
    toggle->GetComponentInChildren<Text>()->SetText(options[index]);
    toggle->Node().SetActive(true);
    items.emplace_back(&toggle->Node());
}

/// Makes the list no higher than its options need. If the list reaches below the bottom of the canvas, moves it up.
void Dropdown::FitList() {
    LayoutRebuilder::ForceRebuild(*list);
    RectTransform& itemsParent = *itemTemplate->GetRectTransform().ParentRect();
    const float neededHeight = LayoutRebuilder::SizesOf(itemsParent, /*axis=*/1).preferred;
    const float unusedHeight = std::fmax(list->Height() - neededHeight, 0.0f);
    list->SetOffsetMin(list->OffsetMin() + Vector2{0, unusedHeight});

    const RectTransform& screen = GetCanvas()->RootCanvas().GetRectTransform();
    const Vector3 bottomLeft = list->WorldCorners()[0];
    const float listBottom = screen.Node().InverseTransformPoint(bottomLeft).y;
    const float hiddenHeight = std::fmax(screen.LocalRect().Min().y - listBottom, 0.0f);
    list->SetAnchoredPosition(list->AnchoredPosition() + Vector2{0, hiddenHeight});
}

void Dropdown::Choose(int index) {
    Close();
    SetValue(index);
}

void Dropdown::Describe(Fields<Dropdown>& fields) {
    fields.Inherit<Selectable>()
        .Add("options", &Dropdown::options)
        .Add("value", &Dropdown::value)
        .Add("caption", &Dropdown::caption)
        .Add("list", &Dropdown::list)
        .Add("item", &Dropdown::itemTemplate)
        .Add("onValueChanged", &Dropdown::onValueChanged);
}

} // namespace Engine
