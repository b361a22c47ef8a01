/*
 * Tests when the feet and clothes of a figure make sounds, which sounds they are and how loud. The
 * figure stands on two physics boxes with different surfaces, and a test moves it or its foot
 * bones and steps the app. The sounds go through the player of the figure into a sound system,
 * which the fixture visits to collect their names. During each visit it also checks owner and
 * volume, so a test must set the expected loudness before it listens.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/attributes/CharacterAttributesApplySystem.h"
#include "battle/rules/sound/CharacterMovementSfx.h"
#include "battle/rules/sound/FootstepsGenerator.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/anim/Animator.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

// The figure of a character, concrete on its left and metal on its right.
class FootstepTest : public testing::Test, ISoundSystemVisitor {
 protected:
  FootstepTest() {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    systems.Add<engine::FixedStepGroup>();
    engine::RegisterPhysicsSystems(systems);
    world = &engine::Worlds::Create("Steps", engine::WorldKind::Plain, systems);
    // The boxes are 10 wide with centres at -5 and 5, so they meet at x = 0, between the feet.
    // Their tops are at y = 0: the centre at -0.5 plus half the height of 1.
    for (const int32_t type : {2, 3})
      world->Create(engine::InPhysics(), engine::Position{{type == 2 ? -5.0f : 5.0f, -0.5f, 0}}, SurfaceMaterial{type},
                    engine::Collider::Box({.size = {10, 1, 100}}, {.belongsTo = 1}));
    // Lets the physics systems take in the ground before a foot looks for it.
    world->Update(0.1);
    sounds.Initialize();
    figure = Instantiate(app.LoadTemplate("Characters/Humanoid"));
    figure->Find<TrackableSoundEventsPlayer>()->SetSoundSystem(sounds);
    feet().SetWorld(*world);
    // Otherwise the sounds of clothes would mix with the footsteps. The test for clothes turns
    // them on again.
    figure->Find<CharacterMovementSfx>()->SetEnabled(false);
  }
  ~FootstepTest() override { world->Dispose(); }

  FootOnGround& feet() const { return *figure->Find<FootOnGround>(); }
  // Moves the figure ahead at 4 m/s.
  void Walk(double seconds) {
    for (double time = 0; time < seconds; time += 0.02) {
      // 0.08 m in 0.02 s gives the 4 m/s.
      figure->GetTransform().SetPosition(figure->Position() + engine::Vec3{0, 0, 0.08f});
      app.Step(0.02);
    }
  }
  // The sounds since the last call.
  std::vector<std::string> Listen() {
    // Visit calls VisitPlayingEvent for the sounds, which fills the list. StopAll then keeps them
    // from being heard again by the next call.
    _heard.clear();
    sounds.Visit(*this);
    sounds.StopAll();
    return _heard;
  }

  engine::HeadlessApp app;
  engine::SystemRegistry systems;
  engine::World* world = nullptr;
  ServerSoundSystem sounds;
  engine::SceneObject* figure = nullptr;
  // The volume expected of the sounds heard next. The 4 is the walking speed, and tests change the
  // value where another volume is due.
  float loudness = 4.0f / 6;

 private:
  void VisitPlayingEvent(core::Handle, const SoundEvent& soundEvent, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer* owner, engine::Vec3, float volume, float) override {
    EXPECT_EQ(owner, figure->Find<TrackableSoundEventsPlayer>());
    EXPECT_NEAR(volume, loudness, 0.01f);
    _heard.push_back(soundEvent.Object().Name());
  }

  std::vector<std::string> _heard;
};

TEST_F(FootstepTest, SoundWhenAFootComesDown) {
  engine::Transform& left = figure->FindChild("Foot_L")->GetTransform();
  // The test moves the foot itself, so the animation must not move it too.
  figure->Find<engine::Animator>()->SetEnabled(false);
  // Lifts the left foot by 0.2 for the first half of the time and puts it back for the second,
  // while the figure walks on.
  const auto step = [&](double seconds) {
    const engine::Vec3 ground = left.LocalPosition();
    left.SetLocalPosition(ground + engine::Vec3{0, 0.2f, 0});
    Walk(seconds / 2);
    left.SetLocalPosition(ground);
    Walk(seconds / 2);
  };
  Walk(0.5);
  // Drops the sounds from the start of the walk.
  Listen();
  step(0.2);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Concrete"});
  step(0.2);
  EXPECT_TRUE(Listen().empty()) << "the second step comes too soon after the first";
  // The feet are less than 3 from the middle, so the left one is over metal now. This step ends
  // 0.4 s after the one that was heard, which is long enough, while 0.2 s was not.
  figure->GetTransform().SetPosition({3, 0, 0});
  step(0.2);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Metal"});
}

TEST_F(FootstepTest, RunningFeetAlternate) {
  figure->Find<engine::Animator>()->SetFloat(engine::AnimHash("VerticalVelocity"), 1);
  Walk(1);
  Listen();
  size_t steps = 0;
  // Listening every 0.1 s counts the steps as they come. The tolerance of 1 allows for a step at
  // either end of the 2 s.
  for (int i = 0; i < 20; ++i) {
    Walk(0.1);
    steps += Listen().size();
  }
  EXPECT_NEAR(static_cast<double>(steps), 6, 1) << "steps in 2 s";
}

TEST_F(FootstepTest, ServersHaveStepsWithoutAnimation) {
  feet().SetServerMode();
  // Places the whole figure over metal, so the surface doesn't depend on which foot is meant.
  figure->GetTransform().SetPosition({3, 0, 0});
  // At 4 m/s the first step is due between 0.45 s and 0.55 s, or 1.8 m and 2.2 m.
  Walk(0.45);
  EXPECT_TRUE(Listen().empty());
  Walk(0.1);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Metal"});
  for (int i = 0; i < 50; ++i) app.Step();
  EXPECT_TRUE(Listen().empty()) << "a figure that stands makes no steps";
}

TEST_F(FootstepTest, ClothesSoundWhenAFootRises) {
  auto& clothes = *figure->Find<CharacterMovementSfx>();
  clothes.SetEnabled(true);
  // Clothes follow the walking speed as the feet do, but with a factor of 0.12, which gives 0.08.
  loudness = 0.12f * 4 / 6;
  figure->Find<engine::Animator>()->SetEnabled(false);
  engine::Transform& left = figure->FindChild("Foot_L")->GetTransform();
  Walk(0.5);
  left.SetLocalPosition(left.LocalPosition() + engine::Vec3{0, 0.2f, 0});
  // Clears the sounds of the walk after the foot was raised but before a step has noticed it. The
  // foot stays up, so no footstep joins the sound of the clothes.
  Listen();
  Walk(0.1);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Legs"});
  loudness = 0.5f;
  clothes.OnJump();
  EXPECT_EQ(Listen(), std::vector<std::string>{"Jump"});
  // A landing sounds like the ground below and at full volume, whatever the speed.
  loudness = 1;
  clothes.OnLanding();
  EXPECT_EQ(Listen(), std::vector<std::string>{"Concrete"});
  clothes.SetEnabled(false);
  clothes.OnJump();
  clothes.OnLanding();
  EXPECT_TRUE(Listen().empty());
}

TEST_F(FootstepTest, CharactersMayBeQuiet) {
  const engine::Entity character = world->Create(
      CharacterBase(), CharacterAttributesState{.MovementSoundVolumeMultiplier = 0.5f, .AttributesChangedTick = 7});
  LinkCompanion(character, *figure, TransformationCopyType::SceneObjectToEntity, *world);
  // Brings the multiplier from the entity to the linked figure. 0.5 times 4/6 is the 2/6 expected
  // below.
  world->GetOrCreate<CharacterAttributesApplySystem>().Update();
  loudness = 2.0f / 6;
  feet().SetServerMode();
  Walk(0.55);
  // The volume is checked inside Listen, so it is enough to see that there was one sound to check.
  EXPECT_EQ(Listen().size(), 1u);
}

}  // namespace
}  // namespace battle
