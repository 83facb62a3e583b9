#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/dictionary.h"
#include "ui/scenes/scene_contracts.h"

namespace Pellory {

class MultiSiteInteriorController;
struct MultiSite;

/// Controls the scene in which buildings with several floors are shown from inside. It loads the interior for the type
/// of the building. The arguments of the scene are the interior type, the `MultiSite` and the zone.
class MultiSiteInteriorSceneController final : public Component, public IAddressableSceneController {
public:
    bool ShouldReloadScene(const ListRef& args) override;
    Ref<IOperationHandle> PrepBeforePresent(const ListRef& args) override;
    void OnWillPresent() override;
    void OnDidPresent() override;
    void OnWillDismiss() override {}
    void OnDidDismiss() override;
    Ref<IOperationHandle> CleanupAfterDismiss() override;

    /// Loads an interior that the player may be about to enter. Must not be called while the scene is running.
    void OnPreload(int interiorType) { LoadInteriorTemplate(interiorType); }
    void OnCancelPreload();

    bool IsShowingMultiSite(RealmCoordinate xy) const;
    /// Null if no interior is loaded.
    Handle<MultiSiteInteriorController> GetActiveInteriorController() const { return interior; }

    static void Describe(Fields<MultiSiteInteriorSceneController>& fields);

private:
    void LoadInteriorTemplate(int interiorType);
    void OnTemplateLoadComplete(const std::string& loadedAddress, const Ref<MultiSiteInteriorController>& newTemplate);
    void DestroyCurrentLoadedInteriorAndTemplate();

    /// The parent of the interior. It is only active while the scene is shown.
    Handle<SceneNode> interiorParent;

    std::optional<int> interiorType;
    Ref<MultiSite> multiSite;
    int zone = 0;

    /// The address of the interior that was requested last, even if it hasn't been loaded.
    std::string templateAddress;
    Ref<IOperationHandle> currentTemplateLoad;
    Dictionary<std::string, Ref<IOperationHandle>> templateLoadsByAddress;
    Ref<MultiSiteInteriorController> loadedTemplate;
    Handle<MultiSiteInteriorController> interior;
};

} // namespace Pellory
