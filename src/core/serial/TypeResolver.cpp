/*
 * Fills the type registry and reports id clashes. Both ways of adding types end in LogClashes,
 * which changes `_loggedClashes` without a lock.
 */
#include "core/serial/TypeResolver.h"

#include "engine/base/Clock.h"
#include "engine/log/Log.h"

namespace core {

static const engine::Logger kLog = engine::Logger::Get("TypeResolver");

void TypeResolver::RegisterAssembly(void (*registerTypes)(engine::TypeRegistry&)) {
  const engine::Stopwatch watch;
  registerTypes(_types);
  LogClashes();
  kLog.Info("Finished resolve types in {Time} ms", watch.WholeMilliseconds());
}

void TypeResolver::RegisterType(const engine::TypeInfo& type) {
  if (type.TypeIdText().empty()) {
    kLog.Error("Type {Name} doesn't have TypeId attribute", type.Name());
    return;
  }
  _types.Add(type);
  LogClashes();
}

void TypeResolver::LogClashes() {
  // Starts after the clashes already reported: with 2 logged and 3 in the list, only the third is
  // new. This relies on a list that only grows.
  for (const engine::TypeRegistry::Clash& clash : _types.Clashes().subspan(_loggedClashes))
    kLog.Error("Type {Name} is already registered. Type {Type}", clash.refused->Name(), clash.holder->Name());
  _loggedClashes = _types.Clashes().size();
}

}  // namespace core
