#include "app/client/CharacterInput.h"

#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/input/CursorStateController.h"
#include "battle/rules/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/PointerEvents.h"

namespace app {

CharacterInput::CharacterInput(battle::InputManager& input, engine::World& world, bool locksCursor)
    : _input(input), _world(world) {
  if (!input.IsRequireCursorLock()) return;
  _cursor = &engine::CreateObject("CursorLock").AddComponent<battle::CursorStateController>();
  _cursor->SetLockCursorOnStart(locksCursor);
}

CharacterInput::~CharacterInput() {
  if (_cursor) engine::Destroy(&_cursor->Object());
}

void CharacterInput::GiveToCharacter() {
  SetSampled(true);
  battle::CursorStateController* cursor = _cursor.Get();
  if (!cursor) return;
  _input.SetMouseActionsEnabled(cursor->IsCursorLocked());
  // A closed screen often leaves the cursor above a button of the HUD. It must not stay there if it was locked before:
  // the next shot would press the button.
  const bool isFree = !cursor->IsCursorLocked() && !cursor->ReturnsToLock();
  cursor->FrontendIsActive(isFree && engine::IsPointerOverUi());
}

void CharacterInput::GiveToScreens() {
  SetSampled(false);
  if (battle::CursorStateController* cursor = _cursor.Get()) cursor->FrontendIsActive(true);
}

void CharacterInput::SetSampled(bool value) const {
  engine::World* world = _world.Get();
  if (auto* sampling = world ? world->Find<battle::SampleUserInputSystem>() : nullptr) sampling->SampleInput = value;
}

}  // namespace app
