#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/anim/AnimatedComponent.h"
#include "engine/audio/AudioHost.h"
#include "engine/device/NullDevice.h"
#include "engine/input/Cursor.h"
#include "engine/input/Devices.h"
#include "engine/process/FrameHost.h"
#include "engine/render/NullRenderer.h"
#include "engine/render/RenderHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/scenetest/ScriptedAssetService.h"
#include "engine/testing/ManualClock.h"
#include "engine/tween/TweenHost.h"
#include "engine/ui/UiHost.h"

namespace engine {

// A simulated finger. Positions are in pixels from the bottom left.
class ScriptedTouch {
 public:
  ScriptedTouch(InputDevices& devices, int id) : _devices(devices), _id(id) {}

  void Down(float x, float y) { _devices.SendTouch(_id, TouchPhase::Began, _place = {x, y}); }
  void Move(float x, float y) { _devices.SendTouch(_id, TouchPhase::Moved, _place = {x, y}); }
  void Up() { _devices.SendTouch(_id, TouchPhase::Ended, _place); }

 private:
  InputDevices& _devices;
  int _id;
  Vec2 _place;
};

// The program without window, graphics and sound, for tests, which control its time, its loads and its input.
//
//   HeadlessApp app;
//   app.Assets().AddFile("UI/Cell", R"({"format": 1, "objects": [...]})");
//   ...
//   app.Step(0.1);
class HeadlessApp {
 public:
  HeadlessApp();

  // Runs one frame, as if that many seconds had passed since the previous one.
  void Step(double seconds = 0.02);

  // The screen has 1920 x 1080 pixels by default.
  NullRenderer& Renderer() { return _renderer; }
  ScriptedAssetService& Assets() { return _assets; }
  void FinishLoad(const std::string& address) { _assets.FinishLoad(address); }
  void FailLoad(const std::string& address) { _assets.FailLoad(address); }

  NullDevice& Device() { return _device; }
  InputDevices& Devices() { return _devices; }
  // Returns the same finger for the same id.
  ScriptedTouch& Touch(int id);
  // Presses or releases a key or button. Throws for an unknown path.
  void Key(std::string_view path, bool isPressed);

  // Loads a template at once and keeps it until the end of the test. Throws when that fails.
  const Template& LoadTemplate(std::string_view address);

 private:
  ManualClock _clock;
  FrameHost _frames;
  NullRenderer _renderer;
  ScriptedAssetService _assets;
  Cursor _cursor;
  NullDevice _device;
  InputDevices _devices;
  TweenHost _tweens;
  AnimationHost _animation;
  SceneHost _scenes;
  AudioHost _sound;
  RenderHost _rendering;
  UiHost _ui;
  std::map<int, ScriptedTouch> _touches;
  std::vector<AssetHandle<Template>> _templates;
};

// Writes the names, active flags and described fields of a tree, for comparisons:
//
//   ItemCell
//     ItemView _spacing=0 _nameLabel=ItemCell/Name
//     Name (inactive)
std::string DumpTree(const SceneObject& root);

}  // namespace engine
