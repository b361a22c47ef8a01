#pragma once

#include <memory>
#include <utility>

#include "core/scripting/AbstractNode.h"

namespace core {

// The base of node classes. The parameters from design data are a record, which all clones share and which never
// changes; all other fields belong to the node and start with their defaults in each clone. Without parameters, omit
// the record: `ScriptNode<RestartNode>`. `Base` is for groups of nodes with a base class of their own.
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
// The source file, which includes TypeBuilder.h, has one line for each class. The library's RegisterTypes lists them.
//
//   void WaitNode::Describe(engine::TypeBuilder<WaitNode>& t) { DescribeNode(t); }
template <class Derived, class Record = void, class Base = AbstractNode>
class ScriptNode : public Base {
 public:
  using ReadonlyData = Record;

  // Makes a node in code, without design data.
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

  std::shared_ptr<const Record> _data;  // null when design data has no parameters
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
