/*
 * Tests the backend on the real SDL and OpenAL libraries, with no need for a screen, a speaker or
 * a person. Environment variables choose drivers that write sound to a file or keep the window
 * invisible. Input is pushed into SDL's event queue or comes from a virtual joystick, and
 * app.Step() carries it to InputDevices, where the tests look it up. The variables must be set
 * before the library starts, and the HeadlessApp must exist before a Backend, which is started on
 * the current FrameHost.
 */
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <thread>

#include <SDL2/SDL.h>

#include "engine/backend/Backend.h"
#include "engine/backend/openal/OpenAlDevice.h"
#include "engine/render/IRenderer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

// This test comes before all that open a sound device: the library reads its settings only once.
TEST(OpenAlDevice, PlaysToTheRightEar) {
  const TemporaryFolder folder;
  const std::string settings = folder.Path() + "/settings", output = folder.Path() + "/output";
  // The unnamed stream is closed at the end of the statement, so the settings are complete before
  // the library reads them.
  std::ofstream(settings) << "[wave]\nfile = " << output << '\n';
  setenv("ALSOFT_CONF", settings.c_str(), 1);
  setenv("ALSOFT_DRIVERS", "wave", 1);
  std::vector<int16_t> samples(44100);
  for (size_t i = 0; i < samples.size(); ++i)
    samples[i] = static_cast<int16_t>(10000 * std::sin(0.1 * static_cast<double>(i)));
  Voice voice{.id = 1, .clip = std::make_shared<const AudioClip>(1, 44100, std::move(samples)), .gain = 1};
  voice.direction = Vec3::Right();
  {
    // The device lives in its own block because the output file is finished only when the device
    // closes; it is read right after.
    OpenAlDevice device;
    device.Play({&voice, 1});
    // The library mixes on a thread of its own in real time, so the test has to give it time to
    // write some sound.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    device.Play({});
  }
  std::ifstream file(output, std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(file), {});
  // The sound follows the name "data" and its size, 4 bytes each.
  const size_t start = bytes.find("data") + 8;
  ASSERT_LT(start, bytes.size());
  std::vector<float> frames((bytes.size() - start) / sizeof(float));
  std::memcpy(frames.data(), bytes.data() + start, frames.size() * sizeof(float));
  float loudest[2] = {};
  // Left and right samples take turns, so even places are the left ear and odd ones the right.
  for (size_t i = 0; i < frames.size(); ++i) loudest[i % 2] = std::max(loudest[i % 2], std::abs(frames[i]));
  EXPECT_GT(loudest[1], 0.1f);
  EXPECT_LT(loudest[0], loudest[1] / 2);
}

class BackendTest : public testing::Test {
 protected:
  // With the driver "offscreen" the window is invisible, with "dummy" it can't draw.
  std::unique_ptr<Backend> Start(const char* driver) {
    // SDL looks at this variable when its video part starts, so it has to be set before the
    // backend is.
    setenv("SDL_VIDEODRIVER", driver, 1);
    return Backend::Start(*FrameHost::Current(), "Test");
  }
  static void Push(uint32_t type, const std::function<void(SDL_Event&)>& fill) {
    // Fields that fill() leaves alone stay zero. SDL copies the event into its queue, so a local
    // one is enough.
    SDL_Event event = {};
    event.type = type;
    fill(event);
    SDL_PushEvent(&event);
  }

  HeadlessApp app;
};

TEST_F(BackendTest, PassesOnKeysMouseAndTouches) {
  const std::unique_ptr<Backend> backend = Start("offscreen");
  ASSERT_TRUE(backend->HasWindow());
  EXPECT_TRUE(IRenderer::Current().IsDrawing());
  InputDevices& devices = InputDevices::Current();
  EXPECT_TRUE(devices.IsPresent(InputDevice::Keyboard));
  app.Step();

  Push(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym.scancode = SDL_SCANCODE_KP_0; });
  Push(SDL_MOUSEMOTION, [](SDL_Event& e) {
    e.motion.x = 100;
    e.motion.y = 20;  // counted from the top of the window
    e.motion.yrel = 5;
  });
  Push(SDL_FINGERDOWN, [](SDL_Event& e) {
    // Too big for 32 bits: the engine must not cut the number but give the touch a small id of its
    // own, here 0.
    e.tfinger.fingerId = 77777777777;
    e.tfinger.x = 0.25f;
    e.tfinger.y = 0.25f;
  });
  app.Step();
  EXPECT_TRUE(devices.Find("<Keyboard>/numpad0")->WasPressed());
  // The engine counts y from the bottom of the 720 high window: 720 - 20 = 700. For the same
  // reason a move of 5 down becomes -5.
  EXPECT_EQ(devices.Find("<Mouse>/position")->Value(), (Vec2{100, 700}));
  EXPECT_EQ(devices.Find("<Mouse>/delta")->Value(), (Vec2{0, -5}));
  ASSERT_EQ(devices.Touches().size(), 1u);
  EXPECT_EQ(devices.Touches()[0].id, 0);
  // SDL gives touches as fractions of the window: 0.25 * 1280 = 320 and (1 - 0.25) * 720 = 540.
  EXPECT_EQ(devices.Touches()[0].position, (Vec2{320, 540}));
}

TEST_F(BackendTest, GamepadsComeAndGo) {
  const std::unique_ptr<Backend> backend = Start("offscreen");
  InputDevices& devices = InputDevices::Current();
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // the test's window never has the focus
  const int number = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                               SDL_CONTROLLER_BUTTON_MAX, 0);
  ASSERT_GE(number, 0) << SDL_GetError();
  // The test needs its own open joystick to move the axes, and closes it before the device is
  // detached.
  SDL_Joystick* joystick = SDL_JoystickOpen(number);
  app.Step();
  EXPECT_TRUE(devices.IsPresent(InputDevice::Gamepad));

  SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MIN);  // stick pushed forward
  SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, 3000);  // worn stick that rests off its centre
  SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_JOYSTICK_AXIS_MAX);
  SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_DPAD_LEFT, 1);
  app.Step();
  const Vec2 stick = devices.Find("<Gamepad>/leftStick")->Value();
  // SDL's axis points down, so its minimum arrives as +1.
  EXPECT_NEAR(stick.y, 1, 0.01f);
  // 3000 / 32767 is about 0.09: the small offset is passed on as it is, without a dead zone.
  EXPECT_NEAR(stick.x, 0.09f, 0.01f);
  EXPECT_EQ(devices.Find("<Gamepad>/rightTrigger")->Value().x, 1);
  EXPECT_TRUE(devices.Find("<Gamepad>/dpad/left")->IsPressed());

  SDL_JoystickClose(joystick);
  // The pad goes away with its stick pushed and a button held. No event of letting go comes from
  // the test, yet the controls must return to rest.
  SDL_JoystickDetachVirtual(number);
  app.Step();
  EXPECT_FALSE(devices.IsPresent(InputDevice::Gamepad));
  EXPECT_EQ(devices.Find("<Gamepad>/leftStick")->Value(), Vec2());
  EXPECT_FALSE(devices.Find("<Gamepad>/dpad/left")->IsPressed());
}

TEST_F(BackendTest, GoesOnWithoutAWindow) {
  // The capture has to exist before the start, which is when the warning is logged.
  const LogCapture log;
  const std::unique_ptr<Backend> backend = Start("dummy");
  EXPECT_FALSE(backend->HasWindow());
  EXPECT_EQ(log.Count(LogLevel::Warn, "There is no window: "), 1);
  EXPECT_FALSE(IRenderer::Current().IsDrawing());
  app.Step();
}

}  // namespace
}  // namespace engine
