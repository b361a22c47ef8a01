/*
 * Turns the rules in the places of a group's members into a running order. The constructor makes a
 * node for each member and notes which others it waits for. Sort then takes the ranks one by one
 * and asks Next for nodes until the rank is used up. Next searches from the start each time, so
 * the order of addition decides between free members.
 */
#include "engine/entity/SystemOrder.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/entity/SystemGroup.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("SystemGroup");

bool IsNamed(const System& system, std::string_view name) {
  for (const TypeInfo* type = &system.GetType(); type; type = type->Base())
    if (type->Name() == name) return true;
  return false;
}

}  // namespace

class SystemOrder {
 public:
  explicit SystemOrder(const std::vector<System*>& added) {
    // All nodes exist before the first link is made: links point into _nodes, and a growing vector
    // would invalidate them.
    for (System* system : added) _nodes.push_back({system, {}, false});
    for (Node& node : _nodes) {
      const SystemPlace& place = node.system->_place;
      for (std::string_view name : place._after)
        Link(name, node, [&](Node& other) { node.waitsFor.push_back(&other); });
      for (std::string_view name : place._before)
        Link(name, node, [&](Node& other) { other.waitsFor.push_back(&node); });
    }
  }

  std::vector<System*> Sort() {
    std::vector<System*> sorted;
    for (SystemPlace::Rank rank : {SystemPlace::Rank::First, SystemPlace::Rank::Middle, SystemPlace::Rank::Last})
      while (Node* next = Next(rank)) {
        next->isPlaced = true;
        sorted.push_back(next->system);
      }
    return sorted;
  }

 private:
  struct Node {
    System* system;
    std::vector<Node*> waitsFor;
    bool isPlaced;

    const SystemPlace& Place() const { return system->_place; }
    Node* Obstacle() const {
      const auto other = std::find_if(waitsFor.begin(), waitsFor.end(), [](Node* node) { return !node->isPlaced; });
      return other == waitsFor.end() ? nullptr : *other;
    }
  };

  // Returns whether the member is the named system or has it somewhere inside.
  static bool Covers(const System& member, std::string_view name) {
    if (IsNamed(member, name)) return true;
    const auto* group = As<SystemGroup>(&member);
    return group && std::any_of(group->_added.begin(), group->_added.end(),
                                [&](const System* inner) { return Covers(*inner, name); });
  }

  // Skips members of other ranks. Sort separates these anyway, and a First member waiting for a
  // Last one would look like a circle.
  template <class F>
  void Link(std::string_view name, const Node& from, F link) {
    for (Node& other : _nodes)
      if (&other != &from && other.Place()._rank == from.Place()._rank && Covers(*other.system, name)) link(other);
  }

  // Returns the first system that waits for no other. Systems that yield come only when there is nothing else.
  Node* Next(SystemPlace::Rank rank) {
    Node* yielding = nullptr;
    Node* blocked = nullptr;
    // If A, B and C were added in this order and A runs after C, A is passed over for B, then for
    // C, and comes last: B, C, A.
    for (Node& node : _nodes) {
      if (node.isPlaced || node.Place()._rank != rank) continue;
      if (node.Obstacle()) {
        if (!blocked) blocked = &node;
      } else if (!node.Place()._yields) {
        return &node;
      } else if (!yielding) {
        yielding = &node;
      }
    }
    // Here each unplaced node of the rank waits for another one. Returning the first of them
    // breaks the circle, so that Sort still places all members.
    if (!yielding && blocked) ReportCycle(blocked);
    return yielding ? yielding : blocked;
  }

  // Follows the obstacles until a node repeats, and leaves out the nodes before the circle. If D
  // waits for A, A for B and B for A, the text is "A after B after A".
  static void ReportCycle(Node* node) {
    std::vector<Node*> way;
    while (std::find(way.begin(), way.end(), node) == way.end()) {
      way.push_back(node);
      node = node->Obstacle();
    }
    std::string names;
    for (auto i = std::find(way.begin(), way.end(), node); i != way.end(); ++i)
      names.append((*i)->system->GetType().Name()).append(" after ");
    kLog.Error("Systems wait for each other: {Systems}", names.append(node->system->GetType().Name()));
  }

  std::vector<Node> _nodes;
};

std::vector<System*> SortSystems(const std::vector<System*>& added) {
  return SystemOrder(added).Sort();
}

}  // namespace engine
