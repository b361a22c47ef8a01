#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine

// Markers for developers: a server puts them into its world, and all clients see them there.
namespace battle {

enum class NetworkDebugObjectType : int32_t { Sphere = 0, Cube = 1, Cylinder = 2, Disc = 3, Sight = 4, Alert = 5 };

// What a server shows in a tick. Whoever wants to show something switches it on, and adds it in each tick anew.
class NetworkDebugManager {
 public:
  struct DebugObjectData {
    NetworkDebugObjectType ObjectType = NetworkDebugObjectType::Sphere;
    engine::Color Color;
    engine::Vec3 Position;
    engine::Quat Rotation;
    engine::Vec3 Scale = engine::Vec3::One();  // see NetworkDebugObject
  };

  bool IsActive() const { return _isActive; }
  void SetActive(bool active) { _isActive = active; }
  void Add(const DebugObjectData& data) { _debugDataList.push_back(data); }
  void Clear() { _debugDataList.clear(); }
  template <class Visitor>
  void Traverse(Visitor visitor) const {
    for (const DebugObjectData& data : _debugDataList) visitor(data);
  }

 private:
  std::vector<DebugObjectData> _debugDataList;
  bool _isActive = false;
};

// On the marker, in all worlds.
struct NetworkDebugObject {
  int32_t ViewIndex = 0;  // a NetworkDebugObjectType
  engine::Color Color;
  // Of a sight: degrees across and up, and metres. Of an alert: its phase (0 calm, 1 alert, 2 fight), and how far it is
  // to the next one, 0 to 1.
  engine::Vec3 Scale;
  bool Enabled = false;
};

void RegisterNetworkDebugLayouts(engine::LayoutRegistry& layouts);
// After the layouts.
void AddNetworkDebugObjectTemplate(engine::World& world);
engine::Entity FindNetworkDebugObjectTemplate(engine::World& world);

}  // namespace battle
