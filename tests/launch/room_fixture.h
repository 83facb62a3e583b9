#pragma once

#include "game/home/scene/home_scene_references.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {

/// Base of the tests that play in the rooms of the home.
class RoomLaunchTest : public LaunchTest {
protected:
    using LaunchTest::LaunchTest;

    static InteriorCameraController& HomeCamera() { return *HomeSceneReferences::Instance().homeCamera; }
    /// Returns a room on the current floor.
    static SceneNode& Room(std::string_view name);
    /// Returns the address of the asset that is shown in a slot for furniture. The room must not be a hero's bedroom.
    static std::string ModelIn(std::string_view room, std::string_view slotId);

    std::vector<std::string> TextsWithoutCountdowns() const;

    void TapInScene(const SceneNode& node, Vector3 offset = {});
    void Focus(std::string_view room) { TapInScene(Room(room)); }
    /// Taps a slot for furniture in the room on which the camera is focused.
    void TapSlot(std::string_view room, const std::string& slotId);

    /// Opens Hazel's profile by tapping her picture next to a message in the chat.
    void OpenHazelsProfile();
    /// Opens Hazel's profile, and visits her from there.
    void VisitHazel();
};

} // namespace Pellory
