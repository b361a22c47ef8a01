#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "core/scripting/Blackboard.h"
#include "core/scripting/IBehaviorTreeContext.h"
#include "engine/types/TypeInfo.h"

namespace core {

// What a node answers to a tick.
enum class NodeState : int32_t {
  Failure = -1,
  Running = 0,  // goes on in the next tick
  Success = 1,
  Error = 2,    // can't run: something that it needs is missing or of the wrong kind
  Inactive = 3  // stopped or reset
};
void Describe(engine::TypeBuilder<NodeState>& t);

// The base of everything that behaviour trees are made of. Design data describes a tree once, as a template that is
// never run; each run has a clone of its own. Most nodes derive from ScriptNode, which clones them.
//
// A node is ticked until it answers something other than Running. The next tick after that starts it anew.
class AbstractNode {
 public:
  ENGINE_TYPE(AbstractNode)
  AbstractNode() = default;
  AbstractNode(const AbstractNode&) = delete;
  AbstractNode& operator=(const AbstractNode&) = delete;
  virtual ~AbstractNode() = default;

  virtual int32_t ChildCount() const { return 0; }
  // Gives the node what it runs with, once; when OnInitialize fails it may be tried again. Not for its children: that
  // is what BehaviorTree does.
  virtual void InitializeFrom(IBehaviorTreeContext& context, IBlackboard& blackboard);
  // May be null: data can leave children out. Nodes without children throw.
  virtual AbstractNode* GetChildAt(int32_t index) const;
  virtual void AddChild(std::unique_ptr<AbstractNode> node);
  // A new node with the same parameters and clones of the children, as if it had never run.
  virtual std::unique_ptr<AbstractNode> Clone() const = 0;

  // One tick. Always Error when the node isn't initialized.
  NodeState Update();
  // Ends the node and all below it. Each that is initialized gets OnStop, whether it ran or not.
  void Stop();
  // Makes all of them start anew with their next tick; nobody is told.
  void ResetExecutionState();
  // Tells this node alone that its tree is over, also when it couldn't be initialized.
  void Shutdown() { OnShutdown(); }

  // The last result.
  NodeState State() const { return _state; }

 protected:
  virtual void OnShutdown() {}
  // Finds what the node needs, so that ticks search nothing. False when something is missing.
  virtual bool OnInitialize() { return true; }
  virtual void OnStart() {}
  virtual void OnStop() {}
  virtual NodeState OnUpdate() = 0;

  // Only from OnInitialize on.
  IBehaviorTreeContext& Context() const { return *_context; }
  IBlackboard& Blackboard() const { return *_blackboard; }

  // For OnInitialize: each finds something and keeps it in a field of the node. False, and the field null, when it
  // isn't there.
  //
  //   return Resolve(_session) && Resolve(_point, Data().PointPropertyId) && Resolve(_angle, Data().AngleParam);

  // A service of the context.
  template <class T>
  bool Resolve(T*& service) const {
    service = Context().template GetInstance<T>();
    return service;
  }
  // A variable; throws when it is of another kind.
  template <class T>
  bool Resolve(T*& property, const UniqueId& id) const {
    property = Blackboard().template Get<std::remove_const_t<T>>(id);
    return property;
  }
  // The value of a parameter (BlackboardParams.h); one of another kind counts as none.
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
