/*
 * Checks that what the server holds ends up on the clients: calls, component values, lists,
 * references, ownership and hiding. Most tests change the server's world, let the bench run some
 * frames over a simulated link, and then find a client's copy with CopyOf to compare it. Each
 * world has its own entities, so a server entity has to go through CopyOf before it is looked up
 * on a client. A change needs frames to travel, so a comparison must come enough frames after it.
 * The last test needs no bench, as it only checks how importance falls with distance.
 */
#include <gtest/gtest.h>

#include "Movers.h"
#include "engine/entity/AtRest.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/replication/Relevancy.h"

namespace engine {
namespace {

// Calls must arrive exactly once and in order, while component values only have to be equal in the
// end.
TEST(Replication, BadLinkLosesNothingThatMatters) {
  SimulationBench bench(Movers(), {.roundTripMs = 100, .spreadMs = 40, .loss = 0.05f, .duplicates = 0.05f, .seed = 5});
  auto& client = bench.AddClient();
  std::vector<Entity> boxes;
  for (int i = 0; i < 300; ++i) boxes.push_back(bench.Spawn("Box"));
  World& server = bench.Server().GetWorld();
  World& world = client.GetWorld();
  const EntityQuery received = world.NewQuery().All<Note, ReceivedFrom>();
  std::vector<int32_t> notes;
  for (int i = 0; i < 1000; ++i) {
    Call(server, Note{.number = i}, To(bench.ConnectionOf(client)));
    // Box 9 is gone after i = 500, but its turn comes again at i = 609 (609 % 300 = 9), where
    // there is no Position to change.
    if (Position* position = server.Get<Position>(boxes[static_cast<size_t>(i) % boxes.size()]))
      position->value.x += 1.25f;
    if (i == 500) server.Destroy(boxes[9]);
    if (i % 3 == 0) bench.Frame();
    // Up to three calls are made between two frames, so several notes can be waiting. Destroying
    // each one keeps the next pass from counting it again.
    Each(received, [&](Entity e) {
      notes.push_back(world.Get<Note>(e)->number);
      world.Destroy(e);
    });
  }
  // Nothing changes during these frames, so what the link lost or delayed can still arrive before
  // the worlds are compared.
  bench.Frames(120);
  Each(received, [&](Entity e) { notes.push_back(world.Get<Note>(e)->number); });
  ASSERT_EQ(notes.size(), 1000u);
  // Together with the count of 1000, this rules out gaps, duplicates and swapped notes.
  for (int i = 0; i < 1000; ++i) ASSERT_EQ(notes[static_cast<size_t>(i)], i);
  int copies = 0;
  for (const Entity box : boxes) {
    if (!server.Exists(box)) continue;
    ++copies;
    ASSERT_TRUE(client.CopyOf(box));
    EXPECT_EQ(bench.Server().Words(box), client.Words(client.CopyOf(box)));
  }
  EXPECT_EQ(copies, 299);
  // The loop above skips the destroyed box, so only this count shows whether the client still has
  // a copy of it.
  EXPECT_EQ(EntityQuery(world.NewQuery().All<Replica>()).Count(), 299);
}

TEST(Replication, CopiesFollowTheirOwner) {
  SimulationBench bench(Movers(), {.roundTripMs = 40});
  auto& first = bench.AddClient();
  auto& second = bench.AddClient();
  const Entity mover = bench.SpawnFor(first, "Mover");
  const auto isPredicted = [&](const SimulationBench::Client& client) {
    return client.GetWorld().Has<Predicted>(client.CopyOf(mover));
  };
  bench.Frames(30);
  EXPECT_TRUE(isPredicted(first));
  EXPECT_FALSE(isPredicted(second));
  bench.Server().GetWorld().Add(mover, ReplicaOwner{second.NetworkId()});
  bench.Frames(30);
  // Losing the ownership must take away Predicted, but not the copy itself.
  EXPECT_TRUE(first.CopyOf(mover));
  EXPECT_FALSE(isPredicted(first));
  EXPECT_TRUE(isPredicted(second));
}

// A template with all kinds of members: a linked entity, lists, references, and a component for predicted copies only.
struct Plate {
  int32_t part = 0;
  float durability = 0;
};
struct Bearer {
  // A client must find its own copy here, not the server's entity, so the value is translated on
  // the way.
  Entity friendOf;
};
struct Secret {
  int32_t value = 0;
};

TEST(Replication, WholeTemplatesTravel) {
  SimulationBench bench({.prepare = [](World& world) {
    LayoutRegistry& layouts = world.Net().Layouts();
    layouts.List<Plate>("Plates").Field("part", &Plate::part).Field("durability", &Plate::durability);
    layouts.Component<Bearer>("Bearer").Field("friendOf", &Bearer::friendOf);
    layouts.Component<Secret>("Secret")
        .Field("value", &Secret::value)
        .SendTo(Copies::Predicted)
        .KeepOn(Copies::Predicted);
    // The root's list starts empty and the linked entity's list has one plate, so the steps below
    // can grow one from nothing and clear the other.
    const Entity root = world.Create(IsTemplate(), Bearer(), Secret(), DynamicList<Plate>(),
                                     ReplicaSettings{.name = "Bearer", .mode = ReplicaMode::OwnerPredicted});
    AddLinked(world, root, world.Create(IsTemplate(), Position(), DynamicList<Plate>{{1, 1}}));
    world.Net().GetReplicas().AddTemplate(root);
  }});
  auto& owner = bench.AddClient();
  auto& other = bench.AddClient();
  World& server = bench.Server().GetWorld();
  const Entity first = bench.Spawn("Bearer"), second = bench.SpawnFor(owner, "Bearer");
  const Entity member = (*server.Get<LinkedEntities>(second))[0].value;
  // The two refer to each other, so whichever copy is made first, the references must be right in
  // the end.
  server.Get<Bearer>(first)->friendOf = second;
  server.Get<Bearer>(second)->friendOf = first;
  // Only this one was spawned for a client, so only the copy in the owner's world is predicted and
  // may get the 7.
  server.Get<Secret>(second)->value = 7;

  // Runs ten frames and then compares both copies of `second` and its linked entity with the
  // server, so it has to be called after each change.
  const auto check = [&](const char* step) {
    bench.Frames(10);
    for (const SimulationBench::Client* client : {&owner, &other}) {
      World& world = client->GetWorld();
      const Entity copy = client->CopyOf(second);
      // An ASSERT in a lambda leaves only the lambda, so the later steps still run after a
      // failure.
      ASSERT_TRUE(copy) << step;
      const Entity copiedMember = (*world.Get<LinkedEntities>(copy))[0].value;
      EXPECT_EQ(world.Get<Bearer>(copy)->friendOf, client->CopyOf(first)) << step;
      for (const auto& [there, here] : {std::pair{second, copy}, {member, copiedMember}}) {
        const DynamicList<Plate>&sent = *server.Get<DynamicList<Plate>>(there),
              &got = *world.Get<DynamicList<Plate>>(here);
        ASSERT_EQ(got.Count(), sent.Count()) << step;
        for (int i = 0; i < got.Count(); ++i) {
          EXPECT_EQ(got[i].part, sent[i].part) << step;
          EXPECT_EQ(got[i].durability, sent[i].durability) << step;
        }
      }
    }
    EXPECT_EQ(owner.GetWorld().Get<Secret>(owner.CopyOf(second))->value, 7) << step;
    EXPECT_FALSE(other.GetWorld().Has<Secret>(other.CopyOf(second))) << step;
  };
  check("as made");
  DynamicList<Plate>& plates = *server.Get<DynamicList<Plate>>(second);
  plates.Add({2, 0.5f});
  plates.Add({3, 0.25f});
  check("grown");
  // One list changes a value but not its length, and the other goes from one plate to none.
  plates[0].durability = 0.125f;
  server.Get<DynamicList<Plate>>(member)->Clear();
  check("changed");
  // Plate 3 moves from index 1 to index 0, so the client must get its values there as well as the
  // shorter length.
  plates.RemoveAt(0);
  check("shrunk");
}

// Rules of the game rely on this order within a frame.
TEST(Replication, FramesKeepTheirOrder) {
  SimulationBench bench(Movers(), {.roundTripMs = 34});
  auto& client = bench.AddClient();
  // The trace is read long after the copy has arrived, so it shows a settled frame and not one of
  // the first.
  WaitForCopy(bench, client, bench.SpawnFor(client, "Mover"));
  bench.Frames(60);
  // Leaves out the lines that end with "Group", so only systems, points and ticks are compared.
  const auto trace = [](const SimulationBench::Side& side) {
    std::string text;
    for (const std::string& line : side.Trace())
      if (!line.ends_with("Group")) text += line + "; ";
    return text;
  };
  EXPECT_EQ(
      trace(bench.Server()),
      "ReceiveSystem; BeginInitializationPoint; EndInitializationPoint; LostConnectionSystem; BeginSimulationPoint; "
      "ReplicaArrivalSystem; MoveSystem; EndFixedStepPoint; TransformSystem; SnapshotSystem; EndSimulationPoint; "
      "CallSendSystem; ");
  // The tick numbers follow from the frames run above, so another number of frames there needs
  // another text here.
  EXPECT_EQ(
      trace(client),
      "ReceiveSystem; BeginInitializationPoint; EndInitializationPoint; BeginSimulationPoint; CommandSendSystem; "
      "ReplicaArrivalSystem; ReplicaCopySystem; MoveSystem; EndFixedStepPoint; TransformSystem; EndSimulationPoint; "
      "CallSendSystem; BeginPresentationPoint; tick 72 whole; tick 73 whole; tick 74 whole; tick 75 whole; "
      "tick 76 whole; tick 77 whole; tick 78 whole; ");
}

TEST(Replication, HiddenReplicasVanishOnThatClientOnly) {
  SimulationBench bench(Movers());
  auto& first = bench.AddClient();
  auto& second = bench.AddClient();
  const Entity box = bench.Spawn("Box");
  bench.Frames(10);
  ASSERT_TRUE(first.CopyOf(box));
  Relevancy& relevancy = bench.Server().GetNet().GetRelevancy();
  relevancy.Hide(first.NetworkId(), bench.Server().GetWorld().Get<Replica>(box)->name.id);
  bench.Frames(10);
  EXPECT_FALSE(first.CopyOf(box));
  EXPECT_TRUE(second.CopyOf(box));
  relevancy.Clear();
  bench.Frames(10);
  EXPECT_TRUE(first.CopyOf(box));
}

TEST(Replication, ReplicasAtRestAreThereForEverybody) {
  SimulationBench bench(Movers());
  World& world = bench.Server().GetWorld();
  auto& first = bench.AddClient();
  const Entity box = bench.Spawn("Box"), other = bench.Spawn("Box");
  // A missing copy or Gait gives -1, which no speed set below can be confused with.
  const auto speedFor = [&](const SimulationBench::Client& client) {
    const Gait* gait = client.GetWorld().Get<Gait>(client.CopyOf(box));
    return gait ? gait->speed : -1;
  };
  const auto setSpeed = [&](float speed) {
    world.Get<Gait>(box)->speed = speed;
    bench.Frames(10);
    return speedFor(first);
  };
  EXPECT_NEAR(setSpeed(6), 6, 1e-3f);
  // No frame runs between this and the write of 7, so the 7 still goes out. The 8 is written after
  // ten frames at rest and stays on the server.
  world.Add(box, AtRest());
  EXPECT_NEAR(setSpeed(7), 7, 1e-3f) << "the last change before AtRest must arrive";
  EXPECT_NEAR(setSpeed(8), 7, 1e-3f) << "changes during AtRest are not sent";
  auto& second = bench.AddClient();
  bench.Frames(10);
  // The server's Gait holds 8 by now, so a client that joins late gets the state from when the box
  // came to rest, as the others did.
  EXPECT_NEAR(speedFor(second), 7, 1e-3f);

  Relevancy& relevancy = bench.Server().GetNet().GetRelevancy();
  relevancy.Hide(first.NetworkId(), world.Get<Replica>(box)->name.id);
  bench.Frames(10);
  EXPECT_NEAR(speedFor(first), -1, 1e-3f);
  relevancy.Clear();
  bench.Frames(10);
  EXPECT_NEAR(speedFor(first), 7, 1e-3f);

  world.Remove<AtRest>(box);
  world.Add(other, AtRest());  // the number of replicas at rest stays the same
  EXPECT_NEAR(setSpeed(9), 9, 1e-3f);
  world.Destroy(other);
  bench.Frames(10);
  EXPECT_FALSE(first.CopyOf(other));

  std::vector<Entity> boxes(10);
  for (Entity& each : boxes) each = bench.Spawn("Box");
  // The first client has 9 while the box rests. It then wakes with 10, and the ten frames of the
  // loop each bring a new replica at rest, which must not hold the 10 back.
  world.Add(box, AtRest());
  bench.Frames(10);
  world.Remove<AtRest>(box);
  world.Get<Gait>(box)->speed = 10;
  for (const Entity each : boxes) {
    world.Add(each, AtRest());
    bench.Frame();
  }
  EXPECT_NEAR(speedFor(first), 10, 1e-3f) << "a change must arrive even if another replica comes to rest in each frame";
}

TEST(Replication, NearReplicasGoFirst) {
  const DistanceImportance importance{.tile = {32, 32, 32}, .border = {4, 4, 4}};
  struct Case {
    float x, factor;
  };
  // The second point is in tile 0. The x of 67 is in tile 2 but only 3 past its edge at 64, within
  // the border of 4, and still counts as near. At 69 the border is passed, and two tiles give 1/2.
  // The x of 330 is in tile 10 and gives 1/10.
  for (const Case& c : {Case{10, 1}, {40, 1}, {67, 1}, {69, 0.5f}, {-50, 0.5f}, {330, 0.1f}})
    EXPECT_EQ(importance.Factor({c.x, 0, 0}, {5, 0, 0}), c.factor) << c.x;
}

}  // namespace
}  // namespace engine
