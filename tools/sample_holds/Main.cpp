// sample_holds: finds out where the packaged figure holds its weapons, in each pose and for each pitch of the aim, and
// writes it into Characters/WeaponAttachPoints.json. Do this again after every change of how the figure holds weapons.
// The places for looking through the sight are written by hand, and stay as they are.

#include <cmath>
#include <cstdio>
#include <string>

#include "app/Types.h"
#include "battle/stage/visuals/CharacterWeaponAttachPointsAsset.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "engine/anim/Animator.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeRegistry.h"

namespace {

using namespace engine;
using Asset = battle::CharacterWeaponAttachPointsAsset;

// The address for loading; Run adds the ending for writing.
constexpr const char* kFile = "Characters/WeaponAttachPoints";

template <class T>
AssetRef<T> LoadNow(const char* address) {
  // Blocks until the asset is there, so that the callers can go on in a straight line.
  AssetHandle<T> handle = Load<T>(address);
  handle.Wait();
  if (!handle.IsSucceeded()) throw std::runtime_error(std::string("can't load ") + address);
  return handle.Result();
}

class Figure {
 public:
  // Gives the figure an empty object as its weapon and remembers what the controller hangs it on.
  // That parent is what gets measured, so it is read only after the weapon has been added and made
  // active. The scene owns both objects, so a Figure must not outlive the SceneHost.
  Figure() : _figure(*Instantiate(LoadNow<Template>("Characters/Humanoid"), nullptr, Place::Local)) {
    SceneObject& weapon = CreateObject("Weapon");
    auto& hands = *_figure.Find<battle::WeaponAttachController>();
    hands.AddWeapon(weapon, 0, true);
    hands.SetWeaponActive(weapon, true, false, false);
    _hand = &weapon.Parent()->GetTransform();
  }

  struct Situation {
    int32_t HandleType;
    bool IsCrouching, IsRunning, IsAiming;
  };
  // The weapon's place in the middle of the figure's movement.
  Asset::PointDefinition Sample(const Situation& situation, float pitch) const {
    Animator& animator = *_figure.Find<Animator>();
    // Starts afresh, so that a sample doesn't depend on the one before it.
    animator.Rebind();
    animator.SetInt(AnimHash("WeaponHandleType"), situation.HandleType);
    for (const char* flag : {"IsArmed", "IsGrounded"}) animator.SetBool(AnimHash(flag), true);
    animator.SetBool(AnimHash("IsAiming"), situation.IsAiming);
    animator.SetInt(AnimHash("AimingType"), situation.IsAiming ? 1 : 0);
    animator.SetBool(AnimHash("IsCrouching"), situation.IsCrouching);
    for (const char* speed : {"VerticalVelocity", "VelocityMagnitude"})
      animator.SetFloat(AnimHash(speed), situation.IsRunning ? 1 : 0);
    // The animator counts the angle the other way round: a pitch of 30 goes in as -30, while the
    // returned point keeps 30.
    animator.SetFloat(AnimHash("Aiming Angle"), -pitch);
    // 60 steps of 0.05 make 3 seconds.
    for (int i = 0; i < 60; ++i) animator.Evaluate(0.05f);  // all transitions are over
    constexpr int kSamples = 64;
    Vec3 position, forward, up;
    for (int i = 0; i < kSamples; ++i) {
      animator.Evaluate(0.05f);
      // Adds up the mean position over 3.2 seconds. The directions are only summed, as their
      // length doesn't matter to LookRotation. Angles couldn't be averaged like this: 359 and 1
      // would give 180 instead of 0.
      position += _hand->Position() / kSamples;
      forward += _hand->Forward();
      up += _hand->Up();
    }
    Vec3 angles = EulerAngles(Quat::LookRotation(forward, up));
    // Brings the angles to at most 180, so that a slight turn looks slight in the file: 350
    // becomes -10.
    for (float* angle : {&angles.x, &angles.y, &angles.z})
      if (*angle > 180) *angle -= 360;
    return {pitch, position, angles};
  }

 private:
  SceneObject& _figure;
  const Transform* _hand = nullptr;
};

// --- The file

std::string Text(Vec3 v) {
  char text[64];
  // Thousandths are enough, and they keep tiny differences out of the file. Adding zero turns -0
  // into 0: -0.0004 would otherwise be written as "-0".
  const auto rounded = [](float value) { return std::round(value * 1000) / 1000 + 0.0f; };
  std::snprintf(text, sizeof text, "[%g, %g, %g]", rounded(v.x), rounded(v.y), rounded(v.z));
  return text;
}

// Angles are written as whole numbers. The comma goes before each point but the first, so an empty
// list is still valid JSON.
std::string Text(const std::vector<Asset::PointDefinition>& points) {
  std::string text = "{\"Points\": [";
  for (const Asset::PointDefinition& point : points) {
    if (&point != &points.front()) text += ",\n      ";
    text += "{\"Angle\": " + std::to_string(std::lround(point.Angle)) + ", \"Position\": " + Text(point.Position) +
            ", \"Rotation\": " + Text(point.Rotation) + "}";
  }
  return text + "]}";
}

// Plays six poses at five pitches, which makes 30 samples for one handle type. The names of the
// poses become the keys in the file.
std::string Text(const Figure& figure, const Asset::WeaponHandleAnimations& held) {
  const struct {
    const char* name;
    bool isCrouching, isRunning, isAiming;
  } poses[] = {{"StandWalking", false, false, false}, {"StandRunning", false, true, false},
               {"StandAiming", false, false, true},   {"CrouchWalking", true, false, false},
               {"CrouchRunning", true, true, false},  {"CrouchAiming", true, false, true}};
  std::string text = "{\"HandleType\": " + std::to_string(held.HandleType);
  for (const auto& pose : poses) {
    std::vector<Asset::PointDefinition> points;
    for (const float pitch : {-60, -30, 0, 30, 60})
      points.push_back(figure.Sample({held.HandleType, pose.isCrouching, pose.isRunning, pose.isAiming}, pitch));
    text += std::string(",\n    \"") + pose.name + "\": " + Text(points);
  }
  // Taken from the loaded file, not from the figure. These values pass through the same rounding,
  // so finer digits written by hand are lost.
  return text + ",\n    \"FirstPersonAimDownSight\": " + Text(held.FirstPersonAimDownSight.Points) + "}";
}

// The services stand before the first load, and the figure comes last, so that it goes first at
// the end.
void Run() {
  FrameHost frames;
  AssetService assets(Catalog::OfFolder(PackagedFolder()));
  app::AddAssetKinds(assets);
  const SceneHost scenes(frames);
  // The file is input as well as output: it says which handle types there are, so it must already
  // exist. A new type needs an entry there before it can be sampled.
  const AssetRef<Asset> known = LoadNow<Asset>(kFile);
  const Figure figure;
  std::string text =
      "{ \"format\": 1, \"type\": \"CharacterWeaponAttachPointsAsset\",\n  "
      "\"DefaultWeaponAnimatedAttachPoint\": " +
      Text(figure, known->DefaultWeaponAnimatedAttachPoint) + ",\n  \"WeaponAnimatedAttachPoints\": [";
  for (const Asset::WeaponHandleAnimations& held : known->WeaponAnimatedAttachPoints)
    text += (&held == &known->WeaponAnimatedAttachPoints.front() ? "" : ",\n  ") + Text(figure, held);
  text += "] }\n";
  // Written only when the whole text is ready, so an error while sampling leaves the old file as
  // it was. A returned reason means that the replacement failed.
  if (const auto reason = TryReplaceFileIn(PackagedFolder(), std::string(kFile) + ".json", text))
    throw std::runtime_error(*reason);
}

}  // namespace

// Errors from loading, sampling and writing all end here, as a message and the result 1.
int main() {
  try {
    app::RegisterTypes(TypeRegistry::Shared());
    Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
