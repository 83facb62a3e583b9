#pragma once

#include "foundation/localization/localized_string.h"
#include "game/home/ui/furniture_slot_events.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {

class FurnitureSlotSettings;
class RoomFurniture;
struct UserHero;

/// Fills the widget data of a bedroom with the hero who lives there, and with the hero's furniture. The template
/// "Home/RazezeRoomWidgets" shows the hero.
///
/// The argument is an index into `CityService::PostableUserLands`. If there is no land with this index, the room is
/// locked.
class RazezeRoomPopulator : public GenericWidgetPopulator, public FurnitureSlotEvents {
public:
    RazezeRoomPopulator();
    ~RazezeRoomPopulator() override;

    void OnRoomFocus() { SetFocused(true); }
    void OnRoomUnfocus() { SetFocused(false); }

    static void Describe(Fields<RazezeRoomPopulator>& fields);
    /// If the XML doesn't set `furnitureSlotSettings`, uses the component on the populator's own node.
    static void Wire(RazezeRoomPopulator& populator);

    /// Raised when the popup of a slot is about to open.
    Event<> OnFurnitureSlotShown;

protected:
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void SetFocused(bool focused);
    void Populate();
    void PopulateFurniture(int residentType);
    void SetResident(const Ref<UserHero>& hero);
    void DisplayFurnitureSlotPreview(const ListRef& args);

    Handle<FurnitureSlotSettings> furnitureSlotSettings;
    LocalizedString securityInfoTitle = "Security";
    LocalizedString securityInfoMessage =
        "Razezes provide security against Drama by defending your home against other players.\n\nEach Razeze also "
        "provides an increase to the protected cap on your resources! To get these benefits, make sure they're at "
        "Home, not completely stressed, and in a Defender Room (those are on the first floor, with the Defender Shield "
        "icon).";
    LocalizedString securityInfoConfirmText = "OK";

    int roomIndex = -1;
    std::optional<int> heroType;
    bool roomFocused = false;
    Ref<RoomFurniture> furniture;
};

} // namespace Pellory
