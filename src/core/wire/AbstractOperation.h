#pragma once

#include <memory>
#include <string_view>

#include "engine/types/TypeInfo.h"

namespace core {

// The base of every operation, request and answer that travels between a client and the authority that decides: a
// battle server, the shelter's own server or the meta side. A new one travels once its library's Register.cpp adds the
// class; its description says all there is to say:
//
//   void StackItemsOperation::Describe(engine::TypeBuilder<StackItemsOperation>& t) {
//     t.TypeId("StackItemsOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
//     t.Field("SourceItemId", &StackItemsOperation::SourceItemId).Key(2);
//   }
//
// An operation that adds no key to those of its base stays off battle connections: sending it throws. One that travels
// without a field of its own says how long it is: Layout(2).
class AbstractOperation {
 public:
  ENGINE_TYPE(AbstractOperation)
  virtual ~AbstractOperation() = 0;
};

using OperationPtr = std::shared_ptr<AbstractOperation>;

// Mark of the operations that a client may send. All others come from the authority alone.
inline constexpr std::string_view kSentByClients = "SentByClients";

// What the authority asks before it obeys. Bases don't count: each class has to say it itself.
bool CanBeSentByClients(const AbstractOperation& operation);

}  // namespace core
