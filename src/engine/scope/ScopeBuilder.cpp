#include "engine/scope/ScopeBuilder.h"

namespace engine {

std::unique_ptr<Scope> ScopeBuilder::Build() {
  std::unique_ptr<Scope> scope(new Scope(_parent, std::move(_services)));
  scope->Start(_onBuilt);
  return scope;
}

}  // namespace engine
