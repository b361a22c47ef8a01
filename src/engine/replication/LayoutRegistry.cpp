/*
 * Keeps the list of component layouts and remote calls, fills in the built-in components, chooses
 * the layouts for a replica and hashes the whole list. Registration has to end before the hash is
 * used: after closing, adding anything throws.
 */
#include "engine/replication/LayoutRegistry.h"

#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/TableHash.h"

namespace engine {

LayoutRegistry::LayoutRegistry() {
  Component<ReplicaOwner>("ReplicaOwner").Field("networkId", &ReplicaOwner::networkId).RootOnly();
  Component<Position>("Position").Field("value", &Position::value, Factor(100, Smoothing::Interpolate)).RootOnly();
  Component<Rotation>("Rotation").Field("value", &Rotation::value, Factor(1000, Smoothing::Turn)).RootOnly();
}

ComponentLayout& LayoutRegistry::AddComponent(std::string name, std::string variant, size_t size) {
  if (_closed) throw InvalidOperation("layouts are registered before the first connection");
  // Each layout has its own allocation, so the reference held by a LayoutBuilder stays valid while
  // the vector grows.
  _components.push_back(std::make_unique<ComponentLayout>());
  ComponentLayout& layout = *_components.back();
  layout._name = std::move(name);
  layout._variant = std::move(variant);
  layout._size = size;
  return layout;
}

CallLayout& LayoutRegistry::AddCall(std::string name, Direction direction) {
  if (_closed) throw InvalidOperation("remote calls are registered before the first connection");
  // The calls lie in the vector itself. Adding another may move them, so a CallBuilder has to be
  // finished before the next call is registered.
  _calls.push_back({.name = std::move(name), .direction = direction});
  return _calls.back();
}

std::vector<const ComponentLayout*> LayoutRegistry::Select(const std::vector<std::string>& variants) const {
  const auto isChosen = [&](const ComponentLayout& layout) {
    return std::ranges::count(variants, layout.Variant()) > 0;
  };
  std::vector<const ComponentLayout*> selected;
  for (const auto& layout : _components) {
    // A normal layout gives way only to a chosen variant of the same name. With "Position" and its
    // variant "Fine", choosing "Fine" selects just the variant; choosing nothing selects just the
    // normal one.
    const bool isReplaced = std::ranges::any_of(_components, [&](const auto& other) {
      return !other->Variant().empty() && other->Name() == layout->Name() && isChosen(*other);
    });
    if (layout->Variant().empty() ? !isReplaced : isChosen(*layout)) selected.push_back(layout.get());
  }
  return selected;
}

uint64_t LayoutRegistry::Hash(bool withCalls) const {
  TableHash hash;
  for (const auto& layout : _components) hash.Add(layout->Hash());
  if (!withCalls) return hash.Result();
  for (const CallLayout& call : _calls) {
    hash.Add(call.name);
    hash.Add(call.direction);
    hash.Add(call.form);
  }
  return hash.Result();
}

}  // namespace engine
