/*
 * Hands the mouse to the screens and back to the character, and checks that the cursor's lock ends
 * as it was when the input was created. The scenario runs once with a free and once with a locked
 * cursor, each time in a new headless app with its own client world.
 */
#include <gtest/gtest.h>

#include "app/client/CharacterInput.h"
#include "battle/rules/input/InputManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"

namespace app {

TEST(CharacterInput, LeavesTheMouseAsItWasBeforeAScreen) {
  for (const bool wasLocked : {false, true}) {
    engine::HeadlessApp host;
    for (const auto device : {engine::InputDevice::Mouse, engine::InputDevice::Keyboard})
      host.Devices().SetPresent(device, true);
    host.Assets().AddFile("Button", R"({ "format": 1, "objects": [ { "name": "Canvas", "rect": {}, "components": [
      {"type": "Canvas"}], "children": [
      { "name": "Button", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, "components": [{"type": "Image"}]} ] } ] })");
    Instantiate(host.LoadTemplate("Button"));
    core::ConfigVarManager vars;
    vars.RegisterConfigVarsFromAssembly("battle", battle::InputManager::RegisterConfigVars);
    battle::InputManager manager([] { return false; });
    engine::World& world = engine::Worlds::Create("Client", engine::WorldKind::Client);
    CharacterInput input(manager, world, wasLocked);
    host.Step();
    EXPECT_EQ(engine::Cursor::Current().IsLocked(), wasLocked);

    // The button goes down before the hand-over and stays down, so the change happens in the
    // middle of a press on the image that fills the canvas.
    host.Devices().PressMouse(engine::MouseButton::Left, true, {500, 500});
    input.GiveToScreens();
    host.Step();
    // Giving the mouse back in three frames running shows that a repeated call leaves the lock
    // alone too.
    for (int i = 0; i < 3; ++i) {
      input.GiveToCharacter();
      host.Step();
    }
    EXPECT_EQ(engine::Cursor::Current().IsLocked(), wasLocked);
    world.Dispose();
  }
}

}  // namespace app
