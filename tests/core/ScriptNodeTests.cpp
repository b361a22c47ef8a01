/*
 * Runs script nodes in small behaviour trees and checks the state each returns and the value it
 * leaves on a blackboard. Nodes know a variable only by its UniqueId, while the test keeps the
 * shared property behind that id and reads the result from it. Comparing and changing variables
 * build a new tree and blackboard for each call; the later tests hand their nodes to Script, which
 * clones them. Expected states are written with the one-letter constants of TestScript.h.
 */
#include <string>

#include <gtest/gtest.h>

#include "TestScript.h"
#include "core/scripting/Decorators.h"
#include "core/scripting/GeneralNodes.h"
#include "core/scripting/SpatialNodes.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

// Carries no data, as RaiseEvents only subscribes by type and counts.
class GateOpened final : public ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(GateOpened)
};
void GateOpened::Describe(engine::TypeBuilder<GateOpened>& t) {
  t.Base<ScriptingGameEventArgs>();
}

// Adds a variable to a blackboard.
template <class T>
struct Variable {
  UniqueId id = UniqueId::New();
  // Shared with the blackboard, so a test reads here what a node has written. This works only
  // while nodes write into the existing property instead of putting a new one under the id.
  std::shared_ptr<T> property;

  template <class Value>
  Variable(Blackboard& blackboard, Value value) : property(std::make_shared<T>(value)) {
    blackboard.Add(id, property);
  }
};

}  // namespace

TEST(ScriptNodes, CompareAVariableWithAValue) {
  const UniqueId id = UniqueId::New();
  const auto check = [&](auto variable, CompareResult wanted, auto value) {
    auto blackboard = std::make_shared<Blackboard>();
    blackboard->Add(id, std::make_shared<decltype(variable)>(variable));
    TestContext context;
    BehaviorTree tree(
        CheckBlackboardValueNode::Make(
            {.PropertyId = id, .Property = std::make_shared<decltype(value)>(value), .CompareResult = wanted}),
        "");
    tree.InitializeFrom(context, blackboard);
    return tree.Update();
  };
  using Int = IntegerProperty;
  EXPECT_EQ(check(Int(5), CompareResult::Greater, Int(3)), S);
  EXPECT_EQ(check(Int(3), CompareResult::Greater, Int(5)), F);
  EXPECT_EQ(check(Int(3), CompareResult::Greater, Int(3)), F);
  EXPECT_EQ(check(Int(3), CompareResult::Equal, Int(3)), S);
  // 3 against 5 is Less, yet the combined flags fail: sharing one bit with the result is not
  // enough.
  EXPECT_EQ(check(Int(3), CompareResult::Less | CompareResult::Greater, Int(5)), F);
  // Both hold 3, but a float and an int property count as unequal.
  EXPECT_EQ(check(FloatProperty(3), CompareResult::NotEqual, Int(3)), S);
}

TEST(ScriptNodes, ChangeVariables) {
  // Shared by the runs below and outliving their trees, so its random generator moves on from draw
  // to draw.
  TestContext context;
  const UniqueId id = UniqueId::New();
  const auto run = [&](auto variable, Node node) {
    auto property = std::make_shared<decltype(variable)>(variable);
    auto blackboard = std::make_shared<Blackboard>();
    blackboard->Add(id, property);
    BehaviorTree tree(std::move(node), "");
    tree.InitializeFrom(context, blackboard);
    // The constructor of pair takes references, so Value is read only after Update has run, in
    // whatever order the two arguments are evaluated.
    return std::pair(tree.Update(), property->Value);
  };
  using Operation = SetBlackboardValueNodeData::OperationType;
  const auto set = [&](Operation operation) {
    return SetBlackboardValueNode::Make(
        {.PropertyId = id, .Property = std::make_shared<IntegerProperty>(3), .Operation = operation});
  };
  EXPECT_EQ(run(IntegerProperty(2), set(Operation::Set)), std::pair(S, 3));
  EXPECT_EQ(run(IntegerProperty(2), set(Operation::Add)), std::pair(S, 5));
  // An operation the node can't carry out ends in Error and leaves the 2 alone.
  EXPECT_EQ(run(IntegerProperty(2), set(Operation(2))), std::pair(E, 2));
  // An int value leaves a float variable as it is.
  EXPECT_EQ(run(FloatProperty(2), set(Operation::Set)), std::pair(S, 2.0f));

  // The bounds are float properties whatever the type of the result variable, so the node has to
  // convert what it draws.
  const auto draw = [&](float min, float max) {
    GetRandomValueNodeData data{.ResultPropertyId = id};
    data.MinValue._data.PropertyValue = std::make_shared<FloatProperty>(min);
    data.MaxValue._data.PropertyValue = std::make_shared<FloatProperty>(max);
    return GetRandomValueNode::Make(data);
  };
  for (int i = 0; i < 20; ++i) {
    const float value = run(FloatProperty(), draw(5, 7)).second;
    // The lower bound may be drawn, the upper may not.
    EXPECT_TRUE(5 <= value && value < 7) << value;
    // Equal bounds leave nothing to chance, so the result can be compared exactly. They hold for
    // each component of the vector.
    const Vector3Data vector = run(Vector3Property(), draw(-1, -1)).second;
    EXPECT_EQ(vector, (Vector3Data{-1, -1, -1}));
  }
  // Conversion to int cuts toward zero: -1.5 becomes -1, where rounding down would give -2.
  EXPECT_EQ(run(IntegerProperty(7), draw(-1.5f, -1.5f)), std::pair(S, -1));
  // Missing bounds count as 0 and still overwrite the 7.
  EXPECT_EQ(run(IntegerProperty(7), GetRandomValueNode::Make({.ResultPropertyId = id})), std::pair(S, 0));
  EXPECT_EQ(run(BooleanProperty(), draw(0, 1)).first, E);
}

TEST(ScriptNodes, WaitAnewAtEachStart) {
  const Node wait = WaitNode::Make({.Property = std::make_shared<FloatProperty>(1.0f)});
  // Ticks fall at 0, 0.5, ... 2.5 s. The first wait ends at 1.0, the second starts with the tick
  // at 1.5 and ends at 2.5, hence five R before S. Had the second kept the old start time, it
  // would have ended at once, on the fourth tick.
  EXPECT_EQ(Script(With(std::make_unique<Repeat>(2), wait->Clone())).Ticks(6), (std::vector{R, R, R, R, R, S}));
}

TEST(ScriptNodes, RaiseEvents) {
  int heard = 0;
  Script run(std::make_unique<ExecuteScriptingEventNode>(std::make_shared<GateOpened>()));
  run.context.events.Subscribe<GateOpened>([&](const GateOpened&) { ++heard; }, &run);
  EXPECT_EQ(run.Ticks(1), std::vector{S});
  // The node only queues its event; handlers are called by ProcessEvents.
  EXPECT_EQ(heard, 0);
  run.context.events.ProcessEvents(0);
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(Script(std::make_unique<ExecuteScriptingEventNode>()).Ticks(1), std::vector{E});
}

TEST(ScriptNodes, ReckonWithPoints) {
  auto blackboard = std::make_shared<Blackboard>();
  const Variable<Vector3Property> from(*blackboard, Vector3Data{1, 2, 3}), to(*blackboard, Vector3Data{4, 6, 3}),
      direction(*blackboard, Vector3Data{9, 9, 9});
  const Variable<FloatProperty> distance(*blackboard, 0.0f), moment(*blackboard, -1.5f);
  // Each run has a new context, whose time is 0, but the blackboard is shared, so a result stays
  // for the next run.
  const auto run = [&](const Node& node) { return Script(node, blackboard).Ticks(1).front(); };

  // The points differ by (3, 4, 0), whose length is 5.
  EXPECT_EQ(run(CalculateDistanceNode::Make({distance.id, from.id, to.id})), S);
  EXPECT_EQ(distance.property->Value, 5);
  // The time is 0 and the moment -1.5, so 0 - (-1.5) = 1.5 have passed. The result replaces the 5
  // in the same variable.
  EXPECT_EQ(run(CalculateTimePassedNode::Make({moment.id, distance.id})), S);
  EXPECT_EQ(distance.property->Value, 1.5f);

  const auto calculateDirection = [&](const UniqueId& target, bool ignoreAxisY) {
    EXPECT_EQ(run(CalculateDirectionNode::Make({direction.id, from.id, target, false, ignoreAxisY})), S);
    return ToVector3(direction.property->Value);
  };
  // (3, 4, 0) / 5 gives (0.6, 0.8, 0). Without Y, (3, 0, 0) becomes (1, 0, 0). From a point to
  // itself there is no length to divide by, and the result must be zero, not NaN.
  EXPECT_LT(engine::Distance(calculateDirection(to.id, false), {0.6f, 0.8f, 0}), 1e-6f);
  EXPECT_EQ(calculateDirection(to.id, true), engine::Vec3(1, 0, 0));
  EXPECT_EQ(calculateDirection(from.id, false), engine::Vec3());
}

TEST(ScriptNodes, FindPointsAroundAnOrigin) {
  auto blackboard = std::make_shared<Blackboard>();
  const Variable<Vector3Property> point(*blackboard, Vector3Data()), origin(*blackboard, Vector3Data{0, 1, 0}),
      forward(*blackboard, Vector3Data{0, 0, 1}), right(*blackboard, Vector3Data{1, 0, 0}),
      twiceForward(*blackboard, Vector3Data{0, 0, 2});
  const Variable<FloatProperty> quarter(*blackboard, 90.0f);
  const Variable<BooleanProperty> noDirection(*blackboard, true);

  struct Case {
    const char* name;
    UniqueId originDirection;
    UniqueId direction;  // if empty, the angle decides
    // If set, the direction or angle from the blackboard counts from the origin direction,
    // otherwise from forward, (0, 0, 1).
    bool isRelative;
    engine::Vec3 expected;
  };
  // Each point is the origin (0, 1, 0) plus the direction times the distance 2. An angle of 90
  // turns forward to (1, 0, 0) and right to (0, 0, -1). A vector keeps its length: (0, 0, 2) * 2
  // gives z = 4.
  const Case cases[] = {
      {"angle", forward.id, {}, false, {2, 1, 0}},
      {"angle from another direction", right.id, {}, false, {0, 1, -2}},
      {"vector", right.id, twiceForward.id, false, {0, 1, 4}},
      {"relative vector", right.id, twiceForward.id, true, {4, 1, 0}},
      {"variable angle", right.id, quarter.id, false, {2, 1, 0}},
      {"relative variable angle", right.id, quarter.id, true, {0, 1, -2}},
  };
  const auto run = [&](const Case& c) {
    // Ranges with equal ends take chance out of the distance and the angle. The angle range
    // matters only in the first two cases, where no direction variable is given.
    return Script(GetPointFromDirectionNode::Make({.PointPropertyId = point.id,
                                                   .OriginPositionPropertyId = origin.id,
                                                   .OriginDirectionPropertyId = c.originDirection,
                                                   .DistanceRange = {2, 2},
                                                   .AngleRange = {90, 90},
                                                   .DirectionFromBlackboard = !c.direction.IsEmpty(),
                                                   .IsRelativeDirection = c.isRelative,
                                                   .DirectionPropertyId = c.direction}),
                  blackboard)
        .Ticks(1)
        .front();
  };
  for (const Case& c : cases) {
    EXPECT_EQ(run(c), S) << c.name;
    EXPECT_LT(engine::Distance(ToVector3(point.property->Value), c.expected), 1e-5f) << c.name;
  }
  // A bool is neither a vector nor an angle, so the node reports an error.
  EXPECT_EQ(run({"", forward.id, noDirection.id, false, {}}), E);
}

}  // namespace core
