/*
 * Checks how a camera converts between world, screen and viewport, how the main camera is found,
 * and how CameraBrain drives a camera from the virtual cameras in the scene. The brain tests add
 * virtual cameras, step the app by chosen times and read the position of the brain's object. A
 * step of zero seconds lets the brain notice a new camera and begin its blend before time passes.
 */
#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {
namespace {

void ExpectNear(Vec3 a, Vec3 b, float tolerance) {
  EXPECT_LT(Distance(a, b), tolerance) << a.ToString() << " and " << b.ToString();
}

TEST(Camera, ConvertsPoints) {
  const HeadlessApp app;
  auto& camera = CreateObject("Camera").AddComponent<Camera>();
  // The picture is 1920 by 1080 with a vertical field of view of 60 degrees, so one unit at
  // distance 10 covers 540 / tan(30°) / 10 = 93.53 pixels, to the right of the centre at 960.
  ExpectNear(camera.WorldToScreen({1, 0, 10}), {1053.53f, 540, 10}, 0.01f);
  // A point behind the camera is mirrored on the screen, and its distance is negative.
  ExpectNear(camera.WorldToScreen({1, 0, -10}), {866.47f, 540, -10}, 0.01f);
  ExpectNear(camera.WorldToViewport({0, 0, 5}), {0.5f, 0.5f, 5}, 1e-5f);

  camera.GetTransform().SetPose({3, 2, 1}, Quat::Euler(20, 70, 0));
  const Vec3 point = {-4, 5, 9};
  // WorldToScreen keeps the distance in z, which is what lets ScreenToWorld find the same point
  // again.
  ExpectNear(camera.ScreenToWorld(camera.WorldToScreen(point)), point, 0.001f);
  const Vec3 onScreen = camera.WorldToScreen({12, 1, 4});
  const Ray ray = camera.ScreenPointToRay({onScreen.x, onScreen.y});
  // The cross product is zero when the point lies on the line of the ray.
  ExpectNear(Cross(Vec3{12, 1, 4} - ray.origin, ray.direction), {}, 0.001f);
  // The matrices for the renderer lead to the same pixel.
  const Vec4 clip = camera.ProjectionMatrix() * (camera.ViewMatrix() * Vec4{12, 1, 4, 1});
  // Dividing by w gives a range from -1 to 1 across the picture, which is scaled to pixels by half
  // its size.
  EXPECT_NEAR(clip.x / clip.w * 960 + 960, onScreen.x, 0.01f);
  EXPECT_NEAR(clip.y / clip.w * 540 + 540, onScreen.y, 0.01f);
}

TEST(Camera, MainIsTheFirstEnabledOneWithTheTag) {
  HeadlessApp app;
  EXPECT_EQ(Camera::Main(), nullptr);
  CreateObject("Other").AddComponent<Camera>();
  auto& first = CreateObject("First").AddComponent<Camera>();
  auto& second = CreateObject("Second").AddComponent<Camera>();
  first.Object().SetTag("MainCamera");
  second.Object().SetTag("MainCamera");
  EXPECT_EQ(Camera::Main(), &first);
  first.SetEnabled(false);
  EXPECT_EQ(Camera::Main(), &second);
}

class CameraBrainTest : public testing::Test {
 protected:
  VirtualCamera& Add(std::string name, float x, int priority) {
    auto& camera = CreateObject(std::move(name)).AddComponent<VirtualCamera>();
    camera.SetPriority(priority);
    camera.GetTransform().SetPosition({x, 0, 0});
    return camera;
  }
  float X() const { return brain.GetTransform().Position().x; }

  // Members are built in this order. The app must exist before objects are created, and the brain
  // is added to the camera's object.
  HeadlessApp app;
  Camera& camera = CreateObject("Camera").AddComponent<Camera>();
  CameraBrain& brain = camera.Object().AddComponent<CameraBrain>();
};

TEST_F(CameraBrainTest, InterruptedBlendGoesOnFromWhereItIs) {
  Add("A", 0, 1);
  app.Step();
  // The first virtual camera is taken at once, because there is nothing to blend from.
  EXPECT_FALSE(brain.IsBlending());
  VirtualCamera& b = Add("B", 10, 2);
  b.SetFieldOfView(40);
  app.Step(0);
  app.Step(0.5);
  // Half a second is the middle of the blend: x is halfway from 0 to 10, and the field of view is
  // halfway from 60 to 40.
  EXPECT_NEAR(X(), 5, 0.001f);
  EXPECT_NEAR(camera.FieldOfView(), 50, 0.001f);
  // The next blend begins at x = 5, where the interrupted blend stands, not at 0 or 10.
  Add("C", 25, 3);
  app.Step(0);
  EXPECT_NEAR(X(), 5, 0.001f);
  app.Step(0.5);
  EXPECT_NEAR(X(), 15, 0.001f);
  app.Step(0.6);
  EXPECT_EQ(X(), 25);
  EXPECT_FALSE(brain.IsBlending());
}

TEST_F(CameraBrainTest, ChoosesByPriorityThenByTheLastEnabled) {
  VirtualCamera& a = Add("A", 1, 5);
  VirtualCamera& b = Add("B", 2, 5);
  VirtualCamera& low = Add("Low", 3, 1);
  app.Step();
  EXPECT_EQ(brain.Live(), &b);
  // Enabling a camera again makes it the latest one, so it wins over another of equal priority.
  a.SetEnabled(false);
  a.SetEnabled(true);
  app.Step();
  EXPECT_EQ(brain.Live(), &a);
  a.SetEnabled(false);
  b.Object().SetActive(false);
  app.Step();
  EXPECT_EQ(brain.Live(), &low);
}

TEST_F(CameraBrainTest, TakesTheBlendOfThePair) {
  app.Assets().AddFile("Blends", R"({ "format": 1, "type": "CameraBlends", "blends": [
      {"time": 4}, {"from": "A", "to": "B", "time": 2, "curve": {"keys": [[0, 0, 1, 1], [1, 1, 1, 1]]}}, {"to": "B", "time": 8} ] })");
  AssetHandle<CameraBlends> blends = Load<CameraBlends>("Blends");
  blends.Wait();
  brain.SetCustomBlends(blends.Result());
  Add("A", 0, 1);
  app.Step();
  Add("B", 10, 2);
  app.Step(0);
  app.Step(0.5);
  // The entry that names both cameras wins over the one that names only the target and the one
  // that names neither. Its curve is straight, so 0.5 s of 2 s is a quarter of the way to 10.
  EXPECT_NEAR(X(), 2.5f, 0.001f);
}

TEST_F(CameraBrainTest, IsShakenMoreByWhatIsNear) {
  app.Assets().AddFile("Blast", R"({ "format": 1, "objects": [ { "name": "Blast", "components": [
      {"type": "ImpulseSource", "force": 1, "duration": 1, "range": 20} ] } ] })");
  Add("A", 0, 1);
  app.Step();
  // Measures a shake as the distance from the origin, where camera A holds the brain. The long
  // second step outlasts the impulse of one second, so that a shake does not leak into the next
  // measurement.
  const auto shakenBy = [&](float distance, int copies, bool isHeadless = false) {
    for (int i = 0; i < copies; ++i) {
      SceneObject* blast = Instantiate(app.LoadTemplate("Blast"));
      blast->GetTransform().SetPosition({distance, 0, 0});
      blast->SetHeadless(isHeadless);
      blast->Find<ImpulseSource>()->Generate();
    }
    app.Step(0.02);
    const float way = Length(brain.GetTransform().Position());
    app.Step(1);
    EXPECT_EQ(X(), 0) << "the shake is over";
    return way;
  };
  const float near = shakenBy(2, 1);
  EXPECT_GT(near, 0.5f);
  EXPECT_NEAR(shakenBy(2, 3), near, 0.001f) << "clients of one process show one explosion each";
  // The numbers fit a linear fall over the range of 20: 1 - 2 / 20 = 0.9 and 1 - 11 / 20 = 0.45,
  // which is half.
  EXPECT_NEAR(shakenBy(11, 1), near / 2, 0.001f);
  EXPECT_EQ(shakenBy(25, 1), 0);
  EXPECT_EQ(shakenBy(2, 1, true), 0) << "a server's copy";
}

TEST_F(CameraBrainTest, FollowsCartsAndLooksAtTargets) {
  app.Assets().AddFile("Track", R"({ "format": 1, "objects": [ { "name": "Track", "components": [
      {"id": "path", "type": "DollyPath", "points": [[0, 0, 0], [0, 0, 10]]} ], "children": [
      {"name": "Cart", "components": [ {"type": "DollyCart", "path": {"ref": "path"}, "speed": 2} ]} ] } ] })");
  SceneObject* track = Instantiate(app.LoadTemplate("Track"));
  auto* cart = track->FindBelow<DollyCart>();
  VirtualCamera& death = Add("Death", 0, 1);
  death.SetFollow(&cart->GetTransform());
  SceneObject& target = CreateObject("Target");
  death.SetLookAt(&target.GetTransform());
  app.Step(1);
  // Cart and target both lie on the z axis with the target behind, so the view must point along -z
  // however far the cart moves in the next step.
  target.GetTransform().SetPosition(cart->GetTransform().Position() + Vec3{0, 0, -3});
  const float before = cart->Position();
  app.Step(1);
  EXPECT_NEAR(cart->Position(), before + 2, 0.001f);
  ExpectNear(brain.GetTransform().Position(), {0, 0, cart->Position()}, 0.01f);
  ExpectNear(brain.GetTransform().Forward(), {0, 0, -1}, 0.001f);
}

}  // namespace
}  // namespace engine
