/*
 * Finds things on the screen among the graphics that the canvases draw, and turns a player's
 * actions into taps, drags and keys. A label goes through Matches, which yields scene nodes, and
 * IsTappable asks the event system what a tap there would hit. Actions such as Tap then use input
 * and end with Settle, which runs frames and reports missing data. WaitUntil repeats its question
 * frame by frame up to a limit. Fail throws an error with the shown texts.
 */
#include "tests/journeys/journey_driver.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_content.h"
#include "engine/canvas/rect_transform.h"
#include "engine/controls/scroll_view.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene_manager.h"
#include "engine/text/input_field.h"
#include "engine/text/markup.h"
#include "engine/text/text.h"
#include "engine/window/screenshot.h"
#include "runtime/format.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "tests/journeys/missing_data.h"
#include "ui/views/view_controller.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"

#include <algorithm>

namespace Pellory {
namespace {

constexpr double frameSeconds = 1.0 / 60;
constexpr double settleSeconds = 0.6;
constexpr int patienceFrames = 600;

[[noreturn]] void Fail(std::string_view problem, const Label& label) {
    throw InvalidOperationError(Format("{0} \"{1}\" at {2}:{3}. The screen shows [{4}]", problem, label.text,
                                       label.caller.file_name(), static_cast<int>(label.caller.line()),
                                       Join(JourneyDriver::ShownTexts(), " | ")));
}

std::vector<Handle<Graphic>> ShownGraphics() {
    Canvas::UpdateLayouts();
    std::vector<Handle<Graphic>> shown;
    for (const CanvasContent::ItemList& itemList : CanvasContent::ItemLists()) {
        for (const CanvasItem& item : itemList->items) {
            if (item.alpha > 0)
                shown.push_back(item.graphic);
        }
    }
    return shown;
}

std::string TextOf(const Handle<Graphic>& graphic) {
    const Handle<Text> label = graphic.As<Text>();
    // Either factor can hide the text: an alpha of 1 with a tint of 0 gives 0 and counts as no
    // text. Rich text loses its markup, so a bold Last is found as "Last".
    if (!label || label->Alpha() * label->Tint().a <= 0)
        return {};
    return label->IsRichText() ? FromUtf16(Markup::Parse(label->GetText()).units) : label->GetText();
}

/// Returns the nodes that show this text, followed by those that have this name.
std::vector<Handle<SceneNode>> Matches(std::string_view label) {
    const std::vector<Handle<Graphic>> graphics = ShownGraphics();
    HashSet<Handle<SceneNode>> matches;
    for (const Handle<Graphic>& graphic : graphics) {
        if (TextOf(graphic) == label)
            matches.Add(&graphic->Node());
    }
    // A second pass adds the name matches after all text matches. It climbs through the parents,
    // so a node that draws nothing itself is found by name as long as something below it is drawn.
    for (const Handle<Graphic>& graphic : graphics) {
        for (Handle<SceneNode> node = &graphic->Node(); node; node = node->Parent()) {
            if (node->Name() == label)
                matches.Add(node);
        }
    }
    return matches.ToVector();
}

/// Whether a tap on the node reaches the node itself or the control that it labels. A disabled control can't be tapped.
bool IsTappable(const Handle<SceneNode>& node) {
    const Handle<SceneNode> hit = EventSystem::HitAt(InputDriver::PointOf(*node)).node;
    if (!hit)
        return false;
    // A label may take no taps itself. The hit is then the button around it, and the label lies
    // below that control. In the other case the name stands for a node around the control.
    const Handle<Selectable> control = hit->GetComponentInParent<Selectable>();
    if (control)
        return control->IsUsable() && (node->IsDescendantOf(control->Node()) || hit->IsDescendantOf(*node));
    return hit->IsDescendantOf(*node) || node->IsDescendantOf(*hit);
}

Handle<SceneNode> MatchInCell(std::string_view cell, std::string_view label) {
    // The cell's text leads up to its grid cell, and the label must lie below that cell. A marker
    // outside any grid cell is passed over.
    for (const Handle<SceneNode>& marker : Matches(cell)) {
        const auto entry = marker->GetComponentInParent<EnhancedGridCellWidget>();
        for (const Handle<SceneNode>& node : Matches(label)) {
            if (entry && node->IsDescendantOf(entry->Node()))
                return node;
        }
    }
    return nullptr;
}

Handle<ScrollView> ListAt(const Label& label) {
    const SceneNode& node = JourneyDriver::Find(label);
    // A list inside the node goes first, as for a name that wraps the list. A text within a list
    // has none inside and finds the list around it.
    const Handle<ScrollView> inside = node.GetComponentInChildren<ScrollView>();
    const Handle<ScrollView> list = inside ? inside : node.GetComponentInParent<ScrollView>();
    if (!list)
        Fail("There is no list at", label);
    return list;
}

void DragList(InputDriver& input, const ScrollView& list, float distance) {
    const Vector2 middle = InputDriver::PointOf(list.Viewport().Node());
    // A vertical list is dragged along positive y and a horizontal one along negative x, so that a
    // positive distance leads towards the end in both.
    input.Drag(middle, middle + (list.vertical ? Vector2{0, distance} : Vector2{-distance, 0}));
}

bool IsInside(const ScrollView& list, std::string_view label) {
    const Handle<Camera> camera = Canvas::Above(list.Node())->ViewingCamera();
    return std::ranges::any_of(Matches(label), [&](const Handle<SceneNode>& node) {
        return node->IsDescendantOf(list.Node()) &&
               list.Viewport().ContainsScreenPoint(InputDriver::PointOf(*node), camera);
    });
}

} // namespace

// The lambda copies the parameter and not the member: input is declared before runSeconds, so the
// member isn't constructed yet at that point.
JourneyDriver::JourneyDriver(std::function<void(double)> runSeconds)
    : input([runSeconds] { runSeconds(frameSeconds); }), runSeconds(runSeconds) {}

std::vector<std::string> JourneyDriver::ShownTexts() {
    std::vector<std::string> texts;
    for (const Handle<Graphic>& graphic : ShownGraphics()) {
        if (std::string text = TextOf(graphic); !text.empty())
            texts.push_back(std::move(text));
    }
    return texts;
}

bool JourneyDriver::Sees(std::string_view label) {
    return !Matches(label).empty();
}

SceneNode& JourneyDriver::Find(const Label& label) {
    const std::vector<Handle<SceneNode>> matches = Matches(label.text);
    if (matches.empty())
        Fail("Cannot see", label);
    const auto tappable = std::ranges::find_if(matches, &IsTappable);
    // The fallback lets TapAt aim at something covered or disabled. Tap therefore checks CanTap
    // before it gets here.
    return tappable != matches.end() ? **tappable : *matches.front();
}

bool JourneyDriver::CanTap(std::string_view label) {
    return std::ranges::any_of(Matches(label), &IsTappable);
}

bool JourneyDriver::SeesInCell(std::string_view cell, std::string_view label) {
    return MatchInCell(cell, label) != nullptr;
}

bool JourneyDriver::SeesView(std::string_view address) {
    return std::ranges::any_of(SceneManager::FindComponents<ViewController>(), [&](const Handle<ViewController>& view) {
        return view->viewAddress == address && view->IsVisible();
    });
}

void JourneyDriver::Tap(const Label& label) {
    if (!CanTap(label.text))
        Fail("Cannot tap", label);
    TapAt(label);
}

void JourneyDriver::TapInCell(std::string_view cell, const Label& label) {
    const Handle<SceneNode> node = MatchInCell(cell, label.text);
    if (!node || !IsTappable(node))
        Fail(Format("In the cell of {0}, cannot tap", cell), label);
    input.Tap(*node);
    Settle();
}

void JourneyDriver::TapAt(const Label& label) {
    input.Tap(Find(label));
    Settle();
}

void JourneyDriver::TapPointedAt() {
    input.Tap(*Find("Navigation Pointer").Parent());
    Settle();
}

void JourneyDriver::Type(const Label& field, std::string text) {
    Tap(field);
    if (!Input::IsTyping())
        Fail("Cannot type into", field);
    // This selects the old text, which typing then replaces. An empty text types nothing, so
    // Backspace has to delete the selection.
    input.PressKey(Key::A, false, true);
    if (text.empty())
        input.PressKey(Key::Backspace);
    else
        input.Type(std::move(text));
    Settle();
}

void JourneyDriver::PressEnter() {
    input.PressKey(Key::Enter);
    Settle();
}

void JourneyDriver::PressBack() {
    input.PressKey(Key::Escape);
    Settle();
}

void JourneyDriver::Scroll(const Label& list, float distance) {
    DragList(input, *ListAt(list), distance);
    Settle();
}

void JourneyDriver::ScrollTo(const Label& list, const Label& label) {
    const Handle<ScrollView> view = ListAt(list);
    const int axis = view->vertical ? 1 : 0;
    while (!IsInside(*view, label.text)) {
        const float before = view->Offset()[axis];
        // Half a viewport per drag, converted to pixels, lets neighbouring positions overlap, so
        // the label isn't skipped. A viewport of 400 units at scale 1 gives 200 pixels.
        DragList(input, *view, view->Viewport().Size()[axis] * Canvas::Above(view->Node())->ScaleFactor() / 2);
        // The first condition uses the offset from before the drag, so the drag that reaches the
        // end is followed by one more look for the label. The second ends the loop if a drag moves
        // nothing.
        if (before + 1 >= view->MaxOffset()[axis] || view->Offset()[axis] <= before)
            Fail("Cannot scroll to", label);
    }
    Settle();
}

void JourneyDriver::WaitForView(const Label& address) {
    WaitUntil([&] { return SeesView(address.text); }, address);
}

void JourneyDriver::WaitFor(const Label& label) {
    WaitUntil([&] { return Sees(label.text); }, label);
}

void JourneyDriver::Settle() {
    runSeconds(settleSeconds);
    ReportMissingData();
}

void JourneyDriver::SaveScreenshot(const std::string& name) {
    Settle();
    // This link names the running program on Linux, so the folder doesn't depend on the working
    // directory.
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
    std::filesystem::create_directories(folder);
    Screenshot::Save(folder / (name + ".png"));
}

void JourneyDriver::WaitUntil(const std::function<bool()>& isDone, const Label& wanted) {
    // The condition is tested before each frame, so if it holds at once, just Settle follows. The
    // limit of 600 frames is 10 seconds of game time.
    for (int frame = 0; !isDone(); ++frame) {
        if (frame == patienceFrames)
            Fail("Waited in vain for", wanted);
        runSeconds(frameSeconds);
    }
    Settle();
}

} // namespace Pellory
