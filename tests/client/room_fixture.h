#pragma once

#include "game/home/scene/home_scene_references.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {

/// Goes about the rooms of the home.
class RoomLaunchTest : public LaunchTest {
protected:
    using LaunchTest::LaunchTest;

    static InteriorCameraController& HomeCamera() { return *HomeSceneReferences::Instance().homeCamera; }
    /// On the floor that is shown.
    static SceneNode& Room(std::string_view name);
    /// The address of what stands in a main room's slot.
    static std::string ModelIn(std::string_view room, std::string_view slotId);

    std::vector<std::string> TextsWithoutCountdowns() const;

    void TapInScene(const SceneNode& node, Vector3 offset = {});
    void Focus(std::string_view room) { TapInScene(Room(room)); }
    /// Of the room that has the focus.
    void TapSlot(std::string_view room, const std::string& slotId);

    /// Through the chat.
    void OpenHazelsProfile();
    /// From her profile.
    void VisitHazel();
};

} // namespace Pellory
