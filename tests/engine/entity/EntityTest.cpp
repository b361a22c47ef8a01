/*
 * Exercises entity worlds through their public calls: deferred commands, queries, cleanup
 * components, linked groups, single components and the list type below them. The fixture gives its
 * tests a plain world with an empty system registry, so entities change only through the calls
 * made in the test. Tests act on the world or record into a command buffer, play it, and then
 * compare handles, component values and captured log lines. An entity handle is an index plus a
 * version, and several tests rely on an index being used again under a new version.
 */
#include <gtest/gtest.h>

#include "engine/entity/CommandPoint.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Worlds.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

struct Health {
  int value = 0;
};
struct Marked {};
struct Target {
  ENGINE_RECORD(Target)
  Entity entity;
};
void Target::Describe(TypeBuilder<Target>& t) {
  t.Field("entity", &Target::entity);
}
struct Link {
  ENGINE_RECORD(Link)
  Entity from, to;
};
void Link::Describe(TypeBuilder<Link>& t) {
  t.Field("from", &Link::from);
  t.Field("to", &Link::to);
}
// The flag lets this component stay behind when its entity is destroyed, until it is removed by
// hand.
struct Trail {
  static constexpr bool kIsCleanup = true;
  int value = 0;
};
// The shared pointer makes copies visible: its use count tells how many components still hold the
// value.
struct Held {
  std::shared_ptr<int> value;
};

class EntityTest : public testing::Test {
 protected:
  // The body runs before the members are destroyed, so the registry and the log still exist while
  // the world shuts down.
  ~EntityTest() override { world.Dispose(); }

  SystemRegistry none;
  World& world = Worlds::Create("Test", WorldKind::Plain, none);
  LogCapture log;
};

TEST_F(EntityTest, BufferedEntitiesNameEachOtherBeforeTheyExist) {
  const Entity dead = world.Create();
  const Entity doomed = world.Create();
  world.Destroy(dead);
  CommandBuffer commands(world);
  const Entity a = commands.Create();
  const Entity b = commands.Create();
  // Both handles are reserved at recording time, so a component can name b although neither entity
  // exists yet. Playback must keep these handles, or the stored reference would point elsewhere.
  commands.Add(a, Target{b});
  commands.Append(b, LinkedEntity{a});
  commands.Destroy(dead);
  commands.Destroy(doomed);
  // A second destroy of the same entity, like the one of an entity that was already dead before
  // recording, must pass without a log line.
  commands.Destroy(doomed);
  EXPECT_FALSE(world.Exists(a));
  commands.Play();
  EXPECT_TRUE(world.Exists(a) && world.Exists(b));
  EXPECT_EQ(world.Get<Target>(a)->entity, b);
  EXPECT_EQ(world.Get<LinkedEntities>(b)->Count(), 1);
  EXPECT_FALSE(world.Exists(doomed));
  EXPECT_EQ(log.Text(), "");
}

TEST_F(EntityTest, CommandsRecordedDuringPlaybackWait) {
  struct Recorder {
    CommandBuffer* commands;
    explicit Recorder(CommandBuffer* c) : commands(c) {}
    // Clearing the source leaves one live owner after any number of moves, so the destructor
    // records a single command however often the buffer moves the component.
    Recorder(Recorder&& other) noexcept : commands(std::exchange(other.commands, nullptr)) {}
    ~Recorder() {
      if (commands) commands->Create();
    }
  };
  CommandBuffer commands(world);
  // The null entity cannot take the component, so the Recorder dies with the buffer's own copy.
  // Its destructor then records a new command into the buffer that is being played, and that
  // command must wait for a later playback.
  commands.Add(Entity(), Recorder(&commands));
  commands.Play();
  EXPECT_FALSE(commands.IsEmpty());
}

TEST_F(EntityTest, ABufferThrownAwayLeavesNothing) {
  auto shared = std::make_shared<int>(1);
  Entity reserved;
  {
    CommandBuffer commands(world);
    reserved = commands.Create();
    commands.Add(reserved, Held{shared});
  }
  // A count of 1 means that only the local pointer is left, so the buffer destroyed the component
  // it never delivered.
  EXPECT_EQ(shared.use_count(), 1);
  // The unused index goes back to the world and is handed out next, yet the old handle must not
  // match the new entity.
  EXPECT_EQ(world.Create().index, reserved.index);
  EXPECT_FALSE(world.Exists(reserved));
}

TEST_F(EntityTest, QueriesKeepTheOrderOfCreation) {
  std::vector<Entity> e;
  for (int i = 1; i <= 5; ++i) e.push_back(world.Create(Health{i}, Marked{}));
  const EntityQuery query = world.NewQuery().All<Health, Marked>();
  auto values = [&] {
    std::vector<int> found;
    Each(query, [&](Entity entity) { found.push_back(world.Get<Health>(entity)->value); });
    return found;
  };
  world.Remove<Marked>(e[1]);
  EXPECT_EQ(values(), (std::vector{1, 3, 4, 5}));
  // The entity with value 2 returns to its old place between 1 and 4, because order follows
  // creation and not the moment a component was added.
  world.Add<Marked>(e[1]);
  world.Destroy(e[2]);
  // The new entity takes the index of the destroyed one but is still listed last, so the index
  // does not decide the order either.
  EXPECT_EQ(world.Create(Health{6}, Marked{}).index, e[2].index);
  EXPECT_EQ(values(), (std::vector{1, 2, 4, 5, 6}));

  std::vector<int> visited;
  Each(query, [&](Entity entity) {
    visited.push_back(world.Get<Health>(entity)->value);
    if (visited.back() != 1) return;
    // Changes made during the visit of value 1: the entity with value 4 is gone before its turn
    // and is skipped, while the new one with value 7 is first seen by the next query.
    world.Destroy(e[3]);
    world.Create(Health{7}, Marked{});
  });
  EXPECT_EQ(visited, (std::vector{1, 2, 5, 6}));
  EXPECT_EQ(values(), (std::vector{1, 2, 5, 6, 7}));
}

// Entities come, go and change at random. A plain search over all entities says what each query should find.
TEST_F(EntityTest, QueriesMatchAPlainSearch) {
  const EntityQuery both = world.NewQuery().All<Health, Marked>();
  const EntityQuery either = world.NewQuery().Any<Target, Marked>().None<Health>();
  // Naming Disabled makes this query find disabled entities. The two queries above do not name it
  // and must leave them out.
  const EntityQuery hidden = world.NewQuery().All<Marked, Disabled>();
  std::vector<Entity> all;
  // A fixed seed repeats the same sequence in each run, so a failing round number can be
  // reproduced.
  uint32_t random = 7;
  // Gives a number below n, which must not be 0. The low eight bits are dropped because they
  // repeat quickly in such a generator. From seed 7 the state becomes 1025555898, shifted 4006077,
  // so roll(8) gives 5.
  auto roll = [&](uint32_t n) {
    return (random = random * 1664525 + 1013904223) >> 8 & 0xFFFF ? (random >> 8) % n : 0;
  };
  for (int i = 0; i < 20'000; ++i) {
    // Without entities the null entity is used, which also tests that the component calls accept
    // it.
    const Entity entity = all.empty() ? Entity() : all[roll(static_cast<uint32_t>(all.size()))];
    switch (roll(8)) {
      case 0:
        all.push_back(world.Create());
        break;
      case 1:
        // Destroying starts above 200 entities, so the world first fills up and then keeps
        // changing.
        all.size() > 200 ? world.Destroy(entity) : void();
        break;
      case 2:
        world.Add<Marked>(entity);
        break;
      case 3:
        world.Remove<Marked>(entity);
        break;
      case 4:
        world.Add(entity, Health{i});
        break;
      case 5:
        world.Remove<Health>(entity);
        break;
      case 6:
        world.Add(entity, Target{});
        break;
      case 7:
        world.Has<Disabled>(entity) ? world.Remove<Disabled>(entity) : void(world.Add<Disabled>(entity));
        break;
    }
    // Erasing keeps the rest in order of creation, the same order the queries must return.
    std::erase_if(all, [&](Entity e) { return !world.Exists(e); });
    if (i % 100) continue;
    std::vector<Entity> expected[3];
    for (Entity e : all) {
      const bool health = world.Has<Health>(e), marked = world.Has<Marked>(e), off = world.Has<Disabled>(e);
      if (health && marked && !off) expected[0].push_back(e);
      if ((marked || world.Has<Target>(e)) && !health && !off) expected[1].push_back(e);
      if (marked && off) expected[2].push_back(e);
    }
    ASSERT_EQ(both.ToList(), expected[0]) << i;
    ASSERT_EQ(either.ToList(), expected[1]) << i;
    ASSERT_EQ(hidden.ToList(), expected[2]) << i;
    ASSERT_EQ(hidden.First(), expected[2].empty() ? Entity() : expected[2].front());
  }
}

TEST_F(EntityTest, CleanupComponentsOutliveTheirEntity) {
  const Entity entity = world.Create(Health{1}, Trail{2});
  const EntityQuery left = world.NewQuery().All<Trail>().None<Health>();
  world.Destroy(entity);
  EXPECT_FALSE(world.Exists(entity));
  EXPECT_EQ(left.ToList(), std::vector{entity});
  // A destroyed entity takes no new components, even while its cleanup component can still be
  // read.
  EXPECT_EQ(world.Add(entity, Health{3}), nullptr);
  EXPECT_EQ(world.Get<Trail>(entity)->value, 2);
  world.Destroy(entity);
  world.Remove<Trail>(entity);
  EXPECT_TRUE(left.IsEmpty());
  // With Trail removed nothing holds the index any longer, so the next entity gets it with a
  // higher version, and the old handle finds nothing.
  const Entity next = world.Create();
  EXPECT_EQ(next.index, entity.index);
  EXPECT_GT(next.version, entity.version);
  EXPECT_EQ(world.Get<Trail>(entity), nullptr);
}

TEST_F(EntityTest, LinkedEntitiesAreCopiedAndDestroyedTogether) {
  const Entity owner = world.Create(IsTemplate{}, Trail{1});
  const Entity a = world.Create(IsTemplate{}, Held{std::make_shared<int>(5)});
  const Entity b = world.Create(IsTemplate{});
  const Entity joint = world.Create(IsTemplate{}, Link{a, b});
  const Entity stranger = world.Create();
  world.Add(owner, Target{stranger});
  // The owner goes in first, so member 0 of the copied list is the copy of the owner itself.
  for (Entity member : {owner, a, b, joint}) AddLinked(world, owner, member);

  CommandBuffer commands(world);
  const Entity copy = commands.Instantiate(owner);
  commands.Play();
  // The list is copied because destroying the owner below also ends the component that holds it.
  const LinkedEntities members = *world.Get<LinkedEntities>(copy);
  ASSERT_EQ(members.Count(), 4);
  EXPECT_EQ(members[0].value, copy);
  EXPECT_EQ(world.Get<Held>(members[1].value)->value, world.Get<Held>(a)->value);
  // References between members are redirected to their copies, while the Target of the owner names
  // an outsider and stays as it was.
  EXPECT_EQ(world.Get<Link>(members[3].value)->from, members[1].value);
  EXPECT_EQ(world.Get<Link>(members[3].value)->to, members[2].value);
  EXPECT_EQ(world.Get<Target>(copy)->entity, stranger);
  EXPECT_FALSE(world.Has<IsTemplate>(members[1].value) || world.Has<Trail>(copy));

  world.Destroy(copy);
  for (const LinkedEntity& member : members) EXPECT_FALSE(world.Exists(member.value));
  EXPECT_TRUE(world.Exists(a) && world.Exists(stranger));
}

TEST_F(EntityTest, AFailedStepCostsOneEntityAndOneLogLine) {
  for (int i = 0; i < 3; ++i) world.Create(Health{i});
  int visited = 0;
  // The exception ends the visit of one entity, and the loop goes on to the next. Three equal
  // failures give one error line.
  Each(world.NewQuery().All<Health>(), [&](Entity) {
    ++visited;
    throw std::runtime_error("broken step");
  });
  EXPECT_EQ(visited, 3);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST_F(EntityTest, SinglesAreReplacedAndMustBeAlone) {
  EXPECT_EQ(world.Single<Health>(), nullptr);
  Health& first = world.SetSingle(Health{1});
  // Replacing writes into the existing component, so the reference from the first call stays
  // valid.
  EXPECT_EQ(&world.SetSingle(Health{2}), &first);
  EXPECT_EQ(world.Single<Health>()->value, 2);
  EXPECT_EQ(log.Text(), "");
  world.Create(Health{3});
  // Two carriers make the answer ambiguous, which gives null and an error, whereas having no
  // carrier is silent.
  EXPECT_EQ(world.Single<Health>(), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(DynamicList, MovesItsElementsAsItGrowsAndShrinks) {
  DynamicList<std::string> list;
  for (int i = 0; i < 100; ++i) list.Add("a long text that no small buffer holds " + std::to_string(i));
  // Shifting leaves 1 to 99, and the swap then puts 99 in the place of 1, so the list starts with
  // 99, 2.
  list.RemoveAt(0);
  list.RemoveSwapBack(0);
  EXPECT_TRUE(list[0].ends_with(" 99") && list[1].ends_with(" 2"));
  list.Resize(2);
  DynamicList<std::string> copy = list;
  EXPECT_EQ(copy.IndexOf(list[1]), 1);
  EXPECT_EQ(copy.IndexOf("none"), -1);
}

}  // namespace
}  // namespace engine
