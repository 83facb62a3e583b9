/*
 * Blocks input while watched API calls are under way. An enabled blocker observes the ongoing
 * calls, and each notification passes through `UpdateBlockingStatus` and `ShouldBeBlocking` to
 * `SetBlocking`, which acts only when the state changes. Subclasses decide how input is blocked,
 * while the base class loads and releases the picture, which can arrive after the state has
 * changed again.
 */
#include "game/common/ui/input_blocker.h"

#include "engine/canvas/canvas_group.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/api/input_blocker_handle.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"
#include "ui/views/input_mask.h"
#include "ui/views/view_manager_layer_config.h"

#include <algorithm>

namespace Pellory {
namespace {

// Without a status manager, no call counts as under way.
bool IsInFlight(std::string_view url) {
    const APIStatusManager* status = APIStatusManager::TryInstance();
    return status && status->IsAPICallOnGoing(url);
}

} // namespace

void AbstractInputBlocker::UpdateBlockingStatus() {
    // `ShouldBeBlocking` dereferences the handle, so a blocker without one must stop here.
    if (inputBlockerHandle)
        SetBlocking(ShouldBeBlocking());
}

void AbstractInputBlocker::Describe(Fields<AbstractInputBlocker>& fields) {
    fields.Add("handle", &AbstractInputBlocker::inputBlockerHandle)
        .Add("visual", &AbstractInputBlocker::inputBlockerAssetName);
}

bool AbstractInputBlocker::ShouldBeBlocking() const {
    return std::ranges::any_of(inputBlockerHandle->urls, &IsInFlight);
}

void AbstractInputBlocker::OnEnable() {
    if (APIStatusManager* status = APIStatusManager::TryInstance())
        status->onGoingAPICalls.Observe({this, &AbstractInputBlocker::UpdateBlockingStatus});
    // A call may have started or ended while this component was disabled, so the state is checked
    // at once instead of at the next change.
    UpdateBlockingStatus();
}

// Ends only the observation. A subclass whose block must end too has to call `SetBlocking(false)`
// itself.
void AbstractInputBlocker::OnDisable() {
    if (APIStatusManager* status = APIStatusManager::TryInstance())
        status->onGoingAPICalls.RemoveObservation({this, &AbstractInputBlocker::UpdateBlockingStatus});
}

void AbstractInputBlocker::SetBlocking(bool block) {
    // If a second watched call starts during the first, the state stays true, and this return
    // prevents a second picture from being loaded.
    if (block == isBlocking)
        return;
    isBlocking = block;
    BlockInput(block);
    if (!block)
        AssetManager::ReleaseInstance(std::exchange(inputBlockerVisual, nullptr));
    else if (!inputBlockerAssetName.empty())
        AssetManager::Instantiate(inputBlockerAssetName, /*releaseOnDestroy=*/false,
                                  {this, &AbstractInputBlocker::OnBlockerVisualLoaded}, &VisualParent());
}

// Example: a block starts load A, ends, and starts again with load B. If A arrives first, it is
// kept for the second block, and B is released on arrival.
void AbstractInputBlocker::OnBlockerVisualLoaded(Handle<SceneNode> visual) {
    // While the visual was loading, the blocker may have stopped, or started a second time.
    if (isBlocking && !inputBlockerVisual)
        inputBlockerVisual = std::move(visual);
    else
        AssetManager::ReleaseInstance(visual);
}

bool InputBlocker::ShouldBeBlocking() const {
    // `UpdateBlockingStatus` is public and can be called on a disabled component, which must not
    // start a block.
    return IsEnabled() && (AbstractInputBlocker::ShouldBeBlocking() || IsInFlight(TESTING_API));
}

void InputBlocker::BlockInput(bool block) {
    if (const Handle<CanvasGroup> group = GetComponent<CanvasGroup>())
        group->SetInteractable(!block);
}

void InputBlocker::OnAttached() {
    AbstractInputBlocker::OnAttached();
    Node().GetOrAddComponent<CanvasGroup>();
}

// Calls `BlockInput` directly, because `SetBlocking(true)` would return early while `isBlocking`
// is already true.
void InputBlocker::OnCanvasGroupChanged() {
    // Blocks the canvas group again, because views make it interactable whenever another view opens or closes.
    if (IsBlocking())
        BlockInput(true);
}

void InputBlocker::OnDisable() {
    AbstractInputBlocker::OnDisable();
    SetBlocking(false);
}

void InputBlockerGlobal::Describe(Fields<InputBlockerGlobal>& fields) {
    fields.Inherit<AbstractInputBlocker>()
        .Add("inputMask", &InputBlockerGlobal::inputMaskTemplate)
        .Add("blockLayer", &InputBlockerGlobal::blockLayerConfig);
}

void InputBlockerGlobal::BlockInput(bool block) {
    inputMask->MaskInput(block, blockLayerConfig->sortingOrder);
}

SceneNode& InputBlockerGlobal::VisualParent() const {
    return inputMask->Node();
}

// Must run before the first block, because `BlockInput` and `VisualParent` both dereference the
// mask.
void InputBlockerGlobal::OnCreate() {
    inputMask = Instantiate(*inputMaskTemplate, &Node());
}

const Registration inputBlocker([](TypeRegistry& types) { types.Add<InputBlocker>().Add<InputBlockerGlobal>(); });

} // namespace Pellory
