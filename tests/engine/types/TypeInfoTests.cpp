/*
 * Tests runtime type information: descriptions of small sample types are turned into TypeInfo
 * objects, which then serve to convert pointers, call methods by name, copy objects, read enums
 * and hand out ids. The samples form a chain of classes with two interfaces, so that inheritance,
 * abstract classes and shifted base pointers all occur. A Describe function lists what a type
 * offers, and the tests compare the results with what plain C++ gives. The registry works on top
 * of these types and settles which one holds an id.
 */
#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {
namespace {

enum class Mood : int8_t { Calm = 0, Angry = 3, Lost = -1 };
void Describe(TypeBuilder<Mood>& t) {
  // The order differs from that of the declaration on purpose of the checks: Entries() must end
  // with Lost although it is described first.
  t.Value("Lost", Mood::Lost).Value("Angry", Mood::Angry).Value("Calm", Mood::Calm);
}

struct Spot {
  ENGINE_RECORD(Spot)
  int32_t X = 0;
  int32_t Y = 0;
};
void Spot::Describe(TypeBuilder<Spot>& t) {
  t.Field("X", &Spot::X);
  t.Field("Y", &Spot::Y);
}

class IHear {
 public:
  ENGINE_INTERFACE(IHear)
  virtual int Ears() const = 0;
};
class ISee {
 public:
  ENGINE_INTERFACE(ISee)
  virtual int Eyes() const = 0;
};

class Animal : public IHear {
 public:
  ENGINE_TYPE(Animal)
  int Ears() const override { return 2; }
  virtual int Legs() const = 0;
  // The added mark shows whether a name went through this setter. A copied object must have one
  // mark, not two, so copying may not apply the setter to the finished name.
  void SetName(const std::string& name) { _name = name + "!"; }
  const std::string& Name() const { return _name; }

 private:
  std::string _name;
};
void Animal::Describe(TypeBuilder<Animal>& t) {
  t.Implements<IHear>().Mark("alive");
  t.Field("_name", &Animal::_name, &Animal::SetName);
  t.Method("SetName", &Animal::SetName);
}

// ISee comes before Animal, so the two bases lie at different addresses in the object. A
// conversion between them has to adjust the pointer and cannot just reinterpret it.
class Spider : public ISee, public Animal {
 public:
  ENGINE_TYPE(Spider)
  int Eyes() const override { return eyes; }
  int Legs() const override { return 8; }
  void Follow(Animal* other) { followed = other; }
  void Blink(uint8_t count) { eyes -= count; }

  int eyes = 8;
  Animal* followed = nullptr;
  std::shared_ptr<Animal> prey;
  std::shared_ptr<const Spot> home;
  std::vector<std::optional<Spot>> web;
  OrderedMap<std::string, std::unique_ptr<Spot>> places;
  AnyValue thought;
};
// The field followed is not described, so work that goes through the fields does not see it. The
// method Follow still sets it.
void Spider::Describe(TypeBuilder<Spider>& t) {
  t.TypeId("Spider").Base<Animal>().Implements<ISee>().Mark("spins", {&Spot::StaticType()});
  t.Field("eyes", &Spider::eyes);
  t.Field("prey", &Spider::prey);
  t.Field("home", &Spider::home);
  t.Field("web", &Spider::web);
  t.Field("places", &Spider::places);
  t.Field("thought", &Spider::thought);
  t.Method("Follow", &Spider::Follow).Method("Blink", &Spider::Blink);
}

// A class whose type id is taken, because Spider has the same id text.
class Impostor : public Spider {
 public:
  ENGINE_TYPE(Impostor)
};
void Impostor::Describe(TypeBuilder<Impostor>& t) {
  t.TypeId("Spider").Base<Spider>();
}

TEST(TypeInfo, ConvertsAcrossBasesAndInterfaces) {
  Impostor object;
  ISee* seen = &object;
  EXPECT_EQ(As<IHear>(seen), static_cast<IHear*>(&object));
  EXPECT_EQ(As<Animal>(static_cast<const ISee*>(&object)), static_cast<const Animal*>(&object));
  // Goes from one interface to the other and then down to the class, and must arrive at the
  // address where the object begins.
  EXPECT_EQ(As<Spider>(As<IHear>(seen)), &object);
  EXPECT_EQ(As<Spider>(static_cast<ISee*>(nullptr)), nullptr);
  EXPECT_EQ(&seen->GetType(), &Impostor::StaticType());

  std::unique_ptr<ISee> made = Spider::StaticType().Create<ISee>();
  EXPECT_EQ(made->Eyes(), 8);
  EXPECT_EQ(As<Impostor>(made.get()), nullptr);
  // Create gives null when the made type does not fit the one asked for; a Spot is no Spider.
  EXPECT_EQ(Spot::StaticType().Create<Spider>(), nullptr);
  // Animal leaves Legs() pure, so no object of it can be made.
  EXPECT_FALSE(Animal::StaticType().CanCreate());
  // Impostor describes no interface of its own. It gets ISee from Spider and IHear from Animal.
  EXPECT_EQ(Impostor::StaticType().Interfaces().size(), 2u);
}

TEST(TypeInfo, MarksAreOwnOrInherited) {
  const TypeInfo& type = Spider::StaticType();
  EXPECT_TRUE(type.HasMark("alive"));
  EXPECT_FALSE(type.HasOwnMark("alive"));
  // Types attached to a mark are inherited along with it: Impostor finds the Spot that Spider
  // named.
  ASSERT_EQ(Impostor::StaticType().MarkTypes("spins").size(), 1u);
  EXPECT_EQ(type.MarkTypes("spins")[0], &Spot::StaticType());
}

TEST(TypeInfo, CallsMethodsByName) {
  Spider spider;
  auto other = std::make_shared<Spider>();
  const TypeInfo& type = spider.GetType();
  EXPECT_TRUE(type.FindMethod("SetName")->Call(&spider, "Ann"));
  EXPECT_EQ(spider.Name(), "Ann!");
  // The argument holds a shared pointer to a Spider and the method takes a plain Animal pointer,
  // so the call must unwrap and convert it. The spider does not own what it follows; other keeps
  // it alive here.
  EXPECT_TRUE(type.FindMethod("Follow")->Call(&spider, AnyValue::Of(other)));
  EXPECT_EQ(spider.followed, other.get());
  EXPECT_FALSE(type.FindMethod("Follow")->Call(&spider, AnyValue::Of(std::make_shared<Spot>())));
  EXPECT_TRUE(type.FindMethod("Blink")->Call(&spider, 3));
  EXPECT_EQ(spider.eyes, 5);
  // 257 does not fit into uint8_t and would wrap to 1. The call must be refused instead.
  EXPECT_FALSE(type.FindMethod("Blink")->Call(&spider, 257));
  EXPECT_EQ(type.FindMethod("Missing"), nullptr);
}

struct Silent {
  ENGINE_RECORD(Silent)
};
void Silent::Describe(TypeBuilder<Silent>&) {}

TEST(TypeInfo, RefusesSilentDescriptions) {
  // A description that states nothing is an error, thrown when the type is used.
  EXPECT_THROW(Silent::StaticType().CanCreate(), Error);
}

TEST(TypeInfo, CopiesObjectsThroughTheirFields) {
  Spider from;
  from.SetName("Ann");
  from.prey = std::make_shared<Impostor>();
  from.home = std::make_shared<Spot>(Spot{1, 2});
  from.web = {Spot{3, 4}, std::nullopt};
  from.places["corner"] = std::make_unique<Spot>(Spot{5, 6});
  from.thought = AnyValue::List{AnyValue(7), AnyValue::Of(std::make_shared<Spot>(Spot{8, 9}))};

  Spider to;
  // Gives the target more elements than the source has, so the copy must also shrink the list to
  // 2.
  to.web.resize(5);
  CopyFields(Spider::StaticType(), &to, &from);
  // Animal is abstract, so the copy can only be made from the object's real type, found through
  // the reference.
  EXPECT_EQ(DeepCopy(static_cast<const Animal&>(from))->Name(), "Ann!");
  EXPECT_EQ(to.Name(), "Ann!");
  EXPECT_EQ(&to.prey->GetType(), &Impostor::StaticType());
  // What prey points to is copied, with its real type Impostor. The const object behind home is
  // shared instead, so both spiders hold the same pointer.
  EXPECT_NE(to.prey, from.prey);
  EXPECT_EQ(to.home, from.home);
  ASSERT_EQ(to.web.size(), 2u);
  EXPECT_EQ(to.web[0]->Y, 4);
  EXPECT_FALSE(to.web[1]);
  EXPECT_EQ(to.places.At("corner")->X, 5);
  Spot* thought = to.thought.AsList()->at(1).AsObject<Spot>();
  EXPECT_EQ(thought->Y, 9);
  // Objects inside an AnyValue list are copied as well, not shared.
  EXPECT_NE(thought, from.thought.AsList()->at(1).AsObject<Spot>());
}

TEST(EnumInfo, NamesAndNumbers) {
  const EnumInfo& info = *TypeOf<Mood>().Enum();
  EXPECT_EQ(TypeOf<Mood>().Name(), "Mood");
  EXPECT_EQ(info.Entries().back().name, "Lost");
  EXPECT_EQ(EnumText(Mood::Angry), "Angry");
  // A value without a name is written as its number, and ParseEnum reads such a number back.
  EXPECT_EQ(EnumText(static_cast<Mood>(-7)), "-7");
  EXPECT_EQ(ParseEnum<Mood>("Lost"), Mood::Lost);
  EXPECT_EQ(ParseEnum<Mood>("-7"), static_cast<Mood>(-7));
  EXPECT_EQ(ParseEnum<Mood>("angry"), std::nullopt);
  // Mood is stored in int8_t, which ends at 127, so 128 is refused. Names must match in case, too.
  EXPECT_EQ(ParseEnum<Mood>("128"), std::nullopt);
}

TEST(TypeRegistry, IdsAreStable) {
  // Fixed numbers pin the computation down: any change to it that alters these ids fails here.
  EXPECT_EQ(TypeRegistry::ComputeId("123456789"), 14155);
  EXPECT_EQ(TypeRegistry::ComputeId("BaseComponent"), 4373);
  EXPECT_EQ(TypeRegistry::ComputeId("SpawnBotNode"), 35492);
  EXPECT_EQ(TypeRegistry::ComputeId(""), 65535);
  EXPECT_EQ(TypeRegistry::ComputeId("\u00e9"), TypeRegistry::ComputeId("?"));
}

TEST(TypeRegistry, FirstHolderKeepsTheId) {
  TypeRegistry registry;
  registry.Module("zoo");
  registry.Add<Animal, Spider, Impostor>();
  registry.Module("rest");
  // Types are filed under the module named last. Spider already belongs to "zoo", so adding it
  // again neither lists it under "rest" nor counts as a clash.
  registry.Add<Spot, Mood, Spider>();

  uint16_t id = registry.IdOf(Spider::StaticType());
  EXPECT_EQ(id, TypeRegistry::ComputeId("Spider"));
  EXPECT_EQ(registry.FindById(id), &Spider::StaticType());
  // Impostor asks for the id text that Spider holds. It stays registered but gets no id, and the
  // clash records both types.
  EXPECT_EQ(registry.IdOf(Impostor::StaticType()), TypeRegistry::kNoId);
  ASSERT_EQ(registry.Clashes().size(), 1u);
  EXPECT_EQ(registry.Clashes()[0].refused, &Impostor::StaticType());
  EXPECT_EQ(registry.Clashes()[0].holder, &Spider::StaticType());

  EXPECT_EQ(registry.TypesOf("rest"), (std::vector{&Spot::StaticType(), &TypeOf<Mood>()}));
  EXPECT_EQ(registry.DerivedFrom(IHear::StaticType()), (std::vector{&Spider::StaticType(), &Impostor::StaticType()}));
  // Without the flag the abstract Animal is left out; with it there are three types.
  EXPECT_EQ(registry.DerivedFrom(IHear::StaticType(), true).size(), 3u);
  EXPECT_EQ(registry.FindByNameEnd(IHear::StaticType(), "or"), &Impostor::StaticType());
  // After freezing, adding a type throws.
  registry.Freeze();
  EXPECT_THROW(registry.Add<IHear>(), Error);
}

}  // namespace
}  // namespace engine
