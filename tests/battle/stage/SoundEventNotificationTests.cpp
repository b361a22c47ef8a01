/*
 * Checks which sounds a siren plays at chosen ticks after sound notifications have been sent to a
 * client's world. The fixture ties the siren to an entity of that world and gives the client
 * system the event manager through a scope. Send publishes a notification to that manager, then
 * ListenAt delivers it, sets the game time, updates the system and collects the playing sounds
 * with a Listener. Nothing is heard between two calls of ListenAt, so each call stands for one
 * moment of the game.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/SoundEventNotifications.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/events/EventManager.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/SoundEventNotification.h"
#include "net/time/GameTime.h"

namespace battle {
namespace {

// Sound 1 of the siren loops, sound 2 takes 0.6 s.
constexpr const char* kSiren = R"({"format": 1, "objects": [{"name": "Siren", "components": [
  {"id": "player", "type": "TrackableSoundEventsPlayer"},
  {"type": "SoundEventNotificationsController", "_soundEventsPlayer": {"ref": "player"}, "_soundEvents": [
    {"SoundEventId": 1, "Event": {"ref": "alarm"}}, {"SoundEventId": 2, "Event": {"ref": "shot"}}]}], "children": [
  {"name": "Alarm", "components": [{"type": "AudioSource", "loop": true},
    {"id": "alarm", "type": "SoundEvent", "_clips": [{"asset": "Audio/Shot.sound"}]}]},
  {"name": "Shot", "components": [{"type": "AudioSource"},
    {"id": "shot", "type": "SoundEvent", "_clips": [{"asset": "Audio/Shot.sound"}]}]}]}]})";

struct Listener final : ISoundSystemVisitor {
  void VisitPlayingEvent(core::Handle, const SoundEvent& soundEvent, const SoundOverrideParameters& parameters,
                         const TrackableSoundEventsPlayer*, engine::Vec3, float, float) override {
    // Both sounds use the same clip, so they are told apart by the object that carries the event,
    // Alarm or Shot.
    Heard.push_back(soundEvent.Object().Name());
    // Each visit overwrites the value, so it belongs to the sound visited last.
    From = parameters.PlayFromTime.value();
  }
  std::vector<std::string> Heard;
  float From = 0;
};

// A client's world with a siren.
class SoundEventNotificationTest : public testing::Test {
 protected:
  SoundEventNotificationTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    app.Assets().AddFile("Siren", kSiren);
    app.Step();
    siren = engine::Instantiate(app.LoadTemplate("Siren").Root());
    siren->Find<TrackableSoundEventsPlayer>()->SetSoundSystem(sounds);
    sounds.Initialize();
    LinkCompanion(world.Create(SoundEventNotificationsListener()), *siren, TransformationCopyType::SceneObjectToEntity,
                  world);
    engine::ScopeBuilder builder;
    builder.Instance(events);
    scope = builder.Build();
    system = &world.GetOrCreate<SoundEventNotificationsClientHandleSystem>();
    // The scope holds the same event manager that Send publishes to, which is how the
    // notifications reach the system.
    system->Inject(*scope);
  }
  // The body runs before the fields are destroyed, so the world goes while the registry it was
  // created with still exists.
  ~SoundEventNotificationTest() override { world.Dispose(); }

  void Send(int32_t soundEventId, bool isActive, uint32_t tick) {
    const auto notification = std::make_shared<meta::SoundEventNotification>();
    notification->SoundEventId = soundEventId;
    notification->Active = isActive;
    notification->TickStarted = tick;
    events.Publish(meta::NewNotificationsEventArgs({meta::Notification::Create(notification, false)}));
  }
  Listener ListenAt(uint32_t tick) {
    events.ProcessEvents(0);
    net::GlobalGameTime time;
    // With ten ticks a second a tick lasts 0.1 s, so sound 2 with its 0.6 s covers six ticks.
    time.Time.SetTickRate(10);
    time.Time.Tick = tick;
    world.SetSingle(time);
    system->Update();
    Listener listener;
    sounds.Visit(listener);
    return listener;
  }

  ServerSoundSystem sounds;  // the siren stops its sounds when the app ends it
  engine::HeadlessApp app;
  core::EventManager events;
  const engine::SystemRegistry registry;
  engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Client, registry);
  engine::SceneObject* siren = nullptr;
  std::unique_ptr<engine::Scope> scope;
  SoundEventNotificationsClientHandleSystem* system = nullptr;
};

using Names = std::vector<std::string>;

}  // namespace

TEST_F(SoundEventNotificationTest, SoundsBeginAtTheirTick) {
  Send(2, true, 105);
  // The siren has no sound 3, so this notification stays silent although its tick has been
  // reached.
  Send(3, true, 100);
  EXPECT_EQ(ListenAt(104).Heard, Names());
  EXPECT_EQ(ListenAt(105).Heard, Names{"Shot"});
  EXPECT_EQ(ListenAt(106).Heard, Names{"Shot"}) << "a sound begins only once";
  // At tick 107 this start is three ticks old, so the sound is entered at 0.3 s instead of at its
  // beginning. The shot from tick 105 has run for only 0.2 s, so two shots are heard.
  Send(2, true, 104);
  const Listener late = ListenAt(107);
  EXPECT_EQ(late.Heard, (Names{"Shot", "Shot"}));
  EXPECT_FLOAT_EQ(late.From, 0.3f);
}

TEST_F(SoundEventNotificationTest, AlarmsGoOnUntilTheyAreStopped) {
  Send(1, true, 100);
  // A repeated start of a running loop must not add a second alarm.
  Send(1, true, 100);
  Send(2, true, 100);
  EXPECT_EQ(ListenAt(100).Heard, (Names{"Alarm", "Shot"}));
  Send(1, false, 101);
  Send(2, false, 101);
  EXPECT_EQ(ListenAt(101).Heard, Names{"Shot"}) << "the shot ends by itself";
  Send(1, true, 102);
  // The alarm has begun anew, and the shot from tick 100 has played 0.2 s of its 0.6 s.
  EXPECT_EQ(ListenAt(102).Heard.size(), 2u);
  // Switching the siren off silences the loop and also the shot, which would have 0.3 s left.
  siren->SetActive(false);
  EXPECT_EQ(ListenAt(103).Heard, Names());
}

}  // namespace battle
