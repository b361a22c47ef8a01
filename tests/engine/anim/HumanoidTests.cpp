/*
 * Tests the packaged humanoid as a whole, so it depends on the shipped template, controller and
 * clips rather than on texts written here. The first test plays through running, reloading and
 * reaching, and judges the pose by where bones end up. The second compares the names in the clips
 * with those in the template.
 */
#include <gtest/gtest.h>

#include "engine/anim/Animator.h"
#include "engine/math/Vector.h"
#include "engine/scenetest/HeadlessApp.h"

// The packaged figure, as a server has it: no picture, but bones that carry hit boxes.
namespace engine {

TEST(Humanoid, RunsReloadsAndReaches) {
  HeadlessApp app;
  SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  Animator& animator = *figure.Find<Animator>();
  const auto at = [&](std::string_view name) { return figure.FindChild(name)->Position(); };

  animator.SetFloat(AnimHash("VerticalVelocity"), 1);
  // Applies the pose for the new speed without moving time on, so the left foot is in front at the
  // start of the round.
  animator.Evaluate(0);
  EXPECT_GT(at("Foot_L").z - at("Foot_R").z, 0.5f);
  animator.Evaluate(0.35f);  // half a round
  EXPECT_GT(at("Foot_R").z - at("Foot_L").z, 0.5f);

  animator.SetFloat(AnimHash("VerticalVelocity"), 0);
  animator.SetBool(AnimHash("IsArmed"), true);
  animator.SetTrigger(AnimHash("Reload"));
  animator.Evaluate(0.5f);
  const int arms = animator.LayerIndex("Arms");
  // No transition is left after half a second, so the tag below belongs to the reload alone.
  EXPECT_EQ(animator.TransitionDuration(arms), 0);
  EXPECT_EQ(animator.CurrentState(arms).tag, AnimHash("Busy"));
  EXPECT_GT(at("HitBox_Hand_R").z, 0.3f);
  animator.Evaluate(3);
  // A tag of 0 means none: the layer has left the reload by itself, and the hand is back.
  EXPECT_EQ(animator.CurrentState(arms).tag, 0);
  EXPECT_LT(at("HitBox_Hand_R").z, 0.3f);

  // Measured from the shoulder and about 0.38 away, so the goal doesn't depend on how the body
  // stands.
  const Vec3 goal = at("UpperArm_L") + Vec3{0.1f, 0.1f, 0.35f};
  animator.SetIkPosition(IkGoal::LeftHand, goal);
  animator.SetIkPositionWeight(IkGoal::LeftHand, 1);
  animator.Evaluate(0.1f);
  EXPECT_LT(Distance(at("Hand_L"), goal), 0.001f);
}

TEST(Humanoid, HasAllThatItsClipsMove) {
  HeadlessApp app;
  const SceneObject& figure = app.LoadTemplate("Characters/Humanoid").Root();
  for (const char* address :
       {"Clips/Idle", "Clips/Run", "Clips/RunBack", "Clips/RunLeft", "Clips/RunRight", "Clips/Crouch",
        "Clips/CrouchWalk", "Clips/Air", "Clips/Ladder", "Clips/Die", "Clips/Reload", "Clips/Rifle", "Clips/RifleUp",
        "Clips/RifleDown", "Clips/Pistol", "Clips/PistolUp", "Clips/PistolDown"}) {
    AssetHandle<Clip> clip = Load<Clip>(address);
    clip.Wait();
    // Stops before Result is used on a clip that didn't load.
    ASSERT_TRUE(clip.IsSucceeded());
    // Tracks find their bones by name, so a renamed bone would show up here.
    for (const PoseTrack& track : clip.Result()->Poses()) EXPECT_TRUE(figure.FindChild(track.target)) << track.target;
  }
}

}  // namespace engine
