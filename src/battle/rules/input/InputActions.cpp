/*
 * Holds the table of control schemes, action maps and bindings as JSON text and hands it to the
 * base class, which the members declared in InputActions.h then search by name. Map, action and
 * scheme names are therefore a contract between the two files: a renamed action here needs the
 * same change in the matching Named call there. The group of a scheme is what InputManager sets as
 * the binding mask, so the groups of a binding tie it to desktop or touch controls.
 */
#include "battle/rules/input/InputActions.h"

namespace battle {

namespace {

// The delimiter json is needed because the text itself contains a parenthesis followed by a quote,
// after the ScaleVector2 arguments, which would end a plain raw string. Slot numbers don't follow
// the keys: key 1 equips slot 3, key 2 slot 1 and key 3 slot 2. Mouse movement is scaled by 0.1,
// so a delta of 50 becomes 5, while the virtual mouse has no such processor. Some keys serve
// twice: T is SecondAction and, with left Shift, ThirdAction; U is FastRepairJammed and, with
// right Shift, HideUI. CursorStateController also reads Escape and left Ctrl directly, so
// rebinding Close or Walk here doesn't change its behavior.
constexpr std::string_view kInputActions = R"json({
  "schemes": [
    {"name": "Desktop", "group": "Desktop"},
    {"name": "TouchScreen", "group": "TouchScreen"}
  ],
  "maps": [
    { "map": "Gameplay", "actions": [
      { "action": "Fire1", "bindings": [
        {"path": "<Mouse>/leftButton", "groups": ["Desktop"]},
        {"path": "<Gamepad>/rightTrigger", "groups": ["TouchScreen", "Desktop"], "processors": ["AxisDeadzone"]} ] },
      { "action": "Fire2", "bindings": [ {"path": "<Keyboard>/numpad0", "groups": ["TouchScreen"]} ] },
      { "action": "Jump", "bindings": [ {"path": "<Keyboard>/space"}, {"path": "<Gamepad>/buttonSouth"} ] },
      { "action": "AimSwitch", "bindings": [
        {"path": "<Keyboard>/x"}, {"path": "<Mouse>/rightButton"},
        {"path": "<Gamepad>/leftTrigger", "processors": ["AxisDeadzone"]} ] },
      { "action": "CrouchSwitch", "bindings": [ {"path": "<Keyboard>/c"}, {"path": "<Gamepad>/buttonEast"} ] },
      { "action": "Reload", "bindings": [ {"path": "<Keyboard>/r"}, {"path": "<Gamepad>/buttonWest"} ] },
      { "action": "Move", "kind": "vector", "bindings": [
        {"up": "<Keyboard>/w", "down": "<Keyboard>/s", "left": "<Keyboard>/a", "right": "<Keyboard>/d"},
        {"up": "<Keyboard>/upArrow", "down": "<Keyboard>/downArrow",
         "left": "<Keyboard>/leftArrow", "right": "<Keyboard>/rightArrow"},
        {"path": "<Gamepad>/leftStick"} ] },
      { "action": "Look", "kind": "vector", "bindings": [
        {"path": "<Mouse>/delta", "groups": ["Desktop"], "processors": ["ScaleVector2(x=0.1,y=0.1)"]},
        {"path": "<VirtualMouse>/delta", "groups": ["TouchScreen"]}, {"path": "<Gamepad>/rightStick"} ] },
      { "action": "Sprint", "bindings": [ {"path": "<Keyboard>/leftShift"}, {"path": "<Gamepad>/leftStickPress"} ] },
      { "action": "Walk", "bindings": [ {"path": "<Keyboard>/leftCtrl"} ] },
      { "action": "ChangeFireMode", "bindings": [ {"path": "<Keyboard>/b"}, {"path": "<Gamepad>/rightShoulder"} ] },
      { "action": "Equip Slot 1", "bindings": [ {"path": "<Keyboard>/2"}, {"path": "<Gamepad>/dpad/up"} ] },
      { "action": "Equip Slot 2", "bindings": [ {"path": "<Keyboard>/3"}, {"path": "<Gamepad>/dpad/right"} ] },
      { "action": "Equip Slot 3", "bindings": [ {"path": "<Keyboard>/1"}, {"path": "<Gamepad>/dpad/down"} ] },
      { "action": "Equip Slot 4", "bindings": [ {"path": "<Keyboard>/4"}, {"path": "<Gamepad>/dpad/left"} ] },
      { "action": "Equip Slot 5", "bindings": [ {"path": "<Keyboard>/5"} ] },
      { "action": "FastThrow", "bindings": [ {"path": "<Keyboard>/g", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "FastHealing", "bindings": [ {"path": "<Keyboard>/y", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "FastRepairDisabled", "bindings": [ {"path": "<Keyboard>/h", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "FastRepairLeaking", "bindings": [ {"path": "<Keyboard>/j", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "FastRepairJammed", "bindings": [ {"path": "<Keyboard>/u", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "ChangeGrenade", "bindings": [ {"path": "<Keyboard>/z", "groups": ["Desktop", "TouchScreen"]} ] } ] },
    { "map": "GameplayUI", "actions": [
      { "action": "OpenInventory", "bindings": [ {"path": "<Keyboard>/i"} ] },
      { "action": "Action", "bindings": [ {"path": "<Keyboard>/e"}, {"path": "<Gamepad>/buttonNorth"} ] },
      { "action": "Close", "bindings": [ {"path": "<Keyboard>/escape"} ] },
      { "action": "Confirm", "bindings": [ {"path": "<Keyboard>/enter"}, {"path": "<Keyboard>/numpadEnter"} ] },
      { "action": "OpenStatus", "bindings": [ {"path": "<Keyboard>/o"} ] },
      { "action": "OpenMap", "bindings": [ {"path": "<Keyboard>/m"} ] },
      { "action": "SecondAction", "bindings": [ {"path": "<Keyboard>/t", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "ThirdAction", "bindings": [
        {"modifier": "<Keyboard>/leftShift", "path": "<Keyboard>/t", "groups": ["Desktop", "TouchScreen"]} ] } ] },
    { "map": "Cheating", "actions": [
      { "action": "SelfHarm", "bindings": [
        {"modifier": "<Keyboard>/rightShift", "path": "<Keyboard>/p", "groups": ["Desktop", "TouchScreen"]} ] },
      { "action": "HideUI", "bindings": [
        {"modifier": "<Keyboard>/rightShift", "path": "<Keyboard>/u", "groups": ["Desktop", "TouchScreen"]} ] } ] }
  ]
})json";

}  // namespace

// The base class receives the text before Gameplay, GameplayUI and Cheating are initialized, which
// matters because their initializers already call FindMap.
InputActions::InputActions() : InputActionSet(kInputActions) {}

}  // namespace battle
