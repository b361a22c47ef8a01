/*
 * Keeps variables by name and passes on their changes: each entry holds a subscription to its
 * variable, which runs the callback of the list.
 */
#include "engine/locale/Variables.h"

namespace engine {

uint32_t LocalizedVariable::Hash() const {
  return static_cast<uint32_t>(std::hash<SmartValue>()(Value()));
}

void VariableList::Set(std::string name, std::shared_ptr<LocalizedVariable> variable) {
  _entries.Set(std::move(name), Watch(std::move(variable)));
  _onChanged();
}

void VariableList::Remove(std::string_view name) {
  if (_entries.Erase(name)) _onChanged();
}

void VariableList::ShareFrom(const VariableList& other) {
  _entries.Clear();
  // The variable is shared, but the subscription must be a new one, since that of the other list
  // calls the other list.
  for (const auto& [name, entry] : other._entries) _entries.Set(name, Watch(entry.variable));
  _onChanged();
}

void VariableList::CopyFrom(const VariableList& other) {
  _entries.Clear();
  for (const auto& [name, entry] : other._entries) _entries.Set(name, Watch(entry.variable->Clone()));
  _onChanged();
}

std::vector<std::shared_ptr<LocalizedVariable>> VariableList::All() const {
  std::vector<std::shared_ptr<LocalizedVariable>> all;
  for (const auto& [name, entry] : _entries) all.push_back(entry.variable);
  return all;
}

VariableList::Entry VariableList::Watch(std::shared_ptr<LocalizedVariable> variable) {
  // The handler holds the address of this list, so the list must stay where it is.
  Subscription changes = variable->OnChanged([this] { _onChanged(); });
  return {std::move(variable), std::move(changes)};
}

}  // namespace engine
