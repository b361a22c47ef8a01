/*
 * Lets one player strike another with a knife while a third one's client watches, and checks the
 * sound, sparks and damage that result. Commands come from the attacker's client, the server
 * decides the hit, and the effects are read from the watcher's world. The fixture adds the ground
 * and a chest collider, then each test draws the knife, strikes and lets frames pass.
 */
#include "HitEffects.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

// The client of a player watching an attack between two players.
class KnifeStrikeTest : public RunningRaidTest, ISoundSystemVisitor {
 protected:
  KnifeStrikeTest() : attacker(Join()), victim(Join()), watcher(Join()) {
    effects.emplace(app, *repositories);
    engine::World& world = watcher.client.GetWorld();
    world.SetSingle(net::GlobalGameTime());
    world.Find<ProjectileFxSystem>()->Inject(*effects->scope);
    world.Find<HitFxSystem>()->Inject(*effects->scope);

    // The box under the players is one unit high and centred at -0.5, so its top lies at height 0.
    World().SetSingle(engine::LagCompensation());
    World().Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                   engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    // Tells the attacker's connection which character its commands steer, namely the client's own
    // copy of it.
    attacker.client.GetWorld().Add(attacker.client.Connection(),
                                   engine::CommandTarget{attacker.client.CopyOf(CharacterOf(attacker))});
    // The box is centred at 1.1 and 0.8 high, so it spans the heights 0.7 to 1.5; the cover test
    // depends on this.
    const Entity chest =
        AddHitCollider(World(), CharacterOf(victim),
                       engine::Collider::Box({.center = {0, 1.1f, 0}, .size = {0.4f, 0.8f, 0.3f}}, kHitBoxes));
    World().Add(chest, BodyPartLink{.Id = 0});
    World().Add(chest, SurfaceMaterial{.Type = 1});
  }
  // Sends the whole button state, so pressing 0 releases everything.
  void Press(uint32_t buttons, int32_t actionIndex = 0) {
    UserCommands commands;
    commands.Buttons.SetAll(buttons);
    commands.ActionIndex = actionIndex;
    attacker.client.Command(commands);
  }
  // Returns the victim's place in front of the attacker.
  Vec3 DrawKnifeBeforeVictim() {
    Press(Buttons::SelectEquipSlot, static_cast<int32_t>(EquipSlotActionIndex::MeleeWeaponSlot));
    Watch(5);
    Press(0);
    // Gives the knife time to be drawn before the victim is put 1.2 in front of the attacker.
    Watch(80);
    const Vec3 place = World().Get<engine::Position>(CharacterOf(attacker))->value + Vec3{0, 0, 1.2f};
    World().Get<engine::Position>(CharacterOf(victim))->value = place;
    Watch(10);
    return place;
  }
  // Returns five frames after the press, which may be before the hit, so callers go on watching.
  void Strike() {
    Press(Buttons::Fire);
    Watch(5);
    Press(0);
  }
  // Also collects the sounds that the watcher hears.
  void Watch(int frames) {
    // The server runs first, then the effects. Sounds are stopped after each visit, so that one
    // lasting several frames is collected once.
    for (int i = 0; i < frames; ++i) {
      Run(1);
      app.Step(1 / 60.0);
      effects->sounds.Visit(*this);
      effects->sounds.StopAll();
    }
  }
  void VisitPlayingEvent(core::Handle, const SoundEvent&, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, Vec3 position, float, float) override {
    heard.push_back(position);
  }

  engine::HeadlessApp app;
  std::optional<HitEffects> effects;
  Player &attacker, &victim, &watcher;
  std::vector<Vec3> heard;
};

TEST_F(KnifeStrikeTest, OtherPlayersSeeAndHearAStrike) {
  const Vec3 place = DrawKnifeBeforeVictim();
  // Drops what was heard while the knife was drawn.
  heard.clear();
  Strike();
  // Sparks may vanish before the end, so the highest number over the frames is kept.
  uint32_t mostShown = 0;
  for (int i = 0; i < 60; ++i) {
    Watch(1);
    mostShown = std::max(mostShown, effects->CountShown("Effects/Sparks"));
  }
  // Must hold before the first sound is read.
  ASSERT_EQ(heard.size(), 1u) << log.Text();
  EXPECT_LT(Distance(heard[0], place + Vec3{0, 1.1f, 0}), 0.7f);
  EXPECT_EQ(mostShown, 1u) << log.Text();
}

TEST_F(KnifeStrikeTest, WallsStopAStrikeAndLowCoverDoesNot) {
  const Vec3 place = DrawKnifeBeforeVictim();
  const auto health = [&] { return World().Get<HealthState>(CharacterOf(victim))->Health; };
  // A wall of 2 hides the whole chest, while one of 1 leaves the part from 1 to 1.5 open.
  for (const float height : {2.0f, 1.0f}) {
    const Entity cover = World().Create(engine::Position{place + Vec3{0, height / 2, -0.5f}}, engine::InPhysics(),
                                        engine::Collider::Box({.size = {2, height, 0.1f}}, {.belongsTo = 1}));
    // Read anew in each pass, so only this strike's damage counts.
    const float before = health();
    Watch(5);
    Strike();
    Watch(60);
    EXPECT_EQ(health() < before, height == 1) << height << log.Text();
    // Removed so that the next strike meets only its own cover.
    World().Destroy(cover);
  }
}

}  // namespace battle
