/*
 * Checks rotations, matrices and vectors against known directions, against each other and against
 * GLM. Float results are compared with a tolerance; exact comparison is kept for special cases
 * such as zero input, where a fixed value must come back. Many checks go there and back, for
 * example from angles to a quaternion and to angles again.
 */
#include <bit>
#include <cmath>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <gtest/gtest.h>

#include "engine/math/Matrix.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {

namespace {

// Compares two plain structs of floats, such as Vec3 or Mat4, number by number.
template <class Values>
void ExpectNear(const Values& a, const Values& b, float tolerance = 1e-5f) {
  const auto* x = reinterpret_cast<const float*>(&a);
  const auto* y = reinterpret_cast<const float*>(&b);
  // ASSERT_NEAR leaves only this helper, so one wrong number is reported and the calling test goes
  // on.
  for (size_t i = 0; i < sizeof(Values) / sizeof(float); ++i) ASSERT_NEAR(x[i], y[i], tolerance) << "at index " << i;
}

// Of length 1, as 0.25 + 0.25 + 0.01 + 0.49 = 1. All four numbers differ, so parts in the wrong
// order are noticed.
constexpr Quat kSome = {0.5f, -0.5f, 0.1f, 0.7f};

}  // namespace

TEST(Quat, TurnsTheWayOfTheAxes) {
  ExpectNear(Rotate(Quat::Euler(0, 90, 0), Vec3::Forward()), Vec3::Right());
  ExpectNear(Rotate(Quat::Euler(90, 0, 0), Vec3::Forward()), -Vec3::Up());
  ExpectNear(Rotate(Quat::Euler(0, 0, 90), Vec3::Right()), Vec3::Up());
  // Euler angles are applied in the order roll, pitch, yaw.
  ExpectNear(Quat::Euler(20, 30, 40), Quat::Euler(0, 30, 0) * Quat::Euler(20, 0, 0) * Quat::Euler(0, 0, 40));
  // The axis may have any length; one of zero length gives no rotation.
  ExpectNear(Quat::FromAxis({0, 3, 0}, 90), Quat::Euler(0, 90, 0));
  EXPECT_EQ(Quat::FromAxis({}, 90), Quat());
}

// Angles come back between 0 and 360. With a pitch of 90 or 270, yaw and roll turn about the same
// line, so the whole turn is read as yaw and roll as 0.
TEST(Quat, EulerAnglesReadBackWithinTheCircle) {
  for (Vec3 angles : {Vec3{20, 30, 40}, Vec3{350, 200, 300}, Vec3{0, 359, 1}, Vec3{90, 50, 0}, Vec3{270, 50, 0}})
    ExpectNear(EulerAngles(Quat::Euler(angles)), angles, 0.01f);
  // Adding 360 to such a tiny negative angle would round to 360 in a float; it must read as 0.
  EXPECT_EQ(EulerAngles(Quat::Euler(-1e-9f, -1e-9f, 0)), Vec3());
}

TEST(Quat, LooksAlongForward) {
  for (Vec3 forward : {Vec3{1, 0, 0}, Vec3{0, 0, -1}, Vec3{-3, 2, -5}, Vec3{0.1f, -9, 0}}) {
    const Quat look = Quat::LookRotation(forward);
    ExpectNear(ForwardOf(look), Normalize(forward));
    EXPECT_NEAR(RightOf(look).y, 0, 1e-6f);
    EXPECT_GT(UpOf(look).y, 0);
  }
  EXPECT_EQ(Quat::LookRotation({}), Quat());
  // This up vector is -3 times forward, so the two give no direction to the right. Rounding may
  // leave a tiny cross product, which must not be taken for one.
  EXPECT_EQ(Quat::LookRotation({0.3f, 0.6f, 0.7f}, {-0.9f, -1.8f, -2.1f}), Quat());
}

// From 350 to 30 degrees is 40 the short way. A quarter of it gives 360, which is 0, and twice the
// way gives 430, which is 70, so the factor isn't clamped. The last case has a very small angle,
// where dividing by its sine gets inexact.
TEST(Quat, SlerpGoesTheShorterWayAndBeyond) {
  const Quat from = Quat::Euler(0, 350, 0), to = Quat::Euler(0, 30, 0);  // the two quaternions have opposite signs
  EXPECT_NEAR(EulerAngles(Slerp(from, to, 0.25f)).y, 0, 0.01f);
  EXPECT_NEAR(EulerAngles(Slerp(from, to, 2)).y, 70, 0.01f);
  EXPECT_NEAR(EulerAngles(Slerp(from, Quat::Euler(0, 351, 0), 0.5f)).y, 350.5f, 0.01f);
}

// Dividing by a length of zero would give NaN, so this case needs its own answer.
TEST(Quat, AllZerosStandForNoRotation) {
  constexpr Quat zero = {0, 0, 0, 0};
  EXPECT_EQ(Rotate(zero, {1, 2, 3}), (Vec3{1, 2, 3}));
  EXPECT_EQ(Inverse(zero), Quat());
  EXPECT_EQ(Normalize(zero), Quat());
  EXPECT_EQ(ToMatrix({}, zero), Mat4());
}

// Memory layouts and products must agree, as sources hand matrices and quaternions to GLM and back.
TEST(Mat4, AgreesWithGlm) {
  const Quat rotation = Normalize(kSome);
  // The GLM constructor takes w first, though it is stored last. The comparison without tolerance
  // below proves the equal layout.
  const glm::quat other(rotation.w, rotation.x, rotation.y, rotation.z);
  ExpectNear(rotation, std::bit_cast<Quat>(other), 0);
  const Mat4 m = ToMatrix({1, 2, 3}, rotation, {2, 3, 4});
  const auto theirs = std::bit_cast<glm::mat4>(m);
  const glm::mat4 turned = glm::mat4_cast(other), inverse = glm::inverse(theirs), square = theirs * theirs;
  ExpectNear(ToMatrix({}, rotation), std::bit_cast<Mat4>(turned));
  ExpectNear(Inverse(m), std::bit_cast<Mat4>(inverse));
  ExpectNear(m * m, std::bit_cast<Mat4>(square), 1e-4f);

  Mat4 general = m;  // a matrix that doesn't come from a pose
  // These numbers are 0 in the matrix of a pose, so an inverse that relies on that would fail
  // here.
  general.columns[0].w = 0.5f;
  general.columns[2].w = -1;
  ExpectNear(general * Inverse(general), Mat4());

  ExpectNear(ToPose(m), Pose{{1, 2, 3}, rotation});
  ExpectNear(ScaleOf(m), Vec3{2, 3, 4});
  // After a half turn w is 0, so FromMatrix can't divide by it and must start from another part. A
  // quaternion and its negative are the same rotation, hence the absolute value.
  for (Vec3 angles : {Vec3{180, 0, 0}, Vec3{0, 180, 0}, Vec3{0, 0, 180}, Vec3{10, 170, 20}})
    EXPECT_NEAR(std::abs(Dot(Quat::FromMatrix(ToMatrix({}, Quat::Euler(angles))), Quat::Euler(angles))), 1, 1e-5f);
}

// A length of 1e-6 is enough for Normalize but counts as zero for NormalizeOrZero. The square of
// 1e-20 is below the normal range of a float, so there both give up.
TEST(Vector, ShortVectorsAreNormalizedInTwoWays) {
  const Vec3 tiny = {1e-6f, 0, 0};
  EXPECT_EQ(Normalize(tiny), Vec3::Right());
  EXPECT_EQ(NormalizeOrZero(tiny), Vec3());
  EXPECT_EQ(Normalize(Vec3{1e-20f, 0, 0}), Vec3());
}

TEST(Vector, AnglesAndSteps) {
  EXPECT_NEAR(SignedAngle(Vec3::Forward(), {2, 0, 0}, Vec3::Up()), 90, 1e-4f);
  EXPECT_NEAR(SignedAngle(Vec3::Forward(), {-2, 0, 0}, Vec3::Up()), -90, 1e-4f);
  EXPECT_EQ(MoveTowards(1.0f, -3.0f, 0.5f), 0.5f);
  // The target is 0.1 away, less than the step, so the result is the target itself and not a point
  // beyond it.
  EXPECT_EQ(MoveTowards(Vec3{1, 0, 0}, Vec3{1, 0.1f, 0}, 0.5f), (Vec3{1, 0.1f, 0}));

  float value = 0, velocity = 0;
  for (int frame = 0; frame < 300; ++frame) {
    // SmoothDamp keeps its speed in velocity, which must be passed on from frame to frame. In 300
    // frames, or 4.8 s, the value nears 10 without turning back or overshooting.
    const float next = SmoothDamp(value, 10, velocity, 0.3f, 0.016f);
    ASSERT_GE(next, value);
    ASSERT_LE(next, 10);
    value = next;
  }
  EXPECT_NEAR(value, 10, 1e-3f);
  EXPECT_EQ(SmoothDamp(3, 3, velocity = 0, 0.3f, 0.016f), 3);
}

}  // namespace engine
