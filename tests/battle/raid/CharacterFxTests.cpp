/*
 * Checks the effects and alerts that a client shows for a character: dust, exhaustion steam,
 * explanations of refused abilities and lights switched by the server. The fixture builds a world
 * with one player, 7, and runs three systems by hand through Frame. Tests change the components,
 * run frames and then look at the pool of effects, the collected alerts or the figure itself. The
 * rules for choosing a reason are also tested directly, through a static function without any
 * frame.
 */
#include <gtest/gtest.h>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/raid/Register.h"
#include "battle/rules/character/CharacterFx.h"
#include "battle/rules/character/CharacterFxMessages.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "core/events/EventManager.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/Register.h"
#include "meta/notifications/ShowPopupNotificationEventArgs.h"
#include "net/rpc/OperationChannel.h"

namespace battle {

using items::BodyPartStatus;
using Abilities = items::CharacterAbilities;

namespace {

// A character with its packaged figure, as a client sees it.
class CharacterFxTest : public testing::Test {
 protected:
  CharacterFxTest() {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    for (const auto registerTypes :
         {core::RegisterTypes, items::RegisterTypes, meta::RegisterTypes, battle::RegisterTypes})
      registerTypes(engine::TypeRegistry::Shared());
    repositories.emplace();
    const engine::Task<> texts = LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) app.Step();
    session.emplace(false, world, *repositories->GetRepository<items::IItemTemplatesRepository>(), channel.Processor(),
                    events);
    world.SetSingle(net::GlobalGameTime());
    Time().SetTickRate(30);
    // A start above zero leaves room for ticks that lie before the figure, which the test of
    // exhaustion needs.
    Time().Tick = 100;
    figure = Instantiate(app.LoadTemplate("Characters/Humanoid"));
    character =
        world.Create(CharacterBase(), CharacterAttributesState{.SprintAbility = true}, CharacterAbilitiesState(),
                     LocomotionState(), LegsStaminaState{.Stamina = 10}, BodyPartsList());
    // The order matters: tests reach the legs as Parts()[1], which has id 3, and Parts()[2], which
    // has id 4.
    for (const int32_t id : {BodyPart::kHeadId, 3, 4})
      Parts().Add({.Id = id, .Type = id == BodyPart::kHeadId ? items::BodyPartType::Head : items::BodyPartType::Leg});
    LinkCompanion(character, *figure, TransformationCopyType::EntityToSceneObject, world);
    session->EnsurePlayerExist(7).Entity = character;

    engine::ScopeBuilder builder;
    builder.Instance(pool);
    builder.Instance(events);
    builder.Instance(*session);
    scope = builder.Build();
    // Frame updates the systems in this order, so the one that sets up the effects comes before
    // the one that shows them.
    systems = {&world.GetOrCreate<CharacterFxInitSystem>(), &world.GetOrCreate<CharacterFxSystem>(),
               &world.GetOrCreate<ControlVisualEffectMessageClientHandleSystem>()};
    world.Inject(*scope);
    // Alerts are recorded by the number of their text, so tests don't depend on the wording.
    events.Subscribe<meta::ShowPopupNotificationEventArgs>(
        [this](const auto& eventArgs) { alerts.push_back(eventArgs.Configuration.LocalizedText.TableEntryReference); },
        this);
    // One frame passes before each test, so the figure is set up before the test changes anything.
    Frame();
  }
  ~CharacterFxTest() override {
    // The handler writes into this object, so it is removed first. The session works on the world
    // and has to go before the world is disposed.
    events.UnsubscribeByKey(this);
    session.reset();
    world.Dispose();
  }

  net::GameTime& Time() { return world.Single<net::GlobalGameTime>()->Time; }
  BodyPartsList& Parts() { return *world.Get<BodyPartsList>(character); }
  void Frame(uint32_t ticks = 1) {
    Time().Tick += ticks;
    for (engine::System* system : systems) system->Update();
    // Changes that the systems record as commands take effect only when they are played. Events
    // come last, so alerts of this frame are in the list when Frame returns.
    for (const auto point : {engine::Point::BeginInitialization, engine::Point::EndInitialization})
      world.Commands(point).Play();
    events.ProcessEvents(0);
  }
  uint32_t CountShown(const char* effect) {
    // Instances that aren't free are in use, so a pool of 3 with 1 free shows 2. The pool is asked
    // by the template's root object.
    const engine::SceneObject& prototype = app.LoadTemplate(effect).Root();
    return pool.GetPoolSize(prototype) - pool.GetFreeInstancesCount(prototype);
  }

  engine::HeadlessApp app;
  std::optional<ProgramRepositories> repositories;
  // Members are built in the order of their declaration, so the world has to stand above the
  // channel that is made from it.
  engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Plain, engine::SystemRegistry());
  net::OperationChannel channel{world};
  core::EventManager events;
  std::optional<BattleSession> session;
  ObjectsPool pool;
  std::unique_ptr<engine::Scope> scope;
  std::vector<engine::System*> systems;
  engine::SceneObject* figure = nullptr;
  engine::Entity character;
  std::vector<int64_t> alerts;
};

}  // namespace

TEST_F(CharacterFxTest, LandingRaisesDustOnceAndExhaustionSteam) {
  // The landing in this row follows OnGround and must not count. The row ends in the air, which
  // prepares the real landing below.
  for (const auto phase : {LocomotionPhase::Jump, LocomotionPhase::InAir, LocomotionPhase::OnGround,
                           LocomotionPhase::Landing, LocomotionPhase::InAir}) {
    world.Get<LocomotionState>(character)->Phase = phase;
    Frame();
  }
  EXPECT_EQ(CountShown("Effects/LandingDust"), 0u) << "only a landing from the air raises dust";
  world.Get<LocomotionState>(character)->Phase = LocomotionPhase::Landing;
  // The phase stays at Landing for three frames, but only the change from the air raises dust.
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(CountShown("Effects/LandingDust"), 1u);

  // 90 is before the figure came, 105 is new, the second 105 is the same exhaustion again and 120
  // is new, which makes 2.
  for (const uint32_t depletedTick : {90u, 105u, 105u, 120u}) {
    world.Get<LegsStaminaState>(character)->DepletedTick = depletedTick;
    Frame();
  }
  EXPECT_EQ(CountShown("Effects/Overload"), 2u) << "exhaustion from before the figure came isn't shown";
}

TEST_F(CharacterFxTest, RefusalsAreExplainedByTheWorstReason) {
  struct Case {
    BodyPartStatus left, right;
    Abilities refused;
    bool sprintAbility, jumpAbility;
    RestrictionReasonType type;
    Abilities told;
    int32_t bodyPartId;
  };
  using enum RestrictionReasonType;
  constexpr BodyPartStatus kNormal{}, kJammed = BodyPartStatus::Jammed, kDisabled = BodyPartStatus::Disabled;
  constexpr Abilities kBoth = Abilities(12);  // sprint and jump
  // A jammed leg outranks a disabled one, as the third row shows. A leg is named only if it alone
  // has the told status; otherwise the id is -1. With healthy legs the reason is the weight, and
  // sprint is told before jump. A refused ability that the attributes allow gets no reason, as
  // with jump in the seventh row, but aiming is always put down to a disabled part.
  const Case cases[] = {
      {kJammed, kJammed, Abilities::Sprint, false, true, AffectedByJammed, Abilities::Sprint, -1},
      {kDisabled, kDisabled, Abilities::Sprint, false, true, AffectedByDisabled, Abilities::Sprint, -1},
      {kDisabled, kJammed, Abilities::Sprint, false, true, AffectedByJammed, Abilities::Sprint, 4},
      {kDisabled, kNormal, Abilities::Sprint, false, true, AffectedByDisabled, Abilities::Sprint, 3},
      {kNormal, kNormal, kBoth, false, false, AffectedByOverweight, Abilities::Sprint, -1},
      {kNormal, kNormal, kBoth, true, false, AffectedByOverweight, Abilities::Jump, -1},
      {kJammed, kJammed, Abilities::Jump, false, true, None, Abilities::None, -1},
      {kNormal, kNormal, Abilities::AimDownSight, true, true, AffectedByDisabled, Abilities::AimDownSight, -1},
  };
  for (const Case& c : cases) {
    Parts()[1].State.Status = c.left;
    Parts()[2].State.Status = c.right;
    const CharacterAttributesState attributes{.SprintAbility = c.sprintAbility, .JumpAbility = c.jumpAbility};
    // Without a reason the function returns an empty optional. The default reason stands in for
    // it, so the seventh row can be compared like the others.
    const RestrictionReason reason =
        CharacterFxSystem::GetRestrictionReason({.Want = c.refused}, attributes, {.Stamina = 1}, Parts())
            .value_or(RestrictionReason());
    // The difference of the pointers is the row's index, which tells which case failed.
    EXPECT_EQ(reason.ReasonType, c.type) << &c - cases;
    EXPECT_EQ(reason.Abilities, c.told) << &c - cases;
    EXPECT_EQ(reason.BodyPartId, c.bodyPartId) << &c - cases;
    // The same refusal is asked again with a stamina of 1 below the low level of 2. Exhaustion
    // then hides each of the reasons above, even that of hurt legs.
    EXPECT_FALSE(CharacterFxSystem::GetRestrictionReason(
        {.Want = c.refused}, attributes, {.Stamina = 1, .DepletedTick = 5, .LowStaminaLevel = 2}, Parts()))
        << "exhaustion needs no explanation";
  }
}

TEST_F(CharacterFxTest, RefusalsAreExplainedOnceInAWhile) {
  auto& abilities = *world.Get<CharacterAbilitiesState>(character);
  Parts()[1].State.Status = BodyPartStatus::Jammed;
  const auto sprint = [&](uint32_t ticks) {
    for (uint32_t i = 0; i < ticks; ++i) {
      abilities.Want = Abilities::Sprint;
      // The refusal is renewed in each frame, as if the player kept the button down. Frame moves
      // the clock on first, so the systems see a refusal that is one tick old.
      abilities.RestrictedTick = Time().Tick;
      Frame();
    }
  };
  sprint(290);
  EXPECT_EQ(alerts, std::vector<int64_t>{1131}) << "an alert comes back after 10 s, which are 300 ticks";
  Parts()[1].State.Status = BodyPartStatus::Disabled;
  // Together 290 and 20 ticks exceed the 300, yet the first text doesn't return, because the leg's
  // status is different by then.
  sprint(20);
  EXPECT_EQ(alerts, (std::vector<int64_t>{1131, 1134}));
}

TEST_F(CharacterFxTest, TheServerSwitchesEffects) {
  const engine::SceneObject& light = *figure->FindChild("Alarm light");
  const auto send = [&](ControlVisualEffectMessage message) {
    // The entity looks like a message that came over the network. The handler has to destroy it
    // even if the message has no effect, or it would be handled again in the next frame.
    const engine::Entity entity = world.Create(message, engine::ReceivedFrom());
    Frame();
    EXPECT_FALSE(world.Exists(entity));
    return light.IsActiveInHierarchy();
  };
  EXPECT_FALSE(send({8, 0, true})) << "the player isn't in the raid";
  EXPECT_TRUE(send({7, 0, true}));
  EXPECT_FALSE(send({7, 0, false}));
  // The light is already off from the call before, so it stays off only if the message for a dead
  // player is ignored.
  session->SetPlayerIsDead(7, true);
  EXPECT_FALSE(send({7, 0, true}));
}

}  // namespace battle
