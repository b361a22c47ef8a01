#pragma once

#include <memory>
#include <utility>

#include "core/scripting/AbstractNode.h"

namespace core {

// What a node class derives from. The parameters that design data gives it are a record, shared by all clones and never
// changed; everything else is the node's own and starts afresh in each clone. Without parameters leave the record out:
// `ScriptNode<RestartNode>`. `Base` is for families of nodes with a base class of their own.
//
//   struct WaitNodeData {
//     ENGINE_RECORD(WaitNodeData)
//     float Seconds = 0;
//   };
//
//   class WaitNode final : public core::ScriptNode<WaitNode, WaitNodeData> {
//    public:
//     ENGINE_TYPE(WaitNode)
//
//    protected:
//     void OnStart() override { _startTime = Context().GetTimeSinceStartup(); }
//     core::NodeState OnUpdate() override;  // reads Data().Seconds
//
//    private:
//     float _startTime = 0;
//   };
//
// In the source, which includes TypeBuilder.h, each class has one line, and it is named in the library's RegisterTypes:
//
//   void WaitNode::Describe(engine::TypeBuilder<WaitNode>& t) { DescribeNode(t); }
template <class Derived, class Record = void, class Base = AbstractNode>
class ScriptNode : public Base {
 public:
  using ReadonlyData = Record;

  // A node made by code.
  static std::unique_ptr<Derived> Make(Record data) {
    auto node = std::make_unique<Derived>();
    node->_data = std::make_shared<const Record>(std::move(data));
    return node;
  }
  std::unique_ptr<AbstractNode> Clone() const override {
    auto clone = std::make_unique<Derived>();
    clone->_data = _data;
    return clone;
  }

  const Record& Data() const { return _data ? *_data : Defaults(); }

 protected:
  template <class Builder>
  static void DescribeNode(Builder& t) {
    t.TypeId(Derived::StaticType().Name()).template Base<Base>();
    t.Field("_data", &ScriptNode::_data);
  }

 private:
  static const Record& Defaults() {
    static const Record defaults;
    return defaults;
  }

  std::shared_ptr<const Record> _data;  // null when data says nothing
};

template <class Derived, class Base>
class ScriptNode<Derived, void, Base> : public Base {
 public:
  std::unique_ptr<AbstractNode> Clone() const override { return std::make_unique<Derived>(); }

 protected:
  template <class Builder>
  static void DescribeNode(Builder& t) {
    t.TypeId(Derived::StaticType().Name()).template Base<Base>();
  }
};

}  // namespace core
