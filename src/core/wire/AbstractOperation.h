#pragma once

#include <memory>
#include <string_view>

#include "engine/types/TypeInfo.h"

namespace core {

// The base of every operation, request and response that is sent between a client and the authority: a battle server,
// the shelter's server or the meta server. To send a new operation, add its class to the library's Register.cpp, and
// describe it:
//
//   void StackItemsOperation::Describe(engine::TypeBuilder<StackItemsOperation>& t) {
//     t.TypeId("StackItemsOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
//     t.Field("SourceItemId", &StackItemsOperation::SourceItemId).Key(2);
//   }
//
// An operation without a key of its own can't be sent over battle connections: sending it throws. For an operation
// without any fields, set the length in its description: Layout(2).
class AbstractOperation {
 public:
  ENGINE_TYPE(AbstractOperation)
  virtual ~AbstractOperation() = 0;
};

using OperationPtr = std::shared_ptr<AbstractOperation>;

// Marks operations that clients may send. All others may only come from the authority.
inline constexpr std::string_view kSentByClients = "SentByClients";

// The authority calls it before it executes an operation. Marks of base classes don't count: each class needs its own.
bool CanBeSentByClients(const AbstractOperation& operation);

}  // namespace core
