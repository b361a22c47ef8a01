#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "core/scripting/Blackboard.h"
#include "core/scripting/IBehaviorTreeContext.h"
#include "engine/types/TypeInfo.h"

namespace core {

// The result of updating a node.
enum class NodeState : int32_t {
  Failure = -1,
  Running = 0,  // continues in the next tick
  Success = 1,
  Error = 2,    // can't run: a needed object is missing or has the wrong type
  Inactive = 3  // stopped or reset
};
void Describe(engine::TypeBuilder<NodeState>& t);

// The base of all nodes of behaviour trees. Design data describes a tree as a template, which is never run itself; each
// run uses a clone. Most node classes derive from ScriptNode, which implements Clone.
//
// A node is updated until its result isn't Running. The next update after that starts the node anew.
class AbstractNode {
 public:
  ENGINE_TYPE(AbstractNode)
  AbstractNode() = default;
  AbstractNode(const AbstractNode&) = delete;
  AbstractNode& operator=(const AbstractNode&) = delete;
  virtual ~AbstractNode() = default;

  virtual int32_t ChildCount() const { return 0; }
  // Gives the node its context and its variables, once; if OnInitialize fails, it may be called again. Doesn't
  // initialize the children: BehaviorTree does that.
  virtual void InitializeFrom(IBehaviorTreeContext& context, IBlackboard& blackboard);
  // May return null, because data can leave children out. Nodes without children throw.
  virtual AbstractNode* GetChildAt(int32_t index) const;
  virtual void AddChild(std::unique_ptr<AbstractNode> node);
  // A new node with the same parameters and clones of the children, in its initial state.
  virtual std::unique_ptr<AbstractNode> Clone() const = 0;

  // Runs one tick. Always returns Error for a node that isn't initialized.
  NodeState Update();
  // Stops the node and all nodes below it. Calls OnStop on each initialized node, even if it wasn't running.
  void Stop();
  // Makes the node and all nodes below it start anew at their next update, without calling OnStop.
  void ResetExecutionState();
  // Tells only this node that its tree has ended. Also called for nodes that couldn't be initialized.
  void Shutdown() { OnShutdown(); }

  // The result of the last update.
  NodeState State() const { return _state; }

 protected:
  virtual void OnShutdown() {}
  // Searches the objects that the node needs, so that updates don't have to. False when one is missing.
  virtual bool OnInitialize() { return true; }
  virtual void OnStart() {}
  virtual void OnStop() {}
  virtual NodeState OnUpdate() = 0;

  // Context and Blackboard are available from OnInitialize on.
  IBehaviorTreeContext& Context() const { return *_context; }
  IBlackboard& Blackboard() const { return *_blackboard; }

  // For OnInitialize: each function finds an object and stores it in a field of the node. If the object is missing,
  // returns false and sets the field to null.
  //
  //   return Resolve(_session) && Resolve(_point, Data().PointPropertyId) && Resolve(_angle, Data().AngleParam);

  // Finds a service of the context.
  template <class T>
  bool Resolve(T*& service) const {
    service = Context().template GetInstance<T>();
    return service;
  }
  // Finds a variable; throws for a variable of another type.
  template <class T>
  bool Resolve(T*& property, const UniqueId& id) const {
    property = Blackboard().template Get<std::remove_const_t<T>>(id);
    return property;
  }
  // Finds the value of a parameter (BlackboardParams.h). False for a value of another type.
  template <class T, class Param>
  requires requires(const Param& param, const IBlackboard& blackboard) { param.GetProperty(blackboard); }
  bool Resolve(const T*& property, const Param& param) const {
    property = engine::As<const T>(param.GetProperty(Blackboard()));
    return property;
  }

 private:
  IBehaviorTreeContext* _context = nullptr;
  IBlackboard* _blackboard = nullptr;
  NodeState _state = NodeState::Running;
  bool _initialized = false;
  bool _started = false;
};

}  // namespace core
