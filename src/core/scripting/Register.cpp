/*
 * Adds the property, record and node classes of scripts to a type registry, so that data can name
 * them by id. The function has the signature that TypeResolver::RegisterAssembly takes.
 */
#include "core/scripting/Register.h"

#include "core/scripting/Composites.h"
#include "core/scripting/Decorators.h"
#include "core/scripting/GeneralNodes.h"
#include "core/scripting/ListProperties.h"
#include "core/scripting/ScriptData.h"
#include "core/scripting/SpatialNodes.h"
#include "engine/types/TypeRegistry.h"

namespace core {

void RegisterScriptingTypes(engine::TypeRegistry& r) {
  r.Add<BooleanProperty, IntegerProperty, FloatProperty, Vector3Property, QuaternionProperty, UniqueIdProperty>();
  r.Add<ItemTemplateIdProperty, ActiveObjectOnSceneIdProperty, ExitZoneIdProperty, LocationIdProperty>();
  r.Add<EntityProperty, ListBooleanProperty, ListIntegerProperty, ListFloatProperty, ListVector3Property>();
  r.Add<ListQuaternionProperty, ListUniqueIdProperty>();
  r.Add<BlackboardData, BlackboardPropertyData, BlackboardReferenceData, BlackboardPropertySettings>();
  // Each instantiation of BlackboardPropertyParam is a type of its own; this adds only the one
  // with the default arguments.
  r.Add<BlackboardPropertyParam<>, PlayerPropertyParam, BehaviorTreeScriptData, BehaviorScriptSettings>();

  r.Add<Selector, Sequencer, Parallel, RandomSelector>();
  r.Add<AlwaysFailed, AlwaysSucceed, Inverse, AlwaysRunning, Repeat, RepeatTimeout, Timeout>();
  r.Add<RepeatUntil, RepeatWhile, StartWhen, StopWhen>();
  r.Add<CheckBlackboardValueNode, SetBlackboardValueNode, GetRandomValueNode, WaitNode, DummyNode>();
  r.Add<ExecuteScriptingEventNode, CalculateDirectionNode, CalculateDistanceNode, CalculateTimePassedNode>();
  // The parameter records of these nodes, such as GetPointFromDirectionNodeData, have no type id
  // and aren't added: a node's `_data` field already fixes their type.
  r.Add<GetPointFromDirectionNode>();
}

}  // namespace core
