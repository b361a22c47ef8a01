/*
 * Keeps the members of a group in two lists: _added in order of addition, and _sorted in the order
 * in which they run. A change clears _isSorted, and the second list is rebuilt when it is next
 * needed, but not while an update walks through it. An update goes from RunUpdate, once or as
 * often as the rate manager wants, through OnUpdate and UpdateMembers to the members.
 */
#include "engine/entity/SystemGroup.h"

#include <algorithm>

#include "engine/entity/SystemOrder.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void SystemGroup::Describe(TypeBuilder<SystemGroup>& t) {
  t.Base<System>();
}

SystemGroup::~SystemGroup() {
  for (System* member : _added) member->_group = nullptr;
}

void SystemGroup::Append(System& system) {
  Insert(_added.size(), system);
}

// Removes the system even from this group first: Insert ignores a system that is already a member,
// and a later removal could shift the place found here. If the other system isn't a member, the
// system goes to the end.
void SystemGroup::InsertAfter(const System& other, System& system) {
  if (system._group) system._group->Remove(system);
  const auto place = std::find(_added.begin(), _added.end(), &other);
  Insert(place == _added.end() ? _added.size() : static_cast<size_t>(place - _added.begin()) + 1, system);
}

void SystemGroup::Insert(size_t place, System& system) {
  if (system._group == this) return;
  if (system._group) system._group->Remove(system);
  _added.insert(_added.begin() + static_cast<ptrdiff_t>(place), &system);
  system._group = this;
  _isSorted = false;
}

void SystemGroup::Remove(System& system) {
  if (system._group != this) return;
  std::erase(_added, &system);
  // Leaves a null instead of erasing: an update may be walking through the list.
  std::replace(_sorted.begin(), _sorted.end(), &system, static_cast<System*>(nullptr));
  system._group = nullptr;
  _isSorted = false;
}

// During an update, this is the order of that update, without the systems added since it began.
std::vector<System*> SystemGroup::Members() {
  Sort();
  std::vector<System*> members = _sorted;
  std::erase(members, nullptr);
  return members;
}

void SystemGroup::Sort() {
  if (_isSorted || _updates > 0) return;
  _sorted = SortSystems(_added);
  _isSorted = true;
}

void SystemGroup::UpdateMembers() {
  Sort();
  ++_updates;
  for (size_t i = 0; i < _sorted.size(); ++i)
    if (_sorted[i]) _sorted[i]->Update();
  --_updates;
}

// An exception in one run ends only that run, so the rate manager is asked again and can pop the
// time it pushed. The call through the member pointer is virtual and reaches the override of a
// derived group.
void SystemGroup::RunUpdate() {
  if (!_rateManager) return OnUpdate();
  // Guards each update by itself: the rate manager has to be asked until it says no.
  while (_rateManager->ShouldUpdate(*this)) Guard(static_cast<void (System::*)()>(&SystemGroup::OnUpdate));
}

void SystemGroup::RunStop() {
  for (System* member : Members()) member->Stop();
  OnStop();
}

void InputGroup::OnUpdate() {
  if (GetWorld().IsClient()) UpdateMembers();
}

void ReceiveGroup::Describe(TypeBuilder<ReceiveGroup>& t) {
  t.Base<SystemGroup>();
}
void InitializationGroup::Describe(TypeBuilder<InitializationGroup>& t) {
  t.Base<SystemGroup>();
}
void SimulationGroup::Describe(TypeBuilder<SimulationGroup>& t) {
  t.Base<SystemGroup>();
}
void InputGroup::Describe(TypeBuilder<InputGroup>& t) {
  t.Base<SystemGroup>();
}
void FixedStepGroup::Describe(TypeBuilder<FixedStepGroup>& t) {
  t.Base<SystemGroup>();
}
void TransformGroup::Describe(TypeBuilder<TransformGroup>& t) {
  t.Base<SystemGroup>();
}
void LateSimulationGroup::Describe(TypeBuilder<LateSimulationGroup>& t) {
  t.Base<SystemGroup>();
}
void PresentationGroup::Describe(TypeBuilder<PresentationGroup>& t) {
  t.Base<SystemGroup>();
}

}  // namespace engine
